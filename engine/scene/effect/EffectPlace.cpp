/*
 * Finds where an effect is now and places births between there and its last position.
 */
#include "engine/scene/effect/EffectPlace.h"

#include "engine/scene/node/qzAttachment.h"

namespace QZ3D
{
std::optional<glm::mat4> EffectPlace::GetMatrix() const
{
    if (!Node)
    {
        return {};
    }
    return Attachment ? Multiply(Attachment->GetBoneMatrix(), Node->GetWorldMatrix()) : Node->GetWorldMatrix();
}

EffectWay::EffectWay(const std::optional<glm::mat4>& from, const std::optional<glm::mat4>& to) : End(to)
{
    // Without a move Ends stays empty and each part gives End, which spares still emitters the
    // decomposition.
    if (from && to && *from != *to)
    {
        Ends = {DecomposeMatrix(*from, IdentityRotation), DecomposeMatrix(*to, IdentityRotation)};
    }
}

std::optional<glm::mat4> EffectWay::At(float part) const
{
    return Ends && part < 1.0f ? ComposeMatrix(InterpolateAlongArc(Ends->first, Ends->second, part)) : End;
}
}
