#include "Show/map/SceneMap.h"

#include "engine/scene/render/ScenePipeline.h"
#include "Lib_Base/Inc/Log.h"

using namespace QZ3D;

constexpr const char *GroundQueue = "terrain_chunk", *SolidQueue = "doodad_solid",
                     *TransparentQueue = "doodad_transparent"; // water is in there, too

SceneMap::SceneMap(ScenePipeline& pipeline)
    : Terrain(*pipeline.GetQueue(GroundQueue), *pipeline.GetQueue(TransparentQueue), pipeline.GetScene(),
              pipeline.GetCamera()),
      Objects({pipeline.GetScene(), pipeline.GetCamera(), Terrain.GetFogValue(), *pipeline.GetQueue(TransparentQueue)},
              *pipeline.GetQueue(SolidQueue), *pipeline.GetQueue(TransparentQueue))
{
}

void SceneMap::Show(const MapContent& map)
{
    Clear();
    // Held until the models have taken theirs.
    std::vector<ModelTexture> textures;
    for (const auto& [path, file] : map.Textures)
    {
        textures.push_back(ModelTextureCache::Instance().Acquire(path, file));
    }
    Terrain.SetFog(map.File.FogBegin, map.File.FogEnd);
    Terrain.SetFogColour(map.File.FogColour);
    ShowGround(map);
    Objects.Load(map);
}

void SceneMap::ShowGround(const MapContent& map)
{
    std::array<gfxTexture*, TerrainLayerCount> layers{};
    for (uint32_t i = 0; i < TerrainLayerCount; ++i)
    {
        LayerTextures[i] = ModelTextureCache::Instance().Acquire(map.TextureFolder + map.File.LayerTextures[i]);
        layers[i] = LayerTextures[i].get();
    }
    Terrain.SetTextures(layers);
    for (uint32_t frame = 0; frame < map.WaterFrames.size(); ++frame)
    {
        const std::optional<DdsFile>& picture = map.WaterFrames[frame].Picture;
        gfxTexture* texture = picture ? Terrain.GetWaterTexture(frame) : nullptr;
        if (texture && !FillTexture(*texture, *picture))
        {
            LogSys("water frame %u has another size or format than the water", frame);
        }
    }
    Terrain.SetWaterFrames(uint32_t(map.WaterFrames.size()), map.File.WaterFrameTime);
    Terrain.Load(map.File.Ground);
}

void SceneMap::Clear()
{
    Objects.Clear();
    Terrain.Clear();
    Terrain.SetTextures({});
    LayerTextures = {};
}
