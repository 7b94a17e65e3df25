#pragma once

#include <glm/mat4x4.hpp>
#include <optional>

namespace QZ3D
{
class qzAttachment;
class qzNode;

// Where an effect starts: at a node, or at a bone of what stands there. Both outlive the effect or are taken away.
struct EffectPlace
{
    qzNode* Node = nullptr;                   // null: nowhere
    const qzAttachment* Attachment = nullptr; // its bone moves in the space of the node; null for none

    // As it is now; nothing for nowhere.
    std::optional<glm::mat4> GetMatrix() const;
};
}
