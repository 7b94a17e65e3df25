/*
 * Keeps the player's mount grids as the server sends them and turns his wishes into requests. Each
 * request method first checks what is known here, shows a prompt for the first obstacle, and
 * otherwise sends a record; Grids itself changes only in the handlers that SetUp registers. Which
 * grid is ready is not stored: GetEquippedGrid derives it from the player's statuses, so a change
 * of these is passed on to the listeners as well.
 */
#include "logic/mount/MountGridManager.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/status/StatusConfig.h"

#include <algorithm>

namespace
{
// As "Mount_Prompt_" has them.
enum Prompt : uint8_t
{
    IsReady = 3,
    IsChanting = 4,
    Abandoned = 10,
    IsRidden = 12,
    TooPoor = 22,
    LacksThings = 23,
    HighestLevel = 24
};
}

void MountGridManager::SetUp()
{
    using Self = MountGridManager;
    Receive(&Self::OnList);
    Receive(&Self::OnChange);
    Receive(&Self::OnStrengthened);
    // Answers that carry nothing to store share this template, which just shows their prompt.
    Receive(&Self::OnAnswer<MountEquipped>);
    Receive(&Self::OnFreed);
    Receive(&Self::OnAnswer<RidingPrompt>);
    Receive(&Self::OnAnswer<StablePrompt>);
    StatusLogicManager::Instance().AddListener(this);
}

void MountGridManager::TellChanged()
{
    Listeners.Notify([](IMountEvent& listener) { listener.OnMountsChanged(); });
}

void MountGridManager::OnStrengthened(const MountStrengthened& answer)
{
    // A refusal ends the pause as well, so the player can try again at once.
    StrengthenPause.Stop();
    ShowPrompt(answer.Given);
}

void MountGridManager::OnFreed(const MountFreed& freed)
{
    // Only this prompt number means that the mount is gone; with another one the grid stays as it
    // is.
    if (freed.Given == Abandoned && freed.Grid < Grids.size())
    {
        // The grid stays open, and everything else in it falls back to its default.
        Grids[freed.Grid] = {.IsOpen = Grids[freed.Grid].IsOpen};
        TellChanged();
    }
    ShowPrompt(freed.Given);
}

void MountGridManager::OnList(const MountGridList& list)
{
    Grids = list.Grids;
    TellChanged();
}

void MountGridManager::OnChange(const MountGridChange& change)
{
    if (change.Index < Grids.size())
    {
        Grids[change.Index] = change.Grid;
        TellChanged();
    }
}

void MountGridManager::OnStatusAdded(uint32_t object, uint16_t)
{
    // The kind of status is not looked at, so listeners may be told although the ready mount is
    // the same. Removed statuses come through here, too.
    if (object == GetMainPlayer().GetId())
    {
        TellChanged();
    }
}

std::optional<size_t> MountGridManager::GetEquippedGrid() const
{
    const std::vector<Status>& statuses = GetMainPlayer().GetStatusManager().GetStatuses();
    const auto ready = std::ranges::find(statuses, StatusRecord::MountReady,
                                         [](const Status& status) { return status.Record->SpecialFlag; });
    const uint16_t mount =
        ready == statuses.end() ? 0 : MountConfig::Instance().GetMountIdByEquipStatus(ready->Record->Id);
    const auto grid = std::ranges::find(Grids, mount, &MountGrid::Mount);
    // Mount 0 marks an empty grid, so without the first test a player with no mount ready would
    // get his first empty grid. If mount 7 is ready and the grids hold 3, 0 and 7, the result is
    // 2.
    return mount == 0 || grid == Grids.end() ? std::nullopt : std::optional(size_t(grid - Grids.begin()));
}

bool MountGridManager::IsRiding() const
{
    return GetMainPlayer().GetStatusManager().IsRiding();
}

void MountGridManager::ShowPrompt(uint8_t number, const std::u16string& missing)
{
    TellPlayer(Format("Mount_Prompt_%u", number), {{u"{%Thing}", missing}});
}

bool MountGridManager::HasMount(size_t grid) const
{
    // The index is checked by at(), which throws beyond the end; the plain access after it relies
    // on that.
    const bool isOpen = Grids.at(grid).IsOpen, hasMount = isOpen && Grids[grid].Mount != 0;
    if (!hasMount)
    {
        const std::u16string& lacks = GetMessageText(isOpen ? "Mount_Grid_NoMount" : "Mount_Grid_NoOpen");
        // The player counts from 1, so grid 0 is called 1 in the message.
        GetPlayerNotices().ShowMessage(GetMessageText("Mount_Grid") + Format(u"%u", grid + 1) + lacks);
    }
    return hasMount;
}

void MountGridManager::RequestEquip(size_t grid)
{
    // With no mount ready the optional is empty and equals no index, so the request goes on to the
    // next test.
    if (GetEquippedGrid() == grid)
    {
        ShowPrompt(IsReady);
    }
    else if (HasMount(grid))
    {
        GetMainPlayer().GetIntonate().IsIntoning() ? ShowPrompt(IsChanting)
                                                   : SendRecord(EquipMountRequest{uint8_t(grid)});
    }
}

void MountGridManager::RequestAbandon(size_t grid)
{
    // A mount that is ready but not ridden may be given up; only the saddle prevents it.
    if (GetEquippedGrid() == grid && IsRiding())
    {
        ShowPrompt(IsRidden);
    }
    else if (HasMount(grid))
    {
        SendRecord(AbandonMountRequest{uint8_t(grid)});
    }
}

void MountGridManager::RequestStrengthen(size_t grid)
{
    if (!HasMount(grid))
    {
        return;
    }
    const MountGrid& mount = Grids[grid];
    const RideStrConfig* costs = MountConfig::Instance().FindStrengthenConfig(mount.Mount, mount.Level);
    const auto hasEnough = [](const RideStrConfig::Material& material)
    { return BagManage::Instance().CountThings(material.Item) >= material.Count; };
    // A level without a cost record is treated like the highest one. This test comes first because
    // the branches below read costs without asking again.
    if (!costs || mount.Level >= MountConfig::Instance().GetMaxStrengthenLevel(mount.Mount))
    {
        ShowPrompt(HighestLevel);
    }
    else if (!CurrencyManager::Instance().CanPay(costs->Silver, Currency::Money))
    {
        ShowPrompt(TooPoor);
    }
    else if (const auto missing = std::ranges::find_if_not(costs->Materials, hasEnough);
             missing != costs->Materials.end())
    {
        // Names just the first material of which the bag holds too few, even if several are short.
        ShowPrompt(LacksThings, ThingAttributeManager::Instance().GetThingName(missing->Item));
    }
    else if (StrengthenPause.IsTimeUp())
    {
        // A further click during the pause is dropped without a prompt. The time limit lets the
        // player ask again if no answer comes to stop the timer.
        StrengthenPause.Start(LongestAnswer);
        SendRecord(StrengthenMountRequest{uint8_t(grid)});
    }
}
