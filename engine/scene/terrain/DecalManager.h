#pragma once

#include "engine/scene/effect/EffectMesh.h"
#include "engine/scene/material/gfxMaterial.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <memory>
#include <vector>

namespace QZ3D
{
class gfxTexture;
class qzEntity;
class qzRenderQueue;
class qzSceneManager;
class TerrainGround;

// The decals that share a picture.
class DecalBatch
{
public:
    DecalBatch(const DecalBatch&) = delete;
    DecalBatch& operator=(const DecalBatch&) = delete;
    ~DecalBatch();

    // For the next frame only. The height of the position does not count; the angle turns the picture.
    void AddDecal(const glm::vec3& position, float halfWidth, float halfDepth, D3DCOLOR colour, float angle);
    // Its owner may choose another blending.
    gfxPassState& GetPassState() { return Material.GetFirstPass()->State; }

private:
    friend class DecalManager;

    struct Decal
    {
        glm::vec3 Position;
        float HalfWidth, HalfDepth;
        D3DCOLOR Colour;
        float Angle;
    };

    DecalBatch(qzEntity& entity, qzSceneManager& scene, gfxTexture* texture);

    qzEntity& Entity;
    qzSceneManager& Scene;
    gfxMaterial Material;
    std::vector<Decal> Decals;
};

// Lays pictures on the ground. All are in one mesh, and what it cannot take is left out of the frame.
class DecalManager : public Singleton<DecalManager>
{
public:
    // Both outlive the manager's use. The mesh has effect vertices and indices.
    void Init(const TerrainGround& ground, gfxMesh& mesh);

    // Null before Init, or when another batch has that key. Scene and queue outlive the batch.
    DecalBatch* CreateBatch(uint32_t key, qzSceneManager& scene, qzRenderQueue& queue, gfxTexture* texture);
    // It is gone from the scene, too.
    void RemoveBatch(uint32_t key) { Batches.erase(key); }

    // Once in a frame, after the last AddDecal and before the scene is drawn.
    void BuildGeometry();

private:
    void Drape(const DecalBatch::Decal& decal, size_t maxVertices);
    void ShowCells(DecalBatch& batch, size_t firstVertex);
    void WriteMesh();

    const TerrainGround* Ground = nullptr;
    gfxMesh* Mesh = nullptr;
    std::map<uint32_t, std::unique_ptr<DecalBatch>> Batches;
    std::vector<EffectVertex> Vertices; // of this frame: four for each cell of the ground that a decal touches
};
}
