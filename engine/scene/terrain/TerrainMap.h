#pragma once

#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/terrain/TerrainContent.h"
#include "engine/scene/terrain/TerrainGround.h"

#include <memory>

namespace QZ3D
{
class gfxMesh;
class gfxTexture;
class qzCamera;
class qzRenderQueue;
class qzSceneManager;
class qzTextureFrameAnimCtrl;

// The ground and the water of the current map, as they are drawn. It is there before the first map and serves all of
// them. To load one: Load, SetTextures, GetWaterTexture for each frame, SetWaterFrames, SetFog, SetFogColour.
class TerrainMap
{
public:
    static constexpr uint32_t MaxWaterFrames = 45;

    // All four outlive it.
    TerrainMap(qzRenderQueue& terrainQueue, qzRenderQueue& waterQueue, qzSceneManager& scene, const qzCamera& camera);
    ~TerrainMap();

    // In place of the map before. False, and that one stays, when the content lacks something, is too large, or holds a
    // height that is no finite number.
    bool Load(const TerrainContent& content);
    // Leaves no ground. Textures and fog stay.
    void Clear();

    // Of the layers, from below; null for none. They stay with their owner.
    void SetTextures(const std::array<gfxTexture*, TerrainLayerCount>& textures);
    // 128 x 128 texels in DXT3 with all levels, for the caller to fill. Null beyond the last frame, or when the device
    // refuses it.
    gfxTexture* GetWaterTexture(uint32_t frame);
    // The first so many textures play in a circle.
    void SetWaterFrames(uint32_t count, uint32_t milliseconds);

    // Distances from the camera, below 1000.
    void SetFog(uint32_t begin, uint32_t end);
    // As shaders take it: where it begins, plus a thousandth of where it ends. The reference stays good.
    const float& GetFogValue() const { return FogValue; }
    // Also the colour of the sky.
    void SetFogColour(D3DCOLOR colour);
    D3DCOLOR GetFogColour() const;

    // Takes the game's shaders that show the shadows of this light, or with null those without shadows. The matrix is
    // read anew in each frame.
    void SetShadowMap(const glm::mat4* lightViewProjection, uint32_t textureSize = 0);

    const TerrainGround& GetGround() const { return Ground; }
};

// 0 where there is no ground.
inline float GetTerrainHeight(const TerrainMap& map, float x, float z)
{
    return map.GetGround().GetHeight(x, z);
}

// The nearest point of the ground that the ray meets from above, within so many lengths of its direction.
inline std::optional<glm::vec3> PickTerrain(const TerrainMap& map, const qzRay& ray, float maxDistance)
{
    return map.GetGround().Pick(ray, maxDistance);
}
}
