/*
 * Compares two things about scenes with many objects. The first is a frame with 10,000 objects of
 * 50 kinds, against a plain loop that copies, binds and draws packed constants; the second is
 * placing and removing as many entities, against allocating and freeing blocks of their size.
 * World holds the window, camera and pipeline for both. Its PlaceAndRemove is the timed work of
 * the second and only prepares the memory for the first.
 */
#include "benchmarks/Compare.h"
#include "engine/scene/render/ScenePipeline.h"
#include "practice/folder/Shaders.h"
#include "practice/formats/DdsFile.h"
#include "Show/map/SceneObjectSet.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <numeric>
#include <random>

using namespace QZ3D;

namespace
{
constexpr uint32_t ObjectCount = 10000, KindCount = 50;

std::string GetTextureName(uint32_t kind)
{
    return "Kind" + std::to_string(kind) + ".dds";
}

MeshFile MakeKind(uint32_t number)
{
    MeshFile kind;
    // The counts of a box: six sides with four vertices each make 24, and two triangles a side
    // make 6 * 2 * 3 = 36. No positions are filled in, so the bounds have to be given by hand.
    kind.Vertices.resize(24);
    kind.Indices.resize(36);
    kind.Box = {{-1, 0, -1}, {1, 2, 1}};
    kind.Textures = {GetTextureName(number)};
    kind.Subsets.push_back({});
    return kind;
}

// Kinds stand mixed, as trees and stones do.
MapContent MakeMap()
{
    MapContent map;
    for (uint32_t i = 0; i < KindCount; ++i)
    {
        map.Models.push_back(MakeKind(i));
    }
    std::mt19937 random(1);
    // Chosen so that all are in view. Seen from the origin along z, 90 degrees reach 100 to each
    // side at a distance of 100, which leaves room for 90 and the 1.4 or so that a turned box
    // extends.
    std::uniform_real_distribution<float> across(-90.0f, 90.0f), ahead(100.0f, 300.0f), angle(0.0f, TwoPi);
    for (uint32_t i = 0; i < ObjectCount; ++i)
    {
        // Values in braces are worked out from left to right, so the fixed seed settles each
        // object.
        map.File.Objects.push_back(
            {{1, 1, 1}, {0, angle(random), 0}, {across(random), 0, ahead(random)}, uint32_t(random() % KindCount)});
    }
    return map;
}

// The game's world in a window, with OpenGL's functions as they are.
class World
{
public:
    World()
    {
        ModelTextureCache::BeginAnew();
        WriteShaders(std::filesystem::current_path());
        for (uint32_t i = 0; i < KindCount; ++i)
        {
            Folder.Write(GetTextureName(i), MakeDdsFile(PracticeImage(4, 4, {1, 1, 1, 1}), DdsFormat::Dxt1));
        }
        Camera.SetFov(HalfPi);
        Camera.SetAspect(1.0f);
        Camera.SetNear(1.0f);
        Camera.SetFar(1000.0f);
        Pipeline.emplace(*CreateRenderer(0, Window, false, 0), Camera);
    }
    ~World()
    {
        // The pipeline was given the renderer, so it has to go first. Left to the end of the
        // members, it would outlive the renderer.
        Pipeline.reset();
        ModelTextureCache::Destroy();
        DestroyRenderer(false, false);
    }

    void DrawFrame() { Pipeline->GetRenderManager().Update(16); }

    // Entities come, are drawn in one frame, and go in any order.
    void PlaceAndRemove()
    {
        // Shuffled at the first call only, so that later rounds do not pay for it.
        static const std::vector<uint32_t> order = ShuffleNumbers();
        std::vector<qzEntity*> entities(ObjectCount);
        qzSceneManager& scene = Pipeline->GetScene();
        for (uint32_t i = 0; i < ObjectCount; ++i)
        {
            entities[i] = &scene.PlaceEntity(nullptr);
            // Without culling they are drawn wherever the camera looks, so they need no places.
            entities[i]->CullEnable = false;
            // Only a pointer is stored, so Kinds must not be resized while entities use it.
            entities[i]->Material = &Kinds[i % KindCount];
            entities[i]->SetRenderQueue(Pipeline->GetQueue("doodad_solid"));
        }
        DrawFrame();
        for (uint32_t i : order)
        {
            // All are gone in the end, so that DrawObjects, which counts what is in view, finds
            // only its own objects.
            scene.RemoveEntity(*entities[i]);
        }
    }

