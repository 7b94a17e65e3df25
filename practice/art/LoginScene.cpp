#include "practice/art/LoginScene.h"

#include "practice/art/Gate.h"
#include "practice/art/Grass.h"
#include "practice/art/Ground.h"
#include "practice/art/GroundTextures.h"
#include "practice/art/Jetty.h"
#include "practice/art/Landscape.h"
#include "practice/art/Light.h"
#include "practice/art/Petals.h"
#include "practice/art/Rocks.h"
#include "practice/art/Shade.h"
#include "practice/art/Slabs.h"
#include "practice/art/Trees.h"
#include "practice/art/Water.h"
#include "practice/Content.h"
#include "practice/formats/DdsFile.h"

#include <bit>
#include <glm/ext/matrix_transform.hpp>
#include <map>
#include <string>

namespace
{
constexpr char GrassModel[] = "Grass.msh", ShadeModel[] = "Shade.msh", SlabModel[] = "Slabs.msh";

enum Model : uint32_t
{
    Oak,
    Linden,
    Cherry,
    Bush,
    Boulder,
    Stone,
    GateModel,
    Lantern,
    Jetty,
    Boat,
};

struct ModelFile
{
    const char* Name;
    PracticeMesh Mesh;
    // When it stands in its own size.
    float Radius;
    float FootRadius;
};

std::vector<ModelFile> BuildModels()
{
    constexpr glm::vec3 green(0.62f, 0.74f, 0.34f), yellowGreen(0.70f, 0.76f, 0.34f), rose(1.22f, 0.94f, 1.18f);
    constexpr TreeShape cherryShape{2.7f, 0.16f, {1.9f, 1.0f, 1.8f}, 8, rose, 3};
    PracticeMesh cherry = BuildTree(cherryShape);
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

struct Placement
{
    Model Kind;
    glm::vec2 Position;
    float Size = 1;
    float Turn = 0;  // radians; a little, since the models carry their light
    float Depth = 0; // in the ground
};

constexpr Placement Placements[] = {
    {GateModel, Landscape::Gate, 0.95f, 0.05f},
    {Lantern, {-2.6f, 4.6f}, 1.25f, 0.1f},
    {Lantern, {1.3f, 4.6f}, 1.25f, -0.1f},
    {Jetty, {-1.6f, 17.0f}, 1, -0.35f},
    {Boat, {-1.3f, 20.6f}, 1.15f, -0.5f, -0.16f},
    // Trees on both sides, whose crowns reach into the view.
    {Oak, {-8.8f, 4.6f}, 1.05f, 0.4f},
    {Linden, {-7.4f, 9.4f}, 0.95f, 0.5f},
    {Cherry, {5.6f, 8.8f}, 0.95f, 0.3f},
    {Oak, {10.2f, 6.4f}, 1.1f, -0.6f},
    {Linden, {9.6f, 12.4f}, 1.0f, -0.3f},
    {Linden, {13.0f, 10.0f}, 1.1f, 0.1f},
    {Oak, {-13.5f, 7.5f}, 1.1f, -0.2f},
    {Cherry, {-4.6f, 12.4f}, 0.8f, -0.6f},
    // Beside the view. Only what they throw into it is seen: a shadow and petals.
    {Oak, {-10.4f, 0.2f}, 1.0f, -0.4f},
    {Cherry, {8.6f, -1.6f}, 1.0f, 0.2f},
    // Small ones on the islands, which look the further away for it.
    {Linden, {-11.8f, 30.5f}, 0.32f, 0.6f},
    {Oak, {-9.4f, 31.0f}, 0.30f, 0.1f},
    {Oak, {-13.4f, 30.4f}, 0.28f, -0.5f},
    {Cherry, {-8.2f, 30.2f}, 0.30f, 0.5f},
    {Bush, {-6.4f, 4.2f}, 1.0f, 0.5f},
    {Bush, {-5.6f, 9.6f}, 0.9f, -0.5f},
    {Bush, {4.0f, 10.6f}, 0.8f, 0.1f},
    {Bush, {7.4f, 5.4f}, 1.1f, -0.3f},
    {Bush, {-1.4f, 12.0f}, 0.75f, 0.7f},
    {Boulder, {-5.2f, 5.6f}, 0.8f, 0.3f, 0.15f},
    {Stone, {-4.4f, 4.9f}, 0.42f, 0.6f, 0.08f},
    {Boulder, {6.6f, 3.6f}, 0.7f, -0.5f, 0.12f},
    {Stone, {5.8f, 3.0f}, 0.36f, 0.4f, 0.05f},
    {Boulder, {-7.5f, 16.0f}, 1.2f, -0.3f, 0.3f},
    {Stone, {-5.5f, 17.6f}, 0.8f, 0.2f, 0.2f},
    {Boulder, {5.5f, 19.5f}, 1.3f, 0.6f, 0.3f},
    {Stone, {-3.8f, -3.4f}, 0.45f, -0.4f, 0.1f},
};

glm::vec3 GetPlace(const Placement& placement)
{
    glm::vec2 position = placement.Position;
    float ground = std::max(Landscape::GetHeight(position), Landscape::WaterHeight); // boats swim
    return {position.x, ground - placement.Depth, position.y};
}

std::vector<Crown> GetCrowns(const std::vector<ModelFile>& models)
{
    std::vector<Crown> crowns;
    for (const Placement& placement : Placements)
    {
        crowns.push_back(
            {placement.Position, models[placement.Kind].Radius * placement.Size, placement.Kind == Cherry});
    }
    return crowns;
}

using Textures = std::map<std::string, PracticeImage>;

Canvas PaintShadeOf(const std::vector<ModelFile>& models, const Textures& textures)
{
    std::vector<ShadeCaster> casters;
    for (const Placement& placement : Placements)
    {
        const ModelFile& model = models[placement.Kind];
        glm::mat4 place = glm::translate(glm::mat4(1), GetPlace(placement));
        place = glm::scale(glm::rotate(place, placement.Turn, glm::vec3(0, 1, 0)), glm::vec3(placement.Size));
        casters.push_back(
            {&model.Mesh, &textures.at(model.Mesh.Textures[0]), place, model.FootRadius * placement.Size});
    }
    return PaintShade(casters);
}

PracticeMap BuildMap(const std::vector<ModelFile>& models)
{
    PracticeMap map = BuildGround(GetCrowns(models));
    map.SceneColour = PackColour(MorningLight::Haze);
    map.FogStart = 16;
    map.FogEnd = 56;
    map.LayerTextures = {"Base.dds", "Shore.dds", "Path.dds", "Detail.dds"};
    map.WaterTexture = 1;
    map.WaterFrames = WaterFrameCount;
    map.WaterFrameTime = 90;
    for (const ModelFile& model : models)
    {
        map.Models.push_back(model.Name);
    }
    for (const Placement& placement : Placements)
    {
        PracticeMap::Doodad doodad;
        doodad.Model = placement.Kind;
        doodad.Position = GetPlace(placement);
        doodad.Rotation.y = placement.Turn;
        doodad.Scale = glm::vec3(placement.Size);
        map.Doodads.push_back(doodad);
    }
    map.Doodads.push_back({.Model = uint32_t(map.Models.size())});
    map.Models.push_back(GrassModel);
    map.Doodads.push_back({.Model = uint32_t(map.Models.size())});
    map.Models.push_back(SlabModel);
    map.Doodads.push_back({.Model = uint32_t(map.Models.size()), .DrawnIn = PracticeMap::Queue::Transparent});
    map.Models.push_back(ShadeModel);
    return map;
}

// In smaller levels the parts of a sheet would run into each other, and so would the tiles of a roof.
std::string MakeSheet(const PracticeImage& image, DdsFormat format)
{
    constexpr uint32_t levels = 3;
    return MakeDdsFile(image, format, false, levels);
}

// Leaves and blades that are seen from their edge take the smallest level: in smaller ones they would be whole lines.
std::string MakeLeaves(const PracticeImage& image)
{
    constexpr uint32_t smallest = 32; // texels across
    return MakeDdsFile(image, DdsFormat::Dxt5, true, uint32_t(std::bit_width(image.Width / smallest)));
}

void WriteTextures(const std::filesystem::path& folder, const PracticeMap& map, const Textures& textures)
{
    WriteContent(folder / map.LayerTextures[0], MakeSheet(GroundTextures::PaintBase(), DdsFormat::Dxt1));
    WriteContent(folder / map.LayerTextures[1], MakeSheet(GroundTextures::PaintShore(), DdsFormat::Dxt5));
    WriteContent(folder / map.LayerTextures[2], MakeSheet(GroundTextures::PaintPath(), DdsFormat::Dxt5));
    WriteContent(folder / map.LayerTextures[3], MakeSheet(GroundTextures::PaintDetail(), DdsFormat::Dxt5));
    WriteContent(folder / PetalTexture, MakeDdsFile(PaintPetalTexture(), DdsFormat::Dxt5));
    WriteContent(folder / TreeTexture, MakeLeaves(textures.at(TreeTexture)));
    WriteContent(folder / GrassTexture, MakeLeaves(PaintGrassTexture()));
    WriteContent(folder / RockTexture, MakeDdsFile(textures.at(RockTexture), DdsFormat::Dxt1));
    WriteContent(folder / GateTexture, MakeSheet(textures.at(GateTexture), DdsFormat::Dxt1));
    for (uint32_t frame = 0; frame < WaterFrameCount; ++frame)
    {
        WriteContent(folder / GetWaterFrameName(map.WaterTexture, frame),
                     MakeDdsFile(PaintWater(frame), DdsFormat::Dxt3));
    }
}
}

void WriteLoginScene(const std::filesystem::path& gameFolder)
{
    std::filesystem::path folder = gameFolder / "Mod/Scene/Login";
    std::vector<ModelFile> models = BuildModels();
    Textures textures = {
        {TreeTexture, PaintTreeTexture()}, {RockTexture, PaintRockTexture()}, {GateTexture, PaintGateTexture()}};
    PracticeMap map = BuildMap(models);
    Canvas shade = PaintShadeOf(models, textures);
    WriteContent(folder / "Login.map", MakeMapFile(map));
    for (const ModelFile& model : models)
    {
        WriteContent(folder / "Mesh" / model.Name, MakeMeshFile(model.Mesh));
    }
    WriteContent(folder / "Mesh" / GrassModel, MakeMeshFile(GrowGrass(map, shade)));
    WriteContent(folder / "Mesh" / SlabModel, MakeMeshFile(LaySlabs(shade)));
    WriteContent(folder / "Mesh" / ShadeModel, MakeMeshFile(BuildShade()));
    WriteContent(folder / "Texture" / ShadeTexture, MakeDdsFile(shade.GetPicture(), DdsFormat::Dxt5));
    WriteTextures(folder / "Texture", map, textures);
}
