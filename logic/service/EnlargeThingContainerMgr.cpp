/*
 * Sells the player more slots for money, or storage slots for a sack from his bag. A request is
 * tested here and then goes out through Ask, one at a time, since both senders stop while
 * IsWaiting is true. The handlers of the answers call Settle first and then tell the player.
 * Prices are read from a file at set-up, and the counts that OnCount stores say how far along that
 * table the next purchase starts.
 */
#include "logic/service/EnlargeThingContainerMgr.h"

#include "core/config/ClientConfig.h"
#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingAttributeManager.h"

namespace
{
constexpr const char* BagEnlarged = "EnlargeTC_EnlargeBagSucceed";
constexpr const char* StorageEnlarged = "EnlargeTC_EnlargeStorageSucceed";

const char* GetFullText(ContainerType type)
{
    return type == ContainerType::NormalBag ? "EnlargeTC_ErrorMsg_1" : "EnlargeTC_ErrorMsg_3";
}

// In his bag, and free. Null without any.
const Thing* FindSack()
{
    const Thing* sack = nullptr;
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing(
            [&](const ThingPlace&, const Thing& thing)
            {
                const Item* item = thing.AsItem();
                const bool isSack = item && !item->IsLocked() && item->GetItemType() == ItemType::StorageSack;
                // The callback has no way to end the walk, so the first sack is kept and later
                // ones are passed over.
                sack = !sack && isSack ? item : sack;
            });
    return sack;
}
}

EnlargeThingContainerMgr::EnlargeThingContainerMgr()
    : WorkService(
          KeepsThings,
          {{"EnlargeTC_Bag", int32_t(EnlargeWork::Bag)}, {"EnlargeTC_Storage", int32_t(EnlargeWork::StorageChoice)}},
          ThingLockState::Enlarge)
{
}

void EnlargeThingContainerMgr::SetUp()
{
    WorkService::SetUp();
    Receive(&EnlargeThingContainerMgr::OnCount);
    Receive(&EnlargeThingContainerMgr::OnAnswer);
    Receive(&EnlargeThingContainerMgr::OnSackUsed);
    UseItemManager::Instance().AddListener(this);
    // GetCost finds prices by row index and the rows below are appended, so without this a second
    // set-up would leave the old rows in front.
    PlacePrices.clear();
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Thing/EnlargeThingContainerCfg.xml");
    for (const XMLRow& row : file.GetRows())
    {
        PlacePrice& price = PlacePrices.emplace_back();
        row.Read("NormalBag", price.NormalBag);
        row.Read("NormalStorage", price.NormalStorage);
    }
}

void EnlargeThingContainerMgr::Release()
{
    WorkService::Release();
    Counts.clear();
}

// Its slot fills by itself.
const char* EnlargeThingContainerMgr::Check(const Thing&, int32_t) const
{
    return "";
}

uint32_t EnlargeThingContainerMgr::GetClosedSlots(ContainerType type)
{
    const ThingContainer& container = ThingContainers::Instance().Get(type);
    return uint32_t(container.GetMaxSlots() - container.GetSlotCount());
}

// The number already bought is the index of the next row to pay. With 2 bought and 3 wanted, rows
// 2, 3 and 4 are added up; a container without a count starts at row 0.
uint64_t EnlargeThingContainerMgr::GetCost(ContainerType type, uint32_t slots) const
{
    const auto bought = Counts.find(type);
    const size_t first = bought == Counts.end() ? 0 : bought->second;
    uint64_t cost = 0;
    for (size_t i = first; i < PlacePrices.size() && i < first + slots; ++i)
    {
        cost += type == ContainerType::NormalBag ? PlacePrices[i].NormalBag : PlacePrices[i].NormalStorage;
    }
    return cost;
}

void EnlargeThingContainerMgr::RequestSlots(ContainerType type, uint32_t slots)
{
    if (IsWaiting())
    {
        return;
    }
    const uint32_t closed = GetClosedSlots(type);
    // The first reason that holds wins, and money comes last. With 10 slots closed, 0 asks for a
    // number and 12 is refused with an empty key. The limit of UINT8_MAX keeps the cast below from
    // cutting the number: 300 would become 44.
    const char* why = closed == 0                           ? GetFullText(type)
                      : slots == 0                          ? "EnlargeTC_InputEnlargeNum"
                      : slots > closed || slots > UINT8_MAX ? ""
                      : !CurrencyManager::Instance().CanPay(GetCost(type, slots), Currency::Money)
                          ? "EnlargeTC_ErrorMsg_5"
                          : nullptr;
    if (why)
    {
        Refuse(why);
        return;
    }
    Ask(EnlargeRequest{type, uint8_t(slots), GetNpc()});
}

void EnlargeThingContainerMgr::RequestStorageByItem()
{
    const Thing* sack = FindSack();
    const bool isFull = GetClosedSlots(ContainerType::NormalStorage) == 0; // then he needs no sack either
    if (isFull || !sack)
    {
        Refuse(isFull ? GetFullText(ContainerType::NormalStorage) : "EnlargeTC_ErrorMsg_7");
        return;
    }
    // The callback runs later, when a pointer to the sack may be stale, so it keeps the number and
    // SendSack looks up the place anew.
    AskPlayer(FillText("EnlargeTC_EnlargeNStorageByItemCue", {{u"{%name}", sack->GetName()}}),
              [this, number = sack->GetNumber()] { SendSack(number); });
}

void EnlargeThingContainerMgr::SendSack(uint64_t sack)
{
    const bool isOffered = GetWindow() == int32_t(EnlargeWork::StorageChoice);
    const std::optional<ThingPlace> place = ThingContainers::Instance().FindPlace(sack);
    // While the question was open, the window may have changed, or the sack may have gone or been
    // locked. The place must be tested before it is dereferenced.
    if (!isOffered || !place || FindThing(*place)->IsLocked() || IsWaiting())
    {
        return;
    }
    Hold(SackSlot, {&*place, 1});
    Ask(UseSackRequest{*place, GetNpc()});
}

void EnlargeThingContainerMgr::OnCount(const EnlargeCount& count)
{
    Counts[count.Container] = count.Count;
    TellChanged();
}

void EnlargeThingContainerMgr::OnAnswer(const EnlargeAnswer& answer)
{
    // Settle stands first so that it runs for a failed answer too; the window then stays open.
    if (Settle() && answer.IsDone)
    {
        TellPlayer(answer.Container == ContainerType::NormalBag ? BagEnlarged : StorageEnlarged,
                   {{u"{%num}", Format(u"%u", answer.Slots)}});
        Close();
    }
}

void EnlargeThingContainerMgr::OnSackUsed(const UseSackAnswer& answer)
{
    if (Settle())
    {
        // What SendSack held is let go after a failure as well.
        Remove(SackSlot);
        if (answer.IsDone)
        {
            TellPlayer(StorageEnlarged, {{u"{%num}", u"1"}});
        }
    }
}

// Runs for used items as a listener, with no request of this class behind it, so there is nothing
// to settle.
void EnlargeThingContainerMgr::OnItemUsed(uint32_t thing)
{
    const ItemBaseAttribute* item = ThingAttributeManager::Instance().FindItemAttribute(thing);
    if (item && item->Type == ItemType::BagSack)
    {
        TellPlayer(BagEnlarged, {{u"{%num}", u"1"}});
    }
}
