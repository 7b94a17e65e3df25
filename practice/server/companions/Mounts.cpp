#include "practice/server/companions/Mounts.h"

#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
constexpr uint16_t Horse = 1, RidingSkill = 10000;
constexpr uint16_t Ready = 20, Riding = 21; // statuses at the first level; each has two of its own
constexpr uint8_t HighestLevel = 3;
constexpr float RidingSpeed = 0.15f;

constexpr uint8_t Strengthened = 20, NotStrengthened = 21, Freed = 10;

template <typename... Bytes>
PracticeRecord MakeAnswer(uint16_t identifier, Bytes... bytes)
{
    PracticeRecord record(identifier);
    ByteWriter& writer = record.At(4);
    (writer.Write(uint8_t(bytes)), ...);
    return record;
}

void Write(ByteWriter& writer, const MountGrid& grid)
{
    writer.Write(grid.Mount);
    writer.Write(grid.Level);
    writer.Write(grid.IsOpen);
}
}

PracticeMounts::PracticeMounts(PracticeField& field) : PracticeArea(field)
{
    On(28002, &PracticeMounts::OnStrengthenWanted);
    On(28004, &PracticeMounts::OnEquipWanted);
    On(28006, &PracticeMounts::OnAbandonWanted);
}

PracticeMounts::Stable& PracticeMounts::GetStable()
{
    const auto [found, isNew] = Stables.try_emplace(Field.GetRole());
    Stable& stable = found->second;
    if (isNew)
    {
        stable.Grids[0] = {.Mount = Horse, .Level = 1, .IsOpen = true};
        stable.Grids[1].IsOpen = stable.Grids[2].IsOpen = true;
        stable.Ready = 0;
    }
    return stable;
}

void PracticeMounts::OnPlayerCame()
{
    const Stable& stable = GetStable();
    PracticeRecord record(MountGridList::Identifier);
    ByteWriter& writer = record.At(4);
    std::ranges::for_each(stable.Grids, [&writer](const MountGrid& grid) { Write(writer, grid); });
    Field.Tell(std::move(record));
    PracticeRecord skill(21001);
    skill.At(4).Write(Field.GetPlayerId());
    skill.At(8).Write(uint16_t(1));
    skill.At(10).Write(RidingSkill);
    skill.At(12).Write(uint8_t(1));
    skill.At(16);
    Field.Tell(std::move(skill));
    if (stable.Ready)
    {
        TellReady(stable.Grids[*stable.Ready].Level, true);
    }
    if (Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Lin))
    {
        TellStatus(MeadowPeople::Lin, Riding, true);
    }
}

void PracticeMounts::TellStatus(uint32_t object, uint16_t status, bool isOn)
{
    PracticeRecord record(isOn ? 25001 : 25002);
    record.At(4).Write(object);
    record.At(8).Write(status);
    if (isOn)
    {
        record.At(10).Write(uint8_t(1));
        record.At(12).Write(int32_t(-1)); // without an end
    }
    record.At(isOn ? 16 : 12);
    Field.TellOnMap(std::move(record));
}

void PracticeMounts::TellReady(uint8_t level, bool isOn)
{
    const auto later = uint16_t(2 * (level - 1));
    TellStatus(Field.GetPlayerId(), Ready + later, isOn);
    if (GetStable().IsRiding)
    {
        TellStatus(Field.GetPlayerId(), Riding + later, isOn);
        TellSpeed();
    }
}

void PracticeMounts::TellSpeed()
{
    PracticeRecord record(16006);
    record.At(4).Write(Field.GetPlayerId());
    record.At(8).Write(GetStable().IsRiding ? RidingSpeed : WalkSpeed);
    Field.TellOnMap(std::move(record));
}

void PracticeMounts::Ride()
{
    Stable& stable = GetStable();
    const PracticeStrength& strength = Field.GetPlayer().Strength;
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
    if (std::exchange(stable.IsRiding, false))
    {
        TellStatus(Field.GetPlayerId(), uint16_t(Riding + 2 * (stable.Grids[*stable.Ready].Level - 1)), false);
        TellSpeed();
    }
}

void PracticeMounts::TellGrid(uint8_t grid)
{
    PracticeRecord record = MakeAnswer(MountGridChange::Identifier, grid);
    Write(record.At(6), GetStable().Grids[grid]);
    Field.Tell(std::move(record));
}

// The costs are those of its table.
void PracticeMounts::Strengthen(uint8_t grid)
{
    constexpr uint32_t saddle = 8230, price = 500;
    MountGrid& mount = GetStable().Grids[grid];
    const bool isDone = mount.Mount != 0 && mount.Level < HighestLevel &&
                        Field.Get<PracticeThings>().Count(saddle) != 0 &&
                        Field.Get<PracticePurse>().Pay(Currency::Money, price * mount.Level) &&
                        Field.Get<PracticeThings>().Take(saddle);
    const uint8_t before = std::exchange(mount.Level, uint8_t(mount.Level + isDone));
    if (isDone && GetStable().Ready == grid)
    {
        TellReady(mount.Level, true);
        TellReady(before, false);
    }
    TellGrid(grid);
    Field.Tell(MakeAnswer(28003, grid, isDone ? Strengthened : NotStrengthened));
}

void PracticeMounts::Equip(std::optional<uint8_t> grid)
{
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
        Equip({});
    }
    stable.Grids[grid] = {.IsOpen = true};
    Field.Tell(MakeAnswer(28007, grid, Freed));
}

// The place that a request names; none when it is empty.
std::optional<uint8_t> PracticeMounts::ReadGrid(const NetMessage& request)
{
    const auto grid = request.GetReader(4).Read<uint8_t>();
    const MountGrids& grids = GetStable().Grids;
    return grid < grids.size() && grids[grid].Mount != 0 ? std::optional(grid) : std::nullopt;
}

void PracticeMounts::OnStrengthenWanted(const NetMessage& request)
{
    if (const std::optional<uint8_t> grid = ReadGrid(request))
    {
        Strengthen(*grid);
    }
}

void PracticeMounts::OnEquipWanted(const NetMessage& request)
{
    if (const std::optional<uint8_t> grid = ReadGrid(request))
    {
        Equip(grid);
        Field.Tell(MakeAnswer(28005, *grid, 1));
    }
}

void PracticeMounts::OnAbandonWanted(const NetMessage& request)
{
    if (const std::optional<uint8_t> grid = ReadGrid(request))
    {
        Abandon(*grid);
    }
}
