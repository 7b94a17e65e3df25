#pragma once

#include "engine/scene/terrain/TerrainContent.h"

#include <glm/vec3.hpp>
#include <optional>
#include <span>
#include <string>

// A model that stands on a map.
struct MapObject
{
    glm::vec3 Scale, Rotation, Position; // radians about x, y and z
    uint32_t Model;                      // in MapFile::Models
};

// What a scene map file (.map) holds: plain data, checked.
struct MapFile
{
    D3DCOLOR FogColour;
    uint32_t FogBegin, FogEnd;
    QZ3D::TerrainContent Ground;
    std::array<std::string, QZ3D::TerrainLayerCount> LayerTextures; // file names, as all that follow
    std::vector<std::string> WaterFrames;
    uint32_t WaterFrameTime; // milliseconds
    std::vector<std::string> Models;
    std::vector<MapObject> Objects;
    uint32_t ObjectsLeftOut; // because their numbers make no sense
};

// Nothing when the file is damaged or larger than a map may be. What is wrong with a single object leaves only that
// out.
std::optional<MapFile> ReadMapFile(std::span<const std::byte> bytes);
