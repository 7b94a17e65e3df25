#include "benchmarks/Compare.h"
#include "benchmarks/PlainPoses.h"
#include "practice/Shaders.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <filesystem>

using namespace QZ3D;

namespace
{
class BlindWindow : public GlWindow
{
public:
    void Present() override {}
};

template <uint32_t Count>
void DrawCrowd(benchmark::State& state)
{
    GameFolder folder;
    WriteShaders(std::filesystem::current_path());
    BlindWindow window;
    gfxRenderer* renderer = CreateRenderer(0, window, false, 0);
    {
        Crowd crowd(*renderer, Count);
        if (crowd.CountVisible() != (Count + 1) * 2 / 3)
        {
            state.SkipWithError("not two thirds are in view");
        }
        crowd.DrawFrame(); // links the programs, too
        EmptyOpenGl empty;
        for (auto _ : state)
        {
            crowd.DrawFrame();
        }
    }
    DestroyRenderer(false, false);
}

template <uint32_t Count>
void PoseCrowd(benchmark::State& state)
{
    PlainPoses poses((Count + 1) * 2 / 3);
    for (auto _ : state)
    {
        poses.PoseAll();
    }
}

const bool Registered = Compare("crowd-100", DrawCrowd<100>, PoseCrowd<100>) &&
                        Compare("crowd", DrawCrowd<500>, PoseCrowd<500>) &&
                        Compare("crowd-2000", DrawCrowd<2000>, PoseCrowd<2000>);
}
