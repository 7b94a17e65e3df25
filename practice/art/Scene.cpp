/*
 * Turns the description of a scene into files in the game's folder. The constructor paints and
 * encodes the textures once; Write then builds the map, the shade on the ground and the models,
 * and writes them together with the textures that they use. The map refers to models by index, and
 * the files carry their names, so BuildMap and Write have to agree on both. Write leaves the
 * writer unchanged, so one writer can serve several scenes.
 */
#include "practice/art/Scene.h"

#include "practice/art/Gate.h"
#include "practice/art/Ground.h"
#include "practice/art/GroundTextures.h"
#include "practice/art/Jetty.h"
#include "practice/art/Petals.h"
#include "practice/art/Props.h"
#include "practice/art/Rocks.h"
#include "practice/art/Surroundings.h"
#include "practice/art/Trees.h"
#include "practice/art/Water.h"
#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"

#include <algorithm>
#include <bit>
#include <glm/ext/matrix_transform.hpp>
#include <set>

// Placements find their model by its index in the scene's models, so the order of this list
// matters once it goes in there.
std::vector<SceneModel> BuildCommonModels()
{
    constexpr glm::vec3 green(0.62f, 0.74f, 0.34f), yellowGreen(0.70f, 0.76f, 0.34f), rose(1.22f, 0.94f, 1.18f);
    constexpr TreeShape cherryShape{2.7f, 0.16f, {1.9f, 1.0f, 1.8f}, 8, rose, 3};
    PracticeMesh cherry = BuildTree(cherryShape);
    // Has to come before the mesh is copied into the list. Height and crown are those of the tree
    // itself, so the petals follow when its shape changes.
    AddPetals(cherry, {0, cherryShape.Height, 0}, cherryShape.Crown);
    return {
        {"Oak.msh", BuildTree({3.6f, 0.24f, {2.3f, 1.5f, 2.3f}, 9, green, 1}), 2.4f, 0.45f},
        {"Linden.msh", BuildTree({3.4f, 0.17f, {1.5f, 1.9f, 1.5f}, 8, yellowGreen, 2}), 1.6f, 0.35f},
        {"Cherry.msh", cherry, 1.9f, 0.35f},
        {"Bush.msh", BuildTree({0.35f, 0, {0.8f, 0.55f, 0.8f}, 4, green * 0.95f, 4}), 0.8f, 0.6f},
        {"Boulder.msh", BuildRock(5), 1.0f, 0.9f},
        {"Stone.msh", BuildRock(9), 1.0f, 0.9f},
        {"Gate.msh", BuildGate(), 2.2f, 0.1f},
        {"Lantern.msh", BuildStoneLantern(), 0.45f, 0.4f},
        {"Jetty.msh", BuildJetty(), 0.6f, 0.1f},
        {"Boat.msh", BuildBoat(), 0.5f, 0.1f},
    };
}

