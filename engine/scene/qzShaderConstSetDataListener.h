#pragma once

#include <glm/vec4.hpp>
#include <span>

namespace QZ3D
{
class qzEntity;
struct gfxPass;

// Knows what one array constant of a shader holds for an entity. Entities share it. Within a stage the values depend on
// the node, the pose and the colour of the entity, and on the first texture matrix of the pass.
class qzShaderConstSetDataListener
{
public:
    // Called before each draw: writes the registers as they are now, and gives how many of them the shader reads. 0
    // when there are too few.
    virtual size_t SetData(const qzEntity& entity, const gfxPass& pass, std::span<glm::vec4> registers) const = 0;

protected:
    ~qzShaderConstSetDataListener() = default;
};
}
