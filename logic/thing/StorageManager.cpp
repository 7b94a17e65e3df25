/*
 * Lets the player move things and money between bags and storage while visiting an NPC that offers
 * it. Choosing the talk entry begins the visit and names the keeper to ThingContainers; Close
 * undoes both. Requests are checked here and then sent with the number of the NPC. A transfer asks
 * for locks on both places, and a refusal frees them again.
 */
#include "logic/thing/StorageManager.h"

#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/BagManage.h"
#include "logic/thing/CurrencyManager.h"

using enum ThingResult;

namespace
{
// Judges both slots whatever the direction, since either may be filled. Reward storage only gives
// things out, so anything in the carried slot makes the transfer impossible. What is carried must
// be storable, and what is stored must belong in the very bag that is named.
ThingResult CheckTransfer(const ThingPlace& stored, const ThingPlace& carried)
{
    const Thing *thing = FindThing(stored), *other = FindThing(carried);
    if ((!thing && !other) || (other && stored.Container == ContainerType::RewardStorage))
    {
        return Impossible;
    }
    if (other && !other->GetAttributes().Storage)
    {
        return CannotStore;
    }
    return thing && thing->GetAttributes().BagFlag != carried.Container ? WrongBag : Sent;
}
}

void StorageManager::SetUp()
{
    Receive(&StorageManager::OnTransferred);
    NPCTalkManager::Instance().AddInjector(this);
}

std::vector<NPCTalkEntry> StorageManager::GetTalkEntries(uint32_t, uint32_t services)
{
    return services & KeepsThings ? std::vector{NPCTalkEntry{.Id = 0, .Label = GetMessageText("Storage")}}
                                  : std::vector<NPCTalkEntry>();
}

void StorageManager::OnTalkEntrySelected(uint32_t npc, uint32_t)
{
    if (Visit.Begin(npc))
    {
        // Set before the listeners are told, so that they already find the keeper in place.
        ThingContainers::Instance().SetKeeper(npc);
        Listeners.Notify([](IStorageEvent& listener) { listener.OnStorageOpened(true); });
        BagManage::Instance().ShowBag(true);
    }
}

void StorageManager::Close()
{
    Visit.Finish();
    ThingContainers::Instance().SetKeeper(0);
    Listeners.Notify([](IStorageEvent& listener) { listener.OnStorageOpened(false); });
}

ThingResult StorageManager::RequestTransfer(ThingPlace from, ThingPlace to)
{
    ThingContainers& containers = ThingContainers::Instance();
    // A negative slot asks for any free one; the result is checked below like a slot that was
    // named.
    if (to.Slot < 0)
    {
        to.Slot = containers.FindFreeSlot(to.Container);
    }
    // The direction follows from the source alone. The container checks below then refuse bag to
    // bag, as the target would have to be a storage.
    const bool isDeposit = IsBag(from.Container);
    const ThingPlace &stored = isDeposit ? to : from, &carried = isDeposit ? from : to;
    const bool isSlot = FindThing(to) || containers.IsFree(to);
    if (!IsOpen() || !isSlot || !IsStorage(stored.Container) || !IsBag(carried.Container))
    {
        return Impossible;
    }
    const ThingResult result = CheckTransfer(stored, carried);
    if (result != Sent)
    {
        if (result != Impossible)
        {
            TellPlayer(result == CannotStore ? "eSE_CannotStorage" : "eSE_CannotIntoNBag");
        }
        return result;
    }
    MessageRecord record(ThingTransferred::Identifier);
    record.Write(uint8_t());
    // The stored place goes first in either direction, so the record does not depend on which of
    // the two was the source.
    for (const ThingPlace& place : {stored, carried})
    {
        record.Write(place.Container);
        record.Write(uint8_t(place.Slot));
    }
    record.WriteZeros(3);
    record.Write(Visit.GetNpc());
    return containers.Ask(std::move(record), ThingLockState::Transfer, {stored, carried}) ? Sent : Locked;
}

void StorageManager::OnTransferred(const ThingTransferred& answer)
{
    if (answer.IsRefused)
    {
        ThingContainers::Instance().Free(answer.Stored, ThingLockState::Transfer);
        ThingContainers::Instance().Free(answer.Carried, ThingLockState::Transfer);
    }
}

bool StorageManager::DepositMoney(uint32_t amount)
{
    return CurrencyManager::Instance().CanPay(amount, Currency::Money) && MoveMoney(true, amount);
}

bool StorageManager::DrawMoney(uint32_t amount)
{
    // Only stored money counts here, as GetFunds adds other money to bound money alone.
    return CurrencyManager::Instance().CanPay(amount, Currency::StoredMoney) && MoveMoney(false, amount);
}

bool StorageManager::MoveMoney(bool isDeposit, uint32_t amount)
{
    if (IsOpen())
    {
        MessageRecord record(21515);
        record.Write(isDeposit);
        record.WriteZeros(3);
        record.Write(Visit.GetNpc());
        record.Write(amount);
        NetClient::Instance().Send(record.Finish());
    }
    // True says that the request went out, not that it was granted: the balances wait for a notice
    // to CurrencyManager.
    return IsOpen();
}
