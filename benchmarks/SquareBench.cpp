/*
 * Puts 500 figures in eight looks before the camera and times two things: drawing a frame of them,
 * and creating and dropping them all. Square sets up the view and holds the players between Arrive
 * and Leave. Both are compared with posing as many figures from plain arrays.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PlainPoses.h"
#include "practice/folder/Shaders.h"
#include "practice/formats/DdsFile.h"
#include "Show/GraphicsManager.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"
#include "tests/Show/object/BoxFigures.h"

#include <filesystem>

using namespace QZ3D;

namespace
{
constexpr uint32_t PlayerCount = 500, LookCount = 8;
constexpr size_t PartCount = std::size(BoxFigures::HeroParts);

// Players who stand together in view, as in front of a bank.
class Square
{
public:
    Square()
    {
        AnySingleton::StartNextGame();
        WriteShaders(std::filesystem::current_path());
        for (uint16_t id = 1; id <= LookCount; ++id)
        {
            Looks.push_back(BoxFigures::WriteHero(id, Crowd::BoneCount, {{1000, {0, 0.1f, 0}}, {700, {0, 0, 0.1f}}}));
        }
        View().Init(Screen);
        qzCamera& camera = View().GetCamera().GetCamera();
        camera.SetPosition({0, 10, -45});
        camera.SetAxes(AxisX, AxisY, AxisZ);
    }
    ~Square()
    {
        // The players must go before the manager that created them; as members they would outlive
        // this body.
        Players.clear();
        GraphicsManager::Destroy();
        AnySingleton::StartNextGame(); // other benchmarks begin anew
    }

    void Arrive()
    {
        for (uint32_t i = 0; i < PlayerCount; ++i)
        {
            HVObject& player = *Players.emplace_back(View().CreateObject(i + 1));
            player.Create(Looks[i % LookCount]);
            // Rows of 25, one unit apart: player 27 stands at x -10.5, z -9.
            player.SetGroundPosition({float(i % 25) - 12.5f, 0, float(i / 25) - 10.0f});
            player.PlayAction(i % 2, true);
            // Different starting times keep the players from moving in step.
            player.SetAnimationTime(i * 37);
        }
    }
    void Leave() { Players.clear(); }

    void DrawFrame() { View().Render(16); }
    size_t CountVisible()
    {
        ScenePipeline& pipeline = *View().GetPipeline();
        return pipeline.GetScene().CullEntities(pipeline.GetCamera()).size();
    }

private:
    static GraphicsManager& View() { return GraphicsManager::Instance(); }

    GameFolder Folder;
    GlWindow Screen;
    std::vector<HVObjectDesc> Looks;
    std::vector<HVObjectPtr> Players;
};

void DrawSquare(benchmark::State& state)
{
    Square square;
    square.Arrive();
    square.DrawFrame(); // links the programs, too
    // Every player counts as PartCount entities. If some are culled, the benchmark stops with an
    // error instead of measuring a smaller crowd.
    if (square.CountVisible() != PlayerCount * PartCount)
    {
        state.SkipWithError("not all players are in view");
    }
    // Made only after the first frame and the count, so that both run without it.
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        square.DrawFrame();
    }
}

// Their files have been read before.
void ArriveAndLeave(benchmark::State& state)
{
    Square square;
    square.Arrive();
    square.Leave();
    for (auto _ : state)
    {
        square.Arrive();
        square.Leave();
    }
}

const bool Registered = Compare("square", DrawSquare, PosePlainly<PlayerCount>) &&
                        Compare("square-arrival", ArriveAndLeave, PosePlainly<PlayerCount>);
}
