/*
 * Puts the content of a map into the scene, and takes it out again. Show clears the map before,
 * loads the textures into the cache, and then sets up fog, ground and objects. The terrain gets
 * bare pointers to textures, while this object holds the references that keep them alive.
 */
#include "Show/map/SceneMap.h"

#include "engine/scene/render/ScenePipeline.h"

using namespace QZ3D;

constexpr const char *GroundQueue = "terrain_chunk", *SolidQueue = "doodad_solid",
                     *TransparentQueue = "doodad_transparent"; // water is in there, too

// The pipeline must have all three queues. Terrain is declared before Objects, and has to be,
// because the objects take their fog value from it.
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
    std::vector<gfxTexture*> frames;
    for (const std::string& name : map.File.WaterFrames)
    {
        // A frame that cannot be had is skipped, so the water runs through fewer of them; a ground
        // layer keeps its place, even when empty.
        if (ModelTexture frame = ModelTextureCache::Instance().Acquire(map.TextureFolder + name))
        {
            frames.push_back(frame.get());
            WaterFrames.push_back(std::move(frame));
        }
    }
    Terrain.SetWaterFrames(std::move(frames), map.File.WaterFrameTime);
    Terrain.Load(map.File.Ground);
}

void SceneMap::Clear()
{
    Objects.Clear();
    Terrain.Clear();
    // The terrain lets go of its pointers before the references below are dropped; the other way
    // round it would point to textures that may be gone.
    Terrain.SetTextures({});
    Terrain.SetWaterFrames({}, 0);
    LayerTextures = {};
    WaterFrames.clear();
}
