#pragma once

#include "engine/scene/terrain/TerrainMap.h"
#include "Show/map/SceneObjectSet.h"

namespace QZ3D
{
class ScenePipeline;
}

// The map that the scene shows: its ground, its water and what stands on it. One object serves all maps.
class SceneMap
{
public:
    // The pipeline outlives it.
    explicit SceneMap(QZ3D::ScenePipeline& pipeline);

    // In place of the one before.
    void Show(const MapContent& map);
    void Clear();

    QZ3D::TerrainMap& GetTerrain() { return Terrain; }
    SceneObjectSet& GetObjects() { return Objects; }

private:
    void ShowGround(const MapContent& map);

    std::array<ModelTexture, QZ3D::TerrainLayerCount> LayerTextures;
    std::vector<ModelTexture> WaterFrames;
    QZ3D::TerrainMap Terrain;
    SceneObjectSet Objects;
};
