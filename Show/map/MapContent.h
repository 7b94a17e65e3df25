#pragma once

#include "platform/d3d9/DdsFile.h"
#include "Show/asset/MeshFile.h"
#include "Show/map/MapFile.h"

#include <map>

// All files of one map, read and checked. Whatever is missing but the map file itself is empty, and logged.
struct MapContent
{
    MapFile File;
    std::vector<std::optional<MeshFile>> Models; // one for each name in the file
    std::map<std::string, TextureFile> Textures; // of the ground, the water and the models, by path
    std::string TextureFolder;
};

// From "./Mod/Scene/" and the name of the map. Safe on every thread; it needs nothing of the engine. Nothing when there
// is no sound map file.
std::optional<MapContent> ReadMap(const std::string& name);
