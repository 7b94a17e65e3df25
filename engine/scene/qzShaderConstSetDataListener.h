#pragma once

#include <glm/vec4.hpp>
#include <span>

namespace QZ3D
{
struct gfxPass;

// Knows what one array constant of a shader holds for an entity.
class qzShaderConstSetDataListener
{
public:
    virtual ~qzShaderConstSetDataListener() = default;

    // Asked before each draw: the registers for this pass as they are now. They stay good until the next call of any
    // such listener.
    virtual std::span<const glm::vec4> SetData(const gfxPass& pass) = 0;
};
}
