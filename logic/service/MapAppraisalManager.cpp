/*
 * Lets the player put a treasure map into one slot, prices the reading by his level and sends the
 * request. SetUp fills the price table from BaseRewards.xml; RequestAppraisal checks slot and
 * money before it asks. The answer passes through Settle, and then the slot is emptied whether the
 * reading succeeded or not.
 */
#include "logic/service/MapAppraisalManager.h"

#include "core/config/ClientConfig.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"

MapAppraisalManager::MapAppraisalManager()
    : WorkService(ReadsMaps, {{"AppraisalMap", ReadMap}}, ThingLockState::MapAppraisal)
{
}

void MapAppraisalManager::SetUp()
{
    WorkService::SetUp();
    Receive(&MapAppraisalManager::OnAppraised);
    Prices.clear();
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "BaseRewards.xml");
    for (const XMLRow& row : file.GetRows())
    {
        uint16_t level = 0;
        row.Read("Lv", level);
        // The brackets make the entry, at 0, before it is read into; a second row for the same
        // level reads into the same entry.
        row.Read("BaseMoney", Prices[level]);
    }
}

const char* MapAppraisalManager::Check(const Thing& thing, int32_t) const
{
    const Item* item = thing.AsItem();
    return item && item->GetItemType() == ItemType::TreasureMap ? nullptr : "AM_InputMapError";
}

uint32_t MapAppraisalManager::GetCost() const
{
    const uint32_t* price = FindMapValue(Prices, GetMainPlayer().GetLevel());
    return price ? *price : 0;
}

void MapAppraisalManager::RequestAppraisal()
{
    // The slot comes first, so a player with neither map nor money reads about the map.
    const char* why = !GetThing(MapSlot)                                                          ? "AM_NotMap"
                      : !CurrencyManager::Instance().CanPay(GetCost(), PaymentMode::MapAppraisal) ? "AM_NoMoney"
                                                                                                  : nullptr;
    if (why)
    {
        Refuse(why);
        return;
    }
    // Taking the front is possible because GetThing found something, and it looks at the same
    // places.
    Ask(ReadMapRequest{GetPlaces(MapSlot).front(), GetNpc()});
}

void MapAppraisalManager::OnAppraised(const ReadMapAnswer& answer)
{
    if (Settle())
    {
        TellPlayer(answer.IsDone ? "AM_AppraisalSucceed" : "AM_AppraisalFailed");
        Remove(MapSlot);
    }
}
