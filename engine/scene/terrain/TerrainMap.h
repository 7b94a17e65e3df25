#pragma once

#include "engine/gfx/gfxMesh.h"
#include "engine/gfx/gfxTexture.h"
#include "engine/scene/animation/qzTextureFrameAnimCtrl.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/terrain/TerrainSurface.h"

namespace QZ3D
{
class qzCamera;
class qzRenderQueue;
class qzSceneManager;

// The ground and the water of the current map, as they are drawn and walked on. A scene has one, from before the first
// map to the end. A reader fills it with Load, SetTextures, SetWaterFrames, SetFog and SetFogColour.
class TerrainMap
{
public:
    // All four outlive it.
    TerrainMap(qzRenderQueue& groundQueue, qzRenderQueue& waterQueue, qzSceneManager& scene, const qzCamera& camera);
    TerrainMap(const TerrainMap&) = delete;
    TerrainMap& operator=(const TerrainMap&) = delete;
    ~TerrainMap();

    // Takes the place of the map before. False, and that one stays, when the content is not sound.
    bool Load(const TerrainContent& content);
    // Leaves no ground. Textures and fog stay.
    void Clear();

    // From the lowest layer on; null for one that covers nothing. They stay with their owner.
    void SetTextures(const std::array<gfxTexture*, TerrainLayerCount>& textures);
    // The pictures of the water take turns. They stay with their owner, too.
    void SetWaterFrames(std::vector<gfxTexture*> frames, uint32_t millisecondsForEach);

    // Distances from the camera, below 1000.
    void SetFog(uint32_t begin, uint32_t end);
    // As shaders take it: where fog begins, plus a thousandth of where it ends. The reference stays good.
    const float& GetFogValue() const { return FogValue; }
    // What is far away turns into it; the sky should have it, too.
    void SetFogColour(D3DCOLOR colour);
    D3DCOLOR GetFogColour() const;

    // The ground takes the shadows of the texture that its render stage hands over. The matrix leads from the world
    // into that texture, and each frame reads it anew.
    void ShowShadows(const glm::mat4& lightViewProjection, uint32_t textureSize);
    // The same without shadows. Before either is called, or when a shader is missing, fixed functions draw the ground.
    void ShowNoShadows();

    const TerrainGround& GetGround() const { return Ground; }

private:
    // One mesh, made for the largest map, and what draws its chunks.
    struct Surface
    {
        Surface(qzRenderQueue& queue, gfxPass pass) : Queue(queue), Material(std::move(pass)) {}

        qzRenderQueue& Queue;
        gfxMaterial Material;
        std::unique_ptr<gfxMesh> Mesh;
        std::vector<qzEntity*> Entities; // hidden when the map has fewer chunks
    };

    void Show(Surface& surface, const std::vector<TerrainChunk>& chunks);
    void Hide(Surface& surface);
    void AddEntity(Surface& surface);
    bool SetShaders(const char* vertexShader, const char* pixelShader);
    template <typename Shader, typename Value>
    void Bind(Shader& shader, const char* name, Value value);

    qzSceneManager& Scene;
    const qzCamera& Camera;

    TerrainGround Ground;
    Surface GroundSurface, WaterSurface;
    std::unique_ptr<gfxTexture> Uncovered; // stands for a missing layer
    qzTextureFrameAnimCtrl WaterAnimation;

    float FogValue = 0.0f;
    float ShadowTextureSize = 0.0f;
    std::array<float, 16> ConstantData{}; // for the shader constant that is being set: as much as the largest takes
};

// 0 where there is no ground.
inline float GetTerrainHeight(const TerrainMap& map, float x, float z)
{
    return map.GetGround().GetHeight(x, z);
}

// The nearest point where the ray meets the ground from above, within so many lengths of its direction.
inline std::optional<glm::vec3> PickTerrain(const TerrainMap& map, const qzRay& ray, float maxDistance)
{
    return map.GetGround().Pick(ray, maxDistance);
}
}