    static std::vector<uint32_t> ShuffleNumbers()
    {
        std::vector<uint32_t> numbers(ObjectCount);
        std::iota(numbers.begin(), numbers.end(), 0);
        // The same seed each time gives AllocateAndFree the order that PlaceAndRemove uses.
        std::shuffle(numbers.begin(), numbers.end(), std::mt19937(1));
        return numbers;
    }

    GameFolder Folder;
    GlWindow Window;
    qzCamera Camera;
    std::vector<gfxMaterial> Kinds{KindCount, gfxMaterial(gfxPass())};
    std::optional<ScenePipeline> Pipeline;
};

void DrawObjects(benchmark::State& state)
{
    constexpr float fog = 40.08f;
    World world;
    world.PlaceAndRemove(); // leaves the memory as a game does that has run for a while
    ScenePipeline& pipeline = *world.Pipeline;
    SceneObjectSet objects({pipeline.GetScene(), world.Camera, fog, *pipeline.GetQueue("effect")},
                           *pipeline.GetQueue("doodad_solid"), *pipeline.GetQueue("doodad_transparent"));
    objects.Load(MakeMap());
    // If culling took some away, the frame would draw less than the baseline does.
    if (pipeline.GetScene().CullEntities(world.Camera).size() != ObjectCount)
    {
        state.SkipWithError("not all objects are in view");
    }
    world.DrawFrame(); // links the programs, too
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        world.DrawFrame();
    }
}

// Packed constants, kind by kind: each object's are copied once, bound and drawn with.
void CopyAndDraw(benchmark::State& state)
{
    using Constants = std::array<glm::vec4, 15>; // what the shader of models reads for one without a skeleton
    // The 15 * 16 = 240 bytes are padded to 256, so object 3 begins at byte 768.
    struct alignas(256) Slot                     // where a uniform block may begin
    {
        Constants Values;
    };
    const std::vector<Constants> objects(ObjectCount);
    std::vector<Slot> card(ObjectCount);
    GlWindow window;
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        for (uint32_t i = 0; i < ObjectCount; ++i)
        {
            // Here the kinds come one after another, 10,000 / 50 = 200 objects each, so a texture
            // is bound at 0, 200, 400 and so on.
            if (i % (ObjectCount / KindCount) == 0)
            {
                glBindTextureUnit(0, i);
            }
            std::memcpy(&card[i], &objects[i], sizeof(Constants));
            glBindBufferRange(GL_UNIFORM_BUFFER, 0, 1, GLintptr(i * sizeof(Slot)), sizeof(Constants));
            glDrawElementsBaseVertex(GL_TRIANGLES, 36, GL_UNSIGNED_SHORT, nullptr, 0);
        }
        // Makes the compiler treat the slots as read, so that it cannot drop the copies.
        benchmark::ClobberMemory();
    }
}

void ComeAndGo(benchmark::State& state)
{
    World world;
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        world.PlaceAndRemove();
    }
}

// The same memory, without anything in it.
void AllocateAndFree(benchmark::State& state)
{
    // A static method, so this side needs neither a World nor a window.
    const std::vector<uint32_t> order = World::ShuffleNumbers();
    std::vector<std::unique_ptr<std::byte[]>> blocks(ObjectCount);
    for (auto _ : state)
    {
        for (std::unique_ptr<std::byte[]>& block : blocks)
        {
            // One block for an entity and its node together. make_unique also sets the bytes to
            // zero, so the memory is touched and not just reserved.
            block = std::make_unique<std::byte[]>(sizeof(qzEntity) + sizeof(qzSceneNode));
        }
        for (uint32_t i : order)
        {
            blocks[i].reset();
        }
    }
}

const bool Registered =
    Compare("objects", DrawObjects, CopyAndDraw) && Compare("objects-come-and-go", ComeAndGo, AllocateAndFree);
}
