#include "engine/scene/animation/qzAnimationTrack.h"

#include "engine/scene/animation/KeyTimes.h"

namespace QZ3D
{
void qzAnimationTrack::AddKey(uint32_t ticks, const glm::mat4& matrix)
{
    Times.push_back(ticks);
    Keys.push_back(DecomposeMatrix(matrix, Keys.empty() ? IdentityRotation : Keys.back().Rotation));
}

MatrixParts qzAnimationTrack::Sample(uint32_t ticks, size_t& place) const
{
    if (Keys.empty())
    {
        return {};
    }
    if (Keys.size() == 1 || GetLength() == 0)
    {
        return Keys.front();
    }
    KeyPlace found = FindKey(Times, ticks % GetLength(), place);
    place = found.Key;
    if (Mode == qzTrackMode::Nearest)
    {
        return Keys[found.Factor <= 0.5f ? found.Key : found.Key + 1];
    }
    return Interpolate(Keys[found.Key], Keys[found.Key + 1], found.Factor);
}
}
