/*
 * Works out where figures are and describes them to the game when they appear. No place is updated
 * step by step: a walk is kept as Start, Goal, Begin and End, and GetPlace reckons the place for
 * whatever time is asked. WalkTo and Halt only rewrite these values. Start and Goal must differ,
 * even for somebody who stands, because their difference gives the direction and its length is a
 * divisor.
 */
#include "practice/server/Figures.h"

#include "core/config/FrameInfo.h"
#include "logic/world/object/MoveSteps.h"
#include "practice/land/Villagers.h"
#include "practice/server/Field.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
// The game puts everybody on the ground.
glm::vec3 OnGround(const glm::vec2& place)
{
    return {place.x, 0, place.y};
}
}

// Start is the looked-at point mirrored through the place, so he faces it while standing: at (5,
// 5) looking at (5, 6), Start becomes (5, 4). The two points must not be the same.
PracticeFigure::PracticeFigure(uint32_t id, const glm::vec2& place, const glm::vec2& lookedAt)
    : Id(id), Start(place + place - lookedAt), Goal(place)
{
}

glm::vec2 PracticeFigure::GetPlace(uint64_t time) const
{
    const float length = glm::distance(Start, Goal);
    // A walk may begin in the future; without this test the unsigned difference would wrap.
    const float walked = time <= Begin ? 0 : float(time - Begin) / FrameInfo::StepTime * WalkSpeed;
    // He stops one step short of Goal, which keeps a direction to look in.
    return glm::mix(Start, Goal, std::max(std::min(walked, length - WalkSpeed), 0.0f) / length);
}

float PracticeFigure::GetDirection() const
{
    return GetFacing(Goal - Start);
}

void PracticeFigure::WalkOn(uint64_t time)
{
    // The comparison is exact because WalkTo copies the point into Goal. Way must not be empty;
    // after its last point comes the first again.
    Next = Goal == Way[Next] ? (Next + 1) % Way.size() : Next; // who was stopped goes on to where he was going
    WalkTo(Way[Next], time);
}

void PracticeFigure::WalkTo(const glm::vec2& place, uint64_t time)
{
    Start = std::exchange(Goal, place);
    // A walk ordered too early waits until the present one has ended.
    Begin = std::max(time, End);
    // Begun steps count in full: a way of 2.5 steps takes 3 step times.
    End = Begin + uint64_t(std::ceil(glm::distance(Start, Goal) / WalkSpeed)) * FrameInfo::StepTime;
}

void PracticeFigure::Halt(uint64_t time)
{
    // Goal is put one step ahead of where he is now, since GetPlace stops that much short of it;
    // so he stays exactly here and keeps his direction.
    Goal = GetPlace(time) + glm::normalize(Goal - Start) * WalkSpeed;
    End = time;
}

PracticeNPC::PracticeNPC(uint32_t type, const glm::vec2& place, const glm::vec2& lookedAt)
    : PracticeFigure(Villager::FirstNpc + type, place, lookedAt), Type(type)
{
}

void PracticeNPC::TellArrival(PracticeField& field) const
{
    // Goal is the place given to the constructor; GetPlace could be up to a step away from it.
    field.Tell(
        NPCArrival{.TypeId = Type, .Id = Id, .Place = OnGround(GetGoal()), .Direction = GetDirection(), .Level = 1});
}

PracticeMonster::PracticeMonster(uint32_t id, const Kind& kind, const glm::vec2& place)
    : PracticeFigure(id, place, place - glm::vec2(0, 1)), Like(kind), Home(place)
{
    Strength = PracticeStrength(kind.Level, kind.MaxHP);
    Way = {place + glm::vec2(1.5f, 1), place + glm::vec2(-1, 1.8f), place};
    // Between 3000 and 9300, depending on the last digit of the id: 23 gives 5100, so neighbouring
    // ids rest for different times.
    Rest = 3000 + id % 10 * 700;
}

void PracticeMonster::TellArrival(PracticeField& field) const
{
    field.Tell(DescribeArrival(field.GetServer().GetTime()));
}

MonsterArrival PracticeMonster::DescribeArrival(uint64_t time) const
{
    return {.TypeId = Like.Type,
            .Id = Id,
            .HP = Strength.HP,
            .MaxHP = Strength.MaxHP,
            .Place = OnGround(GetPlace(time)),
            .Direction = GetDirection(),
            .Level = Like.Level};
}

PracticePerson::PracticePerson(uint32_t id, RoleRecord role, const glm::vec2& place, const glm::vec2& lookedAt)
    : PracticeFigure(id, place, lookedAt), RoleId(600'000 + id), Role(std::move(role))
{
    // Reads the member, since the parameter has already been moved from.
    Strength = PracticeStrength(Role.Level, 100, 100);
}

void PracticePerson::TellArrival(PracticeField& field) const
{
    field.Tell(DescribeArrival(field.GetServer().GetTime()));
}

PlayerArrival PracticePerson::DescribeArrival(uint64_t time) const
{
    return {.Name = Role.Name,
            .Id = Id,
            .RoleId = RoleId,
            .HP = Strength.HP,
            .MaxHP = Strength.MaxHP,
            .MP = Strength.MP,
            .MaxMP = Strength.MaxMP,
            .Place = OnGround(GetPlace(time)),
            .Speed = WalkSpeed,
            .Level = Role.Level,
            .Look = Role.Look,
            .PKMode = uint8_t(PK.Mode),
            .PKValue = PK.Value,
            .Parts = Role.Parts};
}

void WriteParts(ByteWriter& writer, const AvatarParts& parts)
{
    // No count is written before the parts, so whoever reads them must know how many there are.
    for (const AvatarPartLook& part : parts)
    {
        writer.Write(part.Id);
        writer.Write(part.Level);
    }
}
