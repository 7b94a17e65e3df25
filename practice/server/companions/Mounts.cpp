/*
 * Keeps a stable for each role, lets him ride the mount that is ready, and answers his requests to
 * strengthen, equip or give up a mount. What the map sees is told as statuses and a speed, the
 * statuses following from the level of the ready mount. Riding needs a ready mount, so Equip gets
 * him off before it changes the ready one, while strengthening keeps him riding and swaps the
 * statuses. Requests pass HasMount before their place is used.
 */
#include "practice/server/companions/Mounts.h"

#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Memory.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "records/PropertyRecords.h"
#include "records/SkillRecords.h"
#include "records/StatusRecords.h"

#include <algorithm>

namespace
{
constexpr uint16_t Horse = 1, RidingSkill = 10000;
// The second level has 22 and 23, the third 24 and 25; TellReady and GetOff count on these steps
// of two.
constexpr uint16_t ReadyStatus = 20, RidingStatus = 21; // statuses at the first level; each has two of its own
constexpr uint8_t HighestLevel = 3;
constexpr float RidingSpeed = 0.15f;

constexpr MountResult Ready = 1, Freed = 10, Strengthened = 20, NotStrengthened = 21;
}

PracticeMounts::PracticeMounts(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeMounts::OnStrengthenWanted);
    On(&PracticeMounts::OnEquipWanted);
    On(&PracticeMounts::OnAbandonWanted);
    field.GetMemory().KeepOfRoles("mounts", Stables);
}

// A new hero has other things on his mind, and finds his horse in the stable.
PracticeMounts::Stable& PracticeMounts::GetStable()
{
    const auto [found, isNew] = Stables.try_emplace(Field.GetRole());
    Stable& stable = found->second;
    if (isNew)
    {
        stable.Grids[0] = {.Mount = Horse, .Level = 1, .IsOpen = true};
        stable.Grids[1].IsOpen = stable.Grids[2].IsOpen = true;
        // A stable is filled once, so this looks at the level he had then; growing later does not
        // make the horse ready.
        stable.Ready = Field.GetPlayer().Strength.Level > 1 ? std::optional<uint8_t>(0) : std::nullopt;
    }
    return stable;
}

void PracticeMounts::OnPlayerCame()
{
    const Stable& stable = GetStable();
    Field.Tell(MountGridList{stable.Grids});
    Field.Tell(SkillUpdate{Field.GetPlayerId(), {{.Skill = RidingSkill, .Level = 1}}});
    if (stable.Ready)
    {
        // Also brings back the riding status and the speed if IsRiding is still set when he comes.
        TellReady(stable.Grids[*stable.Ready].Level, true);
    }
    if (Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Lin))
    {
        TellStatus(MeadowPeople::Lin, RidingStatus, true);
    }
}

void PracticeMounts::TellStatus(uint32_t object, uint16_t status, bool isOn)
{
    isOn ? Field.TellOnMap(StatusAdded{object, {.Status = status}}) // without an end
         : Field.TellOnMap(StatusRemoved{object, status});
}

void PracticeMounts::TellReady(uint8_t level, bool isOn)
{
    const auto later = uint16_t(2 * (level - 1));
    TellStatus(Field.GetPlayerId(), ReadyStatus + later, isOn);
    if (GetStable().IsRiding)
    {
        TellStatus(Field.GetPlayerId(), RidingStatus + later, isOn);
        TellSpeed();
    }
}

void PracticeMounts::TellSpeed()
{
    Field.TellOnMap(SpeedChange{Field.GetPlayerId(), GetStable().IsRiding ? RidingSpeed : WalkSpeed});
}

void PracticeMounts::Ride()
{
    Stable& stable = GetStable();
    const PracticeStrength& strength = Field.GetPlayer().Strength;
    // Getting off comes first, so that it needs none of the conditions for getting on.
    if (stable.IsRiding)
    {
        GetOff();
    }
    else if (stable.Ready && !strength.IsDead() &&
             !Field.Get<PracticeFighters>().HasStatus(strength, PracticeStatus::Frozen))
    {
        stable.IsRiding = true;
        TellReady(stable.Grids[*stable.Ready].Level, true);
    }
}

void PracticeMounts::GetOff()
{
    Stable& stable = GetStable();
    // Does nothing for one who walks, so it can be called without asking first. Ready has a value
    // here, for Ride demands one and Equip calls this before it changes it.
    if (std::exchange(stable.IsRiding, false))
    {
        TellStatus(Field.GetPlayerId(), uint16_t(RidingStatus + 2 * (stable.Grids[*stable.Ready].Level - 1)), false);
        TellSpeed();
    }
}

void PracticeMounts::TellGrid(uint8_t grid)
{
    Field.Tell(MountGridChange{grid, GetStable().Grids[grid]});
}

// The costs are those of its table.
void PracticeMounts::Strengthen(uint8_t grid)
{
    constexpr uint32_t saddle = 8230, price = 500;
    MountGrid& mount = GetStable().Grids[grid];
    // The saddle is counted before the money goes and taken after it, so that nobody pays without
    // having one. The way from level 1 to 3 costs 500 and then 1000.
    const bool isDone = mount.Mount != 0 && mount.Level < HighestLevel &&
                        Field.Get<PracticeThings>().Count(saddle) != 0 &&
                        Field.Get<PracticePurse>().Pay(Currency::Money, price * mount.Level) &&
                        Field.Get<PracticeThings>().Take(saddle);
    const uint8_t before = std::exchange(mount.Level, uint8_t(mount.Level + isDone));
    if (isDone && GetStable().Ready == grid)
    {
        // The new statuses come before the old ones go, so he is not without any in between.
        TellReady(mount.Level, true);
        TellReady(before, false);
    }
    TellGrid(grid);
    Field.Tell(MountStrengthened{grid, isDone ? Strengthened : NotStrengthened});
}

void PracticeMounts::Equip(std::optional<uint8_t> grid)
{
    // First of all, while the ready place is still the old one, whose level tells which riding
    // status to remove.
    GetOff();
    Stable& stable = GetStable();
    if (stable.Ready)
    {
        TellReady(stable.Grids[*stable.Ready].Level, false);
    }
    stable.Ready = grid;
    if (grid)
    {
        TellReady(stable.Grids[*grid].Level, true);
    }
}

void PracticeMounts::Abandon(uint8_t grid)
{
    Stable& stable = GetStable();
    if (stable.Ready == grid)
    {
        // Ready must not point to a place without a mount.
        Equip({});
    }
    stable.Grids[grid] = {.IsOpen = true};
    Field.Tell(MountFreed{grid, Freed});
}

bool PracticeMounts::HasMount(uint8_t grid)
{
    const MountGrids& grids = GetStable().Grids;
    // The place comes from the request, so its range is checked before it is used as an index.
    return grid < grids.size() && grids[grid].Mount != 0;
}

void PracticeMounts::OnStrengthenWanted(const StrengthenMountRequest& request)
{
    if (HasMount(request.Grid))
    {
        Strengthen(request.Grid);
    }
}

void PracticeMounts::OnEquipWanted(const EquipMountRequest& request)
{
    if (HasMount(request.Grid))
    {
        Equip(request.Grid);
        Field.Tell(MountEquipped{request.Grid, Ready});
    }
}

void PracticeMounts::OnAbandonWanted(const AbandonMountRequest& request)
{
    if (HasMount(request.Grid))
    {
        Abandon(request.Grid);
    }
}