namespace
{
constexpr char ShadeModel[] = "Shade.msh", SlabModel[] = "Slabs.msh";
// In the order in which the map takes them; the constructor refers to them by index.
constexpr std::array LayerTextures = {"Base.dds", "Shore.dds", "Path.dds", "Detail.dds"};

std::string GetGrassModel(size_t number)
{
    return "Grass" + std::to_string(number) + ".msh";
}

// In smaller levels the parts of a sheet would run into each other, and so would the tiles of a roof. Beside bright
// paving, one sees that even sooner.
std::string MakeSheet(const PracticeImage& image, DdsFormat format, uint32_t levels = 3)
{
    return MakeDdsFile(image, format, false, levels);
}

// Leaves and blades that are seen from their edge take the smallest level: in smaller ones they would be whole lines.
std::string MakeLeaves(const PracticeImage& image)
{
    constexpr uint32_t smallest = 32; // texels across
    // Counts the levels down to the smallest: a picture 256 wide gives 8, which has 4 bits, for
    // 256, 128, 64 and 32. The picture has to be at least 32 wide, or the count is 0.
    return MakeDdsFile(image, DdsFormat::Dxt5, true, uint32_t(std::bit_width(image.Width / smallest)));
}

// From the model into the scene.
glm::mat4 GetTransform(const Scene& scene, const Placement& placement)
{
    const glm::vec2& position = placement.Position;
    float ground = std::max(scene.Ground.GetHeight(position), scene.Ground.GetWaterHeight(position)); // boats swim
    glm::mat4 place = glm::translate(glm::mat4(1), glm::vec3(position.x, ground - placement.Depth, position.y));
    place = glm::rotate(place, placement.Turn, glm::vec3(0, 1, 0));
    // The last factor acts on the model first: it is scaled, then turned, then moved. So Width
    // stretches it along its own x, whichever way it faces.
    return glm::scale(place, placement.Size * glm::vec3(placement.Width, 1, 1));
}

PracticeMap BuildMap(const Scene& scene)
{
    std::vector<Crown> crowns;
    for (const Placement& placement : scene.Placements)
    {
        crowns.push_back(
            {placement.Position, scene.Models[placement.Kind].Radius * placement.Size, placement.Kind == Cherry});
    }
    PracticeMap map(scene.Columns, scene.Rows, scene.CellSize);
    BuildGround(map, scene.Ground, crowns);
    map.SceneColour = PackColour(scene.Distance);
    map.FogStart = scene.FogStart;
    map.FogEnd = scene.FogEnd;
    std::ranges::copy(LayerTextures, map.LayerTextures.begin());
    map.WaterTexture = WaterTexture;
    map.WaterFrames = WaterFrameCount;
    map.WaterFrameTime = 90;
    // These come before the added meshes, so that each model has the same index as in the scene
    // and Kind fits both lists.
    for (const SceneModel& model : scene.Models)
    {
        map.Models.push_back(model.Name);
    }
    for (const Placement& placement : scene.Placements)
    {
        PracticeMap::Doodad doodad;
        doodad.Model = placement.Kind;
        // Just the shift out of the transform; turn and scale are set below from the same values.
        // A change to GetTransform has to be made here as well, or the shade would no longer fit
        // the models.
        doodad.Position = GetTransform(scene, placement)[3];
        doodad.Rotation.y = placement.Turn;
        doodad.Scale = placement.Size * glm::vec3(placement.Width, 1, 1);
        map.Doodads.push_back(doodad);
    }
    auto addAtOrigin = [&](const std::string& model)
    {
        // The index is read before the name is added: after ten models, the next one gets 10.
        map.Doodads.push_back({.Model = uint32_t(map.Models.size())});
        map.Models.push_back(model);
    };
    for (size_t i = 0; i < scene.Grass.size(); ++i)
    {
        addAtOrigin(GetGrassModel(i));
    }
    addAtOrigin(SlabModel);
    addAtOrigin(ShadeModel);
    // Means the shade, so it has to follow right after that call.
    map.Doodads.back().DrawnIn = PracticeMap::Queue::Transparent;
    return map;
}
}

SceneWriter::SceneWriter()
{
    // Filled first, because Files takes several of these pictures and at() throws for a name that
    // is not there. They are kept afterwards, since FindThings hands them out.
    Pictures = {{TreeTexture, PaintTreeTexture()},
                {RockTexture, PaintRockTexture()},
                {GateTexture, PaintGateTexture()},
                {VillageTexture, PaintMaterials()}};
    Files = {{LayerTextures[0], MakeSheet(GroundTextures::PaintBase(), DdsFormat::Dxt1, 2)},
             {LayerTextures[1], MakeSheet(GroundTextures::PaintShore(), DdsFormat::Dxt5)},
             {LayerTextures[2], MakeSheet(GroundTextures::PaintPath(), DdsFormat::Dxt5)},
             {LayerTextures[3], MakeSheet(GroundTextures::PaintDetail(), DdsFormat::Dxt5)},
             {PetalTexture, MakeDdsFile(PaintPetalTexture(), DdsFormat::Dxt5)},
             {SmokeTexture, MakeDdsFile(PaintSmoke(), DdsFormat::Dxt5)},
             {TreeTexture, MakeLeaves(Pictures.at(TreeTexture))},
             {FarMeadowTexture, MakeDdsFile(PaintFarMeadow(), DdsFormat::Dxt1)},
             {GrassTexture, MakeLeaves(PaintGrassTexture())},
             {RockTexture, MakeDdsFile(Pictures.at(RockTexture), DdsFormat::Dxt1)},
             {GateTexture, MakeSheet(Pictures.at(GateTexture), DdsFormat::Dxt1)},
             {VillageTexture, MakeSheet(Pictures.at(VillageTexture), DdsFormat::Dxt1)}};
    for (uint32_t frame = 0; frame < WaterFrameCount; ++frame)
    {
        Files[GetWaterFrameName(WaterTexture, frame)] = MakeDdsFile(PaintWater(frame), DdsFormat::Dxt3);
    }
}

