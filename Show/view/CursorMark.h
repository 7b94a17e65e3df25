#pragma once

#include "engine/scene/terrain/TerrainGround.h"
#include "Show/asset/ModelInstance.h"

// Stands on the ground where the player has clicked. Hidden at first; without its model there is nothing to see.
class CursorMark
{
public:
    // The mesh takes its particles. That and what the stage names outlive it.
    CursorMark(const ModelStage& stage, QZ3D::gfxMesh* particleMesh);

    void SetFogColour(D3DCOLOR colour);
    void ShowCursorMark(bool shown);
    void PlaceCursorMark(const glm::vec3& position, const QZ3D::TerrainGround& ground);

private:
    QZ3D::gfxMeshInstance Mesh;
    std::unique_ptr<GameModel> Model;
    std::optional<ModelInstance> Instance;
};
