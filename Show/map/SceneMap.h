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

    // Reads the map of that name and shows it in place of the one before. False, with a log line and no map, when its
    // file is missing or damaged: the game may try again later.
    bool Load(const std::string& name);
    // The second half of Load, for a map that another thread has read.
    void Show(const MapContent& map);
    void Clear();

    QZ3D::TerrainMap& GetTerrain() { return Terrain; }
    SceneObjectSet& GetObjects() { return Objects; }

private:
    void ShowGround(const MapContent& map);

    std::array<ModelTexture, QZ3D::TerrainLayerCount> LayerTextures;
    QZ3D::TerrainMap Terrain;
    SceneObjectSet Objects;
};
