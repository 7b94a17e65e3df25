/*
 * Reads a whole map from disk into plain data, before anything is shown of it. ReadMap checks the
 * map file first, then reads the models and last the textures, because the models name textures of
 * their own. Only an absent or damaged map file ends it with nothing; a model that cannot be read
 * leaves its place empty.
 */
#include "Show/map/MapContent.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"

namespace
{
void ReadModels(MapContent& map, const std::string& folder)
{
    map.Models.resize(map.File.Models.size());
    std::vector<bool> isUsed(map.Models.size());
    for (const MapObject& object : map.File.Objects)
    {
        // Marked before the reading and not by its result, so a file that cannot be read is tried
        // once and not again for each object. Models that no object uses stay empty. The index is
        // in range because ReadMapFile drops objects with any other.
        if (!isUsed[object.Model])
        {
            isUsed[object.Model] = true;
            map.Models[object.Model] = ReadMeshFile(folder + map.File.Models[object.Model]);
        }
    }
}

void ReadTextures(MapContent& map)
{
    auto read = [&](const std::string& name)
    {
        std::string path = map.TextureFolder + name;
        if (!map.Textures.contains(path))
        {
            map.Textures.emplace(path, ReadTextureFile(path));
        }
    };
    std::ranges::for_each(map.File.LayerTextures, read);
    std::ranges::for_each(map.File.WaterFrames, read);
    for (const std::optional<MeshFile>& model : map.Models)
    {
        if (model)
        {
            std::ranges::for_each(model->Textures, read);
            std::ranges::for_each(model->Emitters, read, &MeshFile::Emitter::Texture);
        }
    }
}
}

std::optional<MapContent> ReadMap(const std::string& name)
{
    const std::string folder = "./Mod/Scene/" + name + "/", path = folder + name + ".map";
    std::optional<std::vector<std::byte>> bytes = Files::Read(path);
    std::optional<MapFile> file = bytes ? ReadMapFile(*bytes) : std::nullopt;
    if (!file)
    {
        LogSys(bytes ? "%s is damaged" : "no map file %s", path.c_str());
        return {};
    }
    if (file->ObjectsLeftOut != 0)
    {
        LogSys("%s: objects left out because their numbers make no sense: %u", path.c_str(), file->ObjectsLeftOut);
    }
    MapContent map;
    map.File = std::move(*file);
    map.TextureFolder = folder + "Texture/";
    ReadModels(map, folder + "Mesh/");
    ReadTextures(map);
    return map;
}
