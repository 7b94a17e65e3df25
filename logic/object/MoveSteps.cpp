#include "logic/object/MoveSteps.h"

#include "engine/math/Transform.h"

#include <cmath>
#include <utility>

constexpr float Shortest = 0.00001f; // line
constexpr float LeastStep = 0.001f;

float GetFacing(const glm::vec2& line)
{
    const float angle = std::atan2(line.x, line.y);
    return angle < 0.0f ? angle + QZ3D::TwoPi : angle;
}

void MoveSteps::Add(const MoveStep& step)
{
    const glm::vec2 place(step.Position.x, step.Position.z);
    Lines.push_back({place, glm::vec2(0.0f), place, step.Position.y, step.Facing, 1});
}

void MoveSteps::AddLine(const glm::vec2& from, const glm::vec2& to, float length)
{
    const glm::vec2 line = to - from;
    const float distance = std::hypot(line.x, line.y);
    if (!(length >= LeastStep) || !std::isfinite(length) || !(distance >= Shortest) || !std::isfinite(distance))
    {
        return;
    }
    const auto count = uint32_t(std::max(std::ceil((distance - Shortest) / length), 1.0f));
    Lines.push_back({from, line * (length / distance), to, 0.0f, GetFacing(line), count});
}

void MoveSteps::SetNotice(MoveStepNotice notice)
{
    MoveStepNotice before = std::exchange(Lines.back().Notice, std::move(notice));
    if (before)
    {
        before(false);
    }
}

MoveStep MoveSteps::Take()
{
    Line& line = Lines[First];
    ++line.Taken;
    if (--line.Left != 0)
    {
        const glm::vec2 place = line.From + line.Stride * float(line.Taken);
        return {{place.x, line.Height, place.y}, line.Facing};
    }
    const MoveStep last{{line.To.x, line.Height, line.To.y}, line.Facing};
    Arrived = std::move(line.Notice);
    if (++First == Lines.size())
    {
        Lines.clear();
        First = 0;
    }
    return last;
}

void MoveSteps::TellArrival()
{
    if (Arrived)
    {
        std::exchange(Arrived, nullptr)(true);
    }
}

// Who hears of it may begin another walk.
void MoveSteps::Clear()
{
    const std::vector<Line> given = std::exchange(Lines, {});
    for (size_t i = std::exchange(First, 0); i < given.size(); ++i)
    {
        if (given[i].Notice)
        {
            given[i].Notice(false);
        }
    }
}
