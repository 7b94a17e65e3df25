/*
 * Turns movement into a queue of straight lines, each with its end, direction, facing and length.
 * Now holds the first, and further ones wait in Later.
 */
#include "logic/object/MoveSteps.h"

#include "engine/math/Transform.h"

#include <cmath>
#include <utility>

float GetFacing(const glm::vec2& line)
{
    // With x before y, the angle is 0 along +y and grows towards +x: 1, 0 gives a quarter turn,
    // and -1, 0 gives three quarters once the negative result is shifted.
    const float angle = std::atan2(line.x, line.y);
    return angle < 0.0f ? angle + QZ3D::TwoPi : angle;
}

void MoveSteps::AddLine(const glm::vec2& from, const glm::vec2& to)
{
    constexpr float shortest = 0.01f;
    const glm::vec2 line = to - from;
    const float length = std::hypot(line.x, line.y);
    // Written as a negation so that a NaN length is refused, too. It also keeps the division below
    // away from 0.
    if (!(length >= shortest))
    {
        return;
    }
    if (First > Later.size() / 2) // some never come to an end
    {
        // Drops the entries before First once they are more than half: with First at 5 of 8, three
        // remain and First is 0 again.
        Later.erase(Later.begin(), Later.begin() + ptrdiff_t(std::exchange(First, 0)));
    }
    (IsEmpty() ? Now : Later.emplace_back()) = {to, line / length, GetFacing(line), length};
}

void MoveSteps::Clear()
{
    Now = {};
    Later.clear();
    First = 0;
}
