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
}
