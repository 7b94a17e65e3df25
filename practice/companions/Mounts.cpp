/*
 * Keeps a stable of mounts for each role and tells the player's game about it in records.
 * GetStable makes the stable the first time a role is asked for, and arriving, riding and requests
 * all work on that same state. OnRequest checks the grid number once for Strengthen and Abandon,
 * which index the grids without a check of their own. The stable is changed first and told
 * afterwards, because TellGrid and TellSpeed read from it what they send.
 */
#include "practice/companions/Mounts.h"

#include "practice/Field.h"
#include "practice/People.h"

#include <algorithm>

namespace
{
constexpr uint16_t Horse = 1, RidingSkill = 10000;
constexpr uint16_t Ready = 20, Riding = 21; // statuses
constexpr uint8_t HighestLevel = 3;
constexpr float RidingSpeed = 0.15f;

constexpr uint8_t Strengthened = 20, NotStrengthened = 21, Freed = 10;

// Each argument becomes one byte, in order, from offset 4 on: MakeAnswer(28003, 1, 20) writes 1
// and then 20.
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

PracticeMounts::Stable& PracticeMounts::GetStable()
{
    // Finds or makes the stable in one step. Only a new one gets the horse and its three open
    // grids, so later calls leave alone what the role has changed.
    const auto [found, isNew] = Stables.try_emplace(Field.Role);
    Stable& stable = found->second;
    if (isNew)
    {
        stable.Grids[0] = {.Mount = Horse, .Level = 1, .IsOpen = true};
        stable.Grids[1].IsOpen = stable.Grids[2].IsOpen = true;
        stable.Ready = Horse;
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
    skill.At(4).Write(Field.PlayerId);
    skill.At(8).Write(uint16_t(1));
    skill.At(10).Write(RidingSkill);
    skill.At(12).Write(uint8_t(1));
    skill.At(16);
    Field.Tell(std::move(skill));
    TellStatus(Field.PlayerId, Ready, stable.Ready != 0);
    // Riding belongs to the role's stable and not to one visit, so a game that has just come in
    // must be told of it again.
    if (stable.IsRiding)
    {
        TellStatus(Field.PlayerId, Riding, true);
        TellSpeed();
    }
    if (Field.FindPerson(MeadowPeople::Lin))
    {
        TellStatus(MeadowPeople::Lin, Riding, true);
    }
}

void PracticeMounts::TellStatus(uint32_t object, uint16_t status, bool isOn)
{
    PracticeRecord record(isOn ? 25001 : 25002);
    record.At(4).Write(object);
    record.At(8).Write(status);
    // Switching a status off takes another identifier and a shorter record, without the fields at
    // 10 and 12.
    if (isOn)
    {
        record.At(10).Write(uint8_t(1));
        record.At(12).Write(int32_t(-1)); // without an end
    }
    record.At(isOn ? 16 : 12);
    Field.Tell(std::move(record));
}

void PracticeMounts::TellSpeed()
{
    PracticeRecord record(16006);
    record.At(4).Write(Field.PlayerId);
    record.At(8).Write(GetStable().IsRiding ? RidingSpeed : WalkSpeed);
    Field.Tell(std::move(record));
}

void PracticeMounts::Ride()
{
    Stable& stable = GetStable();
    if (stable.Ready != 0)
    {
        stable.IsRiding = !stable.IsRiding;
        TellStatus(Field.PlayerId, Riding, stable.IsRiding);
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
    // The order matters, since && stops at the first failure: the saddle is counted before the
    // money goes, so nobody pays without having one. Level 1 costs 500, level 2 costs 1000, and
    // level 3 is refused before anything is taken.
    const bool isDone = mount.Mount != 0 && mount.Level < HighestLevel && Field.Things.Count(saddle) != 0 &&
                        Field.Things.Pay(Currency::Money, price * mount.Level) && Field.Things.Take(saddle);
    mount.Level = uint8_t(mount.Level + isDone);
    TellGrid(grid);
    Field.Tell(MakeAnswer(28003, grid, isDone ? Strengthened : NotStrengthened));
}

void PracticeMounts::Abandon(uint8_t grid)
{
    Stable& stable = GetStable();
    // Ready holds the number of a mount, not of a grid, so it has to be compared before Mount is
    // cleared below.
    if (stable.Grids[grid].Mount == stable.Ready)
    {
        stable.Ready = 0;
        TellStatus(Field.PlayerId, Ready, false);
    }
    stable.Grids[grid].Mount = 0;
    stable.Grids[grid].Level = 0;
    TellGrid(grid);
    Field.Tell(MakeAnswer(28007, grid, Freed));
}

void PracticeMounts::OnRequest(const NetMessage& request)
{
    const auto grid = request.GetReader(4).Read<uint8_t>();
    Stable& stable = GetStable();
    // A grid out of range or without a mount gets no answer. The cases below rely on this check.
    if (grid >= stable.Grids.size() || stable.Grids[grid].Mount == 0)
    {
        return;
    }
    switch (request.GetIdentifier())
    {
    case 28002: return Strengthen(grid);
    case 28004:
        stable.Ready = stable.Grids[grid].Mount;
        TellStatus(Field.PlayerId, Ready, true);
        return Field.Tell(MakeAnswer(28005, grid, 1));
    case 28006: return Abandon(grid);
    default: return;
    }
}
