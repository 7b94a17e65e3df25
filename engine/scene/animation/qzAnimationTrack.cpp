#include "engine/scene/animation/qzAnimationTrack.h"

namespace QZ3D
{
void qzAnimationTrack::AddKey(uint32_t ticks, const glm::mat4& matrix)
{
    Times.push_back(ticks);
    Keys.push_back(DecomposeMatrix(matrix, Keys.empty() ? IdentityRotation : Keys.back().Rotation));
}

MatrixParts qzAnimationTrack::Sample(uint32_t ticks) const
{
    KeyStep step = GetStep(Find(ticks));
    return Interpolate(*step.From, *step.To, step.Factor);
}
}
