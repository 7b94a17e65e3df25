#pragma once

#include "engine/math/Transform.h"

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

// Units: what goes farther in a frame was never in between.
constexpr float EffectJump = 4.0f;

// From where an effect was in the last frame to where it is in this one. A frame sees only the ends of the way; a band
// and the births of particles need all of it, or they look different at each frame rate.
class EffectWay
{
public:
    // Either may be nowhere.
    EffectWay(const std::optional<glm::mat4>& from, const std::optional<glm::mat4>& to);

    // Part 1 is the end. Without a start all of it is the end.
    std::optional<glm::mat4> At(float part) const;

private:
    std::optional<glm::mat4> End;
    std::optional<std::pair<MatrixParts, MatrixParts>> Ends; // nothing when there is no way between them
};
}
