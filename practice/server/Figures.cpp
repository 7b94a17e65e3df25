#include "practice/server/Figures.h"

#include "core/config/FrameInfo.h"
#include "logic/world/object/MoveSteps.h"
#include "practice/Villagers.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
void WritePlace(ByteWriter& writer, const glm::vec2& place)
{
    writer.Write(place.x);
    writer.Write(0.0f); // the game puts everybody on the ground
    writer.Write(place.y);
}
}

PracticeFigure::PracticeFigure(uint32_t id, const glm::vec2& place, const glm::vec2& lookedAt)
    : Id(id), Start(place + place - lookedAt), Goal(place)
{
}

glm::vec2 PracticeFigure::GetPlace(uint64_t time) const
{
    const float length = glm::distance(Start, Goal);
    const float walked = time <= Begin ? 0 : float(time - Begin) / FrameInfo::StepTime * WalkSpeed;
    return glm::mix(Start, Goal, std::max(std::min(walked, length - WalkSpeed), 0.0f) / length);
}

float PracticeFigure::GetDirection() const
{
    return GetFacing(Goal - Start);
}

void PracticeFigure::WalkOn(uint64_t time)
{
    Next = Goal == Way[Next] ? (Next + 1) % Way.size() : Next; // who was stopped goes on to where he was going
    WalkTo(Way[Next], time);
}

void PracticeFigure::WalkTo(const glm::vec2& place, uint64_t time)
{
    Start = std::exchange(Goal, place);
    Begin = std::max(time, End);
    End = Begin + uint64_t(std::ceil(glm::distance(Start, Goal) / WalkSpeed)) * FrameInfo::StepTime;
}

void PracticeFigure::Halt(uint64_t time)
{
    Goal = GetPlace(time) + glm::normalize(Goal - Start) * WalkSpeed;
    End = time;
}

PracticeNPC::PracticeNPC(uint32_t type, const glm::vec2& place, const glm::vec2& lookedAt)
    : PracticeFigure(Villager::FirstNpc + type, place, lookedAt), Type(type)
{
}

PracticeRecord PracticeNPC::DescribeArrival(uint64_t) const
{
    PracticeRecord record(15001);
    record.At(4).Write(Type);
    record.At(8).Write(Id);
    WritePlace(record.At(12), GetGoal());
    record.At(24).Write(GetDirection());
    record.At(30).Write(uint16_t(1)); // its level
    return record;
}

PracticeMonster::PracticeMonster(uint32_t id, const Kind& kind, const glm::vec2& place)
    : PracticeFigure(id, place, place - glm::vec2(0, 1)), Like(kind), Home(place)
{
    Strength = PracticeStrength(kind.Level, kind.MaxHP);
    Way = {place + glm::vec2(1.5f, 1), place + glm::vec2(-1, 1.8f), place};
    Rest = 3000 + id % 10 * 700;
}

PracticeRecord PracticeMonster::DescribeArrival(uint64_t time) const
{
    PracticeRecord record(15002);
    record.At(4).Write(Like.Type);
    record.At(8).Write(Id);
    record.At(12).Write(Strength.HP);
    record.At(16).Write(Strength.MaxHP);
    WritePlace(record.At(20), GetPlace(time));
    record.At(32).Write(GetDirection());
    record.At(38).Write(Like.Level);
    record.At(40).Write(uint16_t(0)); // no boss
    return record;
}

PracticePerson::PracticePerson(uint32_t id, RoleRecord role, const glm::vec2& place, const glm::vec2& lookedAt)
    : PracticeFigure(id, place, lookedAt), RoleId(600'000 + id), Role(std::move(role))
{
    Strength = PracticeStrength(Role.Level, 100, 100);
}

PracticeRecord PracticePerson::DescribeArrival(uint64_t time) const
{
    PracticeRecord record(15000);
    record.At(4).WriteText16(Role.Name, 32);
    record.At(68).Write(Id);
    record.At(72).Write(RoleId);
    record.At(80).Write(Strength.HP);
    record.At(84).Write(Strength.MaxHP);
    record.At(88).Write(Strength.MP);
    record.At(92).Write(Strength.MaxMP);
    WritePlace(record.At(96), GetPlace(time));
    record.At(108).Write(WalkSpeed);
    record.At(120).Write(Role.Look.Sex);
    record.At(121).Write(Role.Level);
    record.At(123).Write(Role.Look.Job);
    record.At(124).Write(Role.Look.Race);
    record.At(125).Write(Role.Look.Face);
    record.At(128).Write(PK.Mode);
    record.At(130).Write(PK.Value);
    WriteParts(record.At(132), Role.Parts);
    return record;
}

void WriteParts(ByteWriter& writer, const AvatarParts& parts)
{
    for (const AvatarPartLook& part : parts)
    {
        writer.Write(part.Id);
        writer.Write(part.Level);
    }
}
