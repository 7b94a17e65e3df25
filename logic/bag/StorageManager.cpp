/*
 * Lets the player move things and money between his bags and a storage while he visits a keeper.
 * Choosing the talk entry begins the visit and names the keeper to ThingContainers; the end of the
 * visit sets that keeper back to 0, and the listeners hear of both. A transfer is checked here
 * first and then asked for under a lock on both places, which OnTransferred frees after a refusal.
 * SetUp has to run before, since it registers the receiver of that answer and the talk entry.
 */
#include "logic/bag/StorageManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"

using enum ThingResult;

namespace
{
const char* GetFullText(ContainerType type)
{
    return type == ContainerType::NormalBag  ? "NBagFull"
           : type == ContainerType::QuestBag ? "QBagFull"
                                             : "Storage_Full";
}

// Both places exist, and something lies in one of them.
ThingResult CheckTransfer(const ThingPlace& stored, const ThingPlace& carried)
{
    const Thing *thing = FindThing(stored), *other = FindThing(carried);
    if (other && stored.Container == ContainerType::RewardStorage)
    {
        return Impossible; // nothing can be left there
    }
    // Only a thing that comes out of the storage has to match the bag. For a deposit into an empty
    // slot there is none, so this holds.
    const bool fits = !thing || thing->GetAttributes().BagFlag == carried.Container;
    return other && !other->GetAttributes().Storage ? CannotStore : fits ? Sent : WrongBag;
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
    // Has to come before Begin, so that the listeners hear of the closing before the next opening
    // and SetKeeper(0) does not wipe out the new keeper.
    Close(); // that of another keeper
    if (Visit.Begin(npc))
    {
        ThingContainers::Instance().SetKeeper(npc);
        Listeners.Notify([](IStorageEvent& listener) { listener.OnStorageOpened(true); });
        BagManage::Instance().ShowBag(true);
    }
}

void StorageManager::Close()
{
    if (IsOpen())
    {
        Visit.Finish();
        OnVisitEnded();
    }
}

void StorageManager::OnVisitEnded()
{
    ThingContainers::Instance().SetKeeper(0);
    Listeners.Notify([](IStorageEvent& listener) { listener.OnStorageOpened(false); });
}

ThingResult StorageManager::RequestTransfer(const ThingPlace& from, ThingPlace to)
{
    ThingContainers& containers = ThingContainers::Instance();
    const bool isDeposit = IsBag(from.Container);
    // Exactly one side has to be a storage and the other a bag: bag to bag and storage to storage
    // both end as Impossible.
    const bool isTransfer = isDeposit ? IsStorage(to.Container) : IsStorage(from.Container) && IsBag(to.Container);
    if (!IsOpen() || !isTransfer || !FindThing(from))
    {
        return Impossible;
    }
    if (to.Slot < 0)
    {
        to.Slot = containers.FindFreeSlot(to.Container);
    }
    if (to.Slot < 0)
    {
        TellPlayer(GetFullText(to.Container));
        return Impossible;
    }
    // From here on the places are named by where they are, not by direction, so the check and the
    // request are the same for deposit and withdrawal.
    const ThingPlace &stored = isDeposit ? to : from, &carried = isDeposit ? from : to;
    // A target with a thing in it means an exchange. One that is neither occupied nor free cannot
    // be used.
    const bool isSlot = FindThing(to) || containers.IsFree(to);
    const ThingResult result = isSlot ? CheckTransfer(stored, carried) : Impossible;
    if (result != Sent)
    {
        return result;
    }
    const TransferRequest request{stored, carried, Visit.GetNpc()};
    return containers.Ask(request, ThingLockState::Transfer, {stored, carried}) ? Sent : Locked;
}

// Without a refusal, the things follow.
void StorageManager::OnTransferred(const ThingTransferred& answer)
{
    if (answer.IsRefused)
    {
        ThingContainers::Instance().Free(answer.Stored, ThingLockState::Transfer);
        ThingContainers::Instance().Free(answer.Carried, ThingLockState::Transfer);
    }
}

bool StorageManager::MoveMoney(Currency from, Currency to, uint32_t amount)
{
    const CurrencyManager& money = CurrencyManager::Instance();
    const bool canMove = amount != 0 && IsOpen() && money.CanPay(amount, from) && money.CanAdd(to, amount);
    if (canMove)
    {
        // The first value is the direction: true for a deposit, false for a withdrawal.
        SendRecord(MoveMoneyRequest{to == Currency::StoredMoney, Visit.GetNpc(), amount});
    }
    return canMove;
}
