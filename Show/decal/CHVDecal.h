#pragma once

#include "engine/scene/terrain/DecalManager.h"
#include "Show/asset/ModelTextureCache.h"

#include <glm/vec3.hpp>

// A square picture on the ground. Its owner changes it between frames, and HVDecalSystem makes it.
class CHVDecal
{
public:
    CHVDecal(uint32_t id, ModelTexture picture, QZ3D::DecalBatch* batch)
        : Id(id), Picture(std::move(picture)), Batch(batch)
    {
    }
    CHVDecal(const CHVDecal&) = delete;
    CHVDecal& operator=(const CHVDecal&) = delete;
    ~CHVDecal();

    glm::vec3 Position{0.0f}; // of its middle; the ground gives the height
    float Size = 1.0f;        // of an edge
    float Angle = 0.0f;
    D3DCOLOR Colour = 0xFFFFFFFF;

    // Lays it on the ground for the next frame only.
    void Update();

private:
    uint32_t Id;
    ModelTexture Picture;    // which the batch shows
    QZ3D::DecalBatch* Batch; // null: nothing is seen
};
