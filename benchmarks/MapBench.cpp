/*
 * Times the way from a map's files to its first drawn frame, against only reading these files and
 * copying those with vertices. Hills generates the map with its meshes and textures, writes them
 * to the game folder and notes their names, so both sides work on the same content. Load shows the
 * map once as a trial and then over and over in the same scene.
 */
#include "benchmarks/Compare.h"
#include "engine/scene/render/ScenePipeline.h"
#include "platform/Files.h"
#include "practice/folder/Shaders.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/MapFile.h"
#include "practice/formats/MeshFile.h"
#include "Show/map/SceneMap.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <cmath>
#include <random>

using namespace QZ3D;

namespace
{
constexpr uint32_t Side = 256; // in cells: 1,024 chunks
constexpr uint32_t ModelCount = 20, ObjectCount = 600;

// A strip that winds up a trunk.
PracticeMesh MakeModel(uint32_t number)
{
    PracticeMesh model;
    for (uint32_t i = 0; i < 1000; ++i)
    {
        // The whole division gives two neighbours one angle: 6 and 7 both stand at 0.3. From the
        // third vertex on, each forms a triangle with the two before it, 998 in all, and the
        // highest index, 999, fits into 16 bits.
        float angle = float(i / 2) * 0.1f;
        model.Positions.emplace_back(std::cos(angle), float(i) * 0.01f, std::sin(angle));
        model.TextureCoordinates.emplace_back(i % 2, angle);
        if (i >= 2)
        {
            model.Indices.insert(model.Indices.end(), {uint16_t(i - 2), uint16_t(i - 1), uint16_t(i)});
        }
    }
    // Hills writes a texture of just this name, as it does a mesh for each name in map.Models.
    model.Textures = {"Model" + std::to_string(number) + ".dds"};
    model.Subsets.resize(1);
    return model;
}

PracticeMap MakeMap()
{
    PracticeMap map(Side, Side, 2.0f);
    // Cells need points at both ends, so 256 cells take 257 points each way.
    for (uint32_t row = 0; row <= Side; ++row)
    {
        for (uint32_t column = 0; column <= Side; ++column)
        {
            float height = 8.0f * std::sin(float(column) * 0.1f) * std::cos(float(row) * 0.13f);
            map.GetPoint(row, column) = {.Height = height, .WalkHeight = height, .WaterHeight = -4.0f};
        }
    }
    for (uint32_t i = 0; i < map.Cells.size(); ++i)
    {
        // A row of points is one longer than a row of cells, hence Side + 1: cell 300 is in row 1,
        // column 44, and its first point is 257 + 44 = 301. The flag is set where that point lies
        // below the water at -4, so the heights have to be filled in before.
        map.Cells[i] = {{uint8_t(i % 64), 0, 0, 0}, map.Points[i / Side * (Side + 1) + i % Side].Height < -4.0f};
    }
    map.LayerTextures = {"Layer0.dds", "Layer1.dds", "Layer2.dds", "Layer3.dds"};
    std::mt19937 random(1);
    // A side measures 256 * 2 = 512, so places within 250 of the middle keep 6 away from the edge.
    std::uniform_real_distribution<float> place(-250.0f, 250.0f);
    for (uint32_t i = 0; i < ModelCount; ++i)
    {
        map.Models.push_back("Model" + std::to_string(i) + ".msh");
    }
    for (uint32_t i = 0; i < ObjectCount; ++i)
    {
        map.Doodads.push_back({.Model = i % ModelCount, .Position = {place(random), 0, place(random)}});
    }
    return map;
}

// The game folder with the map "Hills", and the names of the map's files.
class Hills
{
public:
    Hills()
    {
        WriteShaders(".");
        Write("Hills.map", MakeMapFile(MakeMap()));
        for (int i = 0; i < 4; ++i)
        {
            Write("Texture/Layer" + std::to_string(i) + ".dds",
                  MakeDdsFile(PracticeImage(512, 512, {1, 1, 1, 1}), DdsFormat::Dxt5));
        }
        for (uint32_t i = 0; i < ModelCount; ++i)
        {
            Write("Mesh/Model" + std::to_string(i) + ".msh", MakeMeshFile(MakeModel(i)));
            Write("Texture/Model" + std::to_string(i) + ".dds",
                  MakeDdsFile(PracticeImage(256, 256, {1, 1, 1, 1}), DdsFormat::Dxt1));
        }
    }

    std::vector<std::string> Files;

private:
    void Write(const std::string& name, const std::string& content)
    {
        // Collects 45 names: the map, 4 layers, 20 meshes and their 20 textures. The shaders are
        // written elsewhere and are not among them.
        Files.push_back("Mod/Scene/Hills/" + name);
        Folder.Write(Files.back(), content);
    }

    GameFolder Folder;
};

// Until the first frame has been drawn.
void Load(benchmark::State& state)
{
    Hills hills;
    GlWindow window;
    ModelTextureCache::BeginAnew();
    {
        // The block ends the map and the pipeline before the renderer they draw with is destroyed.
        qzCamera camera;
        ScenePipeline pipeline(*CreateRenderer(0, window, false, 0), camera);
        SceneMap map(pipeline);
        map.GetTerrain().ShowNoShadows();
        camera.SetFov(1.0f);
        camera.SetAspect(1.0f);
        camera.SetNear(1.0f);
        camera.SetFar(1000.0f);
        camera.SetPosition({0, 10, -250});
        auto load = [&]
        {
            map.Show(*ReadMap("Hills"));
            bool isLoaded = map.GetObjects().GetCount() == ObjectCount;
            pipeline.GetRenderManager().Update(20);
            return isLoaded;
        };
        // Also takes the first load out of the timing. After an error the loop below does no
        // rounds, so there is no need to return.
        if (!load())
        {
            state.SkipWithError("the map cannot be loaded");
        }
        EmptyOpenGl empty;
        for (auto _ : state)
        {
            load();
        }
    }
    DestroyRenderer(false, false);
}

// Reads the same files and copies those that hold vertices, without a look at them.
void ReadAndCopy(benchmark::State& state)
{
    Hills hills;
    std::vector<std::byte> vertices;
    for (auto _ : state)
    {
        for (const std::string& name : hills.Files)
        {
            std::optional<std::vector<std::byte>> file = Files::Read(name);
            // Leaves the map and the meshes, 21 of the 45 files.
            if (!name.ends_with(".dds"))
            {
                vertices = *file;
            }
            benchmark::DoNotOptimize(vertices);
        }
    }
}

// Processor time would leave out the waiting for files.
const bool Registered = Compare("map", Load, ReadAndCopy, Measured::RealTime);
}
