#include "logic/world/object/MoveSteps.h"

#include "engine/math/Transform.h"

#include <cmath>
#include <utility>

float GetFacing(const glm::vec2& line)
{
    const float angle = std::atan2(line.x, line.y);
    return angle < 0.0f ? angle + QZ3D::TwoPi : angle;
}

void MoveSteps::AddLine(const glm::vec2& from, const glm::vec2& to)
{
    constexpr float shortest = 0.01f;
    const glm::vec2 line = to - from;
    const float length = std::hypot(line.x, line.y);
    if (!(length >= shortest))
    {
        return;
    }
    if (First > Lines.size() / 2) // some never come to an end
    {
        Lines.erase(Lines.begin(), Lines.begin() + ptrdiff_t(std::exchange(First, 0)));
    }
    Lines.push_back({to, line / length, GetFacing(line), length});
}

MoveStep MoveSteps::Take(float length)
{
    // The rest of a line belongs to its last step when it is next to nothing: the figure would stop for a moment.
    constexpr float rest = 0.1f;
    Line& line = Lines[First];
    line.Left -= length;
    if (line.Left > length * rest)
    {
        return {line.To - line.Direction * line.Left, line.Facing};
    }
    const MoveStep last{line.To, line.Facing};
    if (++First == Lines.size())
    {
        Clear();
    }
    return last;
}

void MoveSteps::Clear()
{
    Lines.clear();
    First = 0;
}