// The result points into the scene's models and into Pictures, so the scene and this writer must
// outlive it.
std::vector<SceneThing> SceneWriter::FindThings(const Scene& scene) const
{
    std::vector<SceneThing> things;
    for (const Placement& placement : scene.Placements)
    {
        const SceneModel& model = scene.Models[placement.Kind];
        // A model with a foot radius of 0 is left out of the shade. For the others, the first
        // texture of the mesh must be in Pictures, or at() throws.
        if (model.FootRadius > 0)
        {
            things.push_back({&model.Mesh, &Pictures.at(model.Mesh.Textures[0]), GetTransform(scene, placement),
                              model.FootRadius * placement.Size});
        }
    }
    return things;
}

void SceneWriter::Write(const Scene& scene, const std::filesystem::path& gameFolder) const
{
    std::filesystem::path folder = gameFolder / "Mod/Scene" / scene.Name;
    PracticeMap map = BuildMap(scene);
    // Needed before the models, since slabs and grass are both made with it.
    GroundShade shade(scene.Ground, scene.Shaded, FindThings(scene));

    WriteContent(folder / (std::string(scene.Name) + ".map"), MakeMapFile(map));
    std::map<std::string, PracticeMesh> models = {{SlabModel, LaySlabs(scene.Slabs, scene.Ground, shade)},
                                                  {ShadeModel, shade.Build()}};
    for (const SceneModel& model : scene.Models)
    {
        models[model.Name] = model.Mesh;
    }
    for (size_t i = 0; i < scene.Grass.size(); ++i)
    {
        // Grass takes the finished map as well. Its names must be those that BuildMap has entered,
        // which is why both loops count over the same list.
        models[GetGrassModel(i)] = GrowGrass(scene.Grass[i], scene.Ground, map, shade);
    }
    // Gathers the names of textures from layers, meshes and particles; the set drops duplicates. A
    // new texture also has to be entered in Files by the constructor, or the loop below has
    // nothing to write for it.
    std::set<std::string> textures(LayerTextures.begin(), LayerTextures.end());
    for (const auto& [name, mesh] : models)
    {
        WriteContent(folder / "Mesh" / name, MakeMeshFile(mesh));
        textures.insert(mesh.Textures.begin(), mesh.Textures.end());
        std::ranges::transform(mesh.Emitters, std::inserter(textures, textures.end()),
                               &PracticeMesh::Particles::Texture);
    }
    for (const auto& [name, file] : Files)
    {
        // Leaves out what this scene does not show: Petal.dds, for instance, if no model has
        // petals. Water is named by the map and not by a mesh, so its frames would be missed
        // without the second condition.
        if (textures.contains(name) || std::isdigit(name[0])) // water frames have numbers
        {
            WriteContent(folder / "Texture" / name, file);
        }
    }
    // Made from this scene's own shade, so it cannot be among the files that were prepared once
    // for all scenes.
    WriteContent(folder / "Texture" / ShadeTexture, MakeDdsFile(shade.GetPicture(), DdsFormat::Dxt5));
}
