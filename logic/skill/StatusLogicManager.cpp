/*
 * Finds the object that a status record from the server names, hands the change to its
 * StatusManager and then tells the listeners of additions and renewals. Removal goes the other way
 * round: listeners first, while the object still has the status. Records about objects that are
 * not there are dropped. It also empties the player's statuses on a change of line, and refuses
 * him items that his present statuses forbid.
 */
#include "logic/skill/StatusLogicManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/status/StatusConfig.h"

namespace
{
// Null for an object that is not there: nothing is kept for later.
StatusManager* FindStatuses(uint32_t object)
{
    GameObject* found = GameObjectManager::Instance().FindObject(object);
    return found ? &found->GetStatusManager() : nullptr;
}
}

void StatusLogicManager::SetUp()
{
    StatusConfig::Instance(); // read now, and not when somebody gets the first status
    Receive(&StatusLogicManager::OnList);
    Receive(&StatusLogicManager::OnAdded);
    Receive(&StatusLogicManager::OnRemoved);
    Receive(&StatusLogicManager::OnRenewed);
    Receive(&StatusLogicManager::OnNumber);
    LuaSystem::Instance().Bind("Status.GetStatusName",
                               [](uint16_t status)
                               {
                                   const StatusRecord* record = StatusConfig::Instance().FindStatus(status);
                                   return record ? std::optional(record->Name) : std::nullopt;
                               });
    MapManager::Instance().AddListener(this);
    UseItemManager::Instance().AddUseItemCheck(this);
}

void StatusLogicManager::OnList(const StatusList& list)
{
    StatusManager* statuses = FindStatuses(list.Object);
    if (!statuses)
    {
        return;
    }
    // The whole list is in place before the first listener hears of it, so a listener called for
    // the first status can find the later ones too. After that the loop keeps to the record and
    // leaves the pointer alone, since a listener may end the object.
    statuses->SetStatuses(list.Statuses);
    for (const StatusNotice& status : list.Statuses)
    {
        Listeners.Notify([&](CLGStatusEvent& listener) { listener.OnStatusAdded(list.Object, status.Status); });
    }
}

void StatusLogicManager::OnAdded(const StatusAdded& added)
{
    if (StatusManager* statuses = FindStatuses(added.Object))
    {
        statuses->AddStatus(added.Status);
        Listeners.Notify([&](CLGStatusEvent& listener) { listener.OnStatusAdded(added.Object, added.Status.Status); });
    }
}

void StatusLogicManager::OnRenewed(const StatusRenewed& renewed)
{
    if (StatusManager* statuses = FindStatuses(renewed.Object))
    {
        // The same call as for a new status; the listeners learn the difference from the event.
        statuses->AddStatus(renewed.Status);
        Listeners.Notify([&](CLGStatusEvent& listener)
                         { listener.OnStatusUpdated(renewed.Object, renewed.Status.Status); });
    }
}

void StatusLogicManager::EndStatus(uint32_t object, uint16_t status)
{
    if (!FindStatuses(object))
    {
        return;
    }
    Listeners.Notify([=](CLGStatusEvent& listener) { listener.OnStatusRemoved(object, status); });
    if (StatusManager* statuses = FindStatuses(object)) // a listener may have ended the object
    {
        statuses->RemoveStatus(status);
    }
}

void StatusLogicManager::OnNumber(const StatusNumber& number)
{
    if (StatusManager* statuses = FindStatuses(number.Object))
    {
        statuses->ShowStatusNumber(number.Status, number.Level, number.Kind, number.Value);
    }
}

void StatusLogicManager::OnLineChanged(uint8_t)
{
    GetMainPlayer().GetStatusManager().ClearAllStatus();
}

bool StatusLogicManager::CanUseItem(const Item& item)
{
    const uint32_t kinds = GetMainPlayer().GetStatusManager().GetCombinedKinds();
    // Both are bit masks, and one shared bit is enough: a limit of 6 against kinds of 4 gives 4,
    // so the item is refused.
    const bool canUse = !(item.GetAttributes().StateLimit & kinds);
    if (!canUse)
    {
        TellPlayerAnyway("ItemUseErrorMsg_Status");
    }
    return canUse;
}

void StatusLogicManager::RequestCancel(uint16_t status) const
{
    // Nothing is taken off here; a removal by the server comes back through OnRemoved.
    SendRecord(CancelStatusRequest{GetMainPlayer().GetId(), status});
}
