/*
 * Measures drawing a crowd of 100, 500 or 2000 figures with OpenGL's functions emptied, against
 * posing only the visible ones plainly.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PlainPoses.h"
#include "practice/folder/Shaders.h"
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
    // Nothing is shown, so no frame waits for a screen.
    void Present() override {}
};

constexpr uint32_t GetVisible(uint32_t count)
{
    // Two thirds, rounded: 67 of 100, 334 of 500, 1334 of 2000.
    return (count + 1) * 2 / 3;
}

template <uint32_t Count>
void DrawCrowd(benchmark::State& state)
{
    GameFolder folder;
    WriteShaders(std::filesystem::current_path());
    BlindWindow window;
    gfxRenderer* renderer = CreateRenderer(0, window, false, 0);
    {
        // This block ends the crowd's life before the renderer is destroyed.
        Crowd crowd(*renderer, Count);
        if (crowd.CountVisible() != GetVisible(Count))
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

const bool Registered = Compare("crowd-100", DrawCrowd<100>, PosePlainly<GetVisible(100)>) &&
                        Compare("crowd", DrawCrowd<500>, PosePlainly<GetVisible(500)>) &&
                        Compare("crowd-2000", DrawCrowd<2000>, PosePlainly<GetVisible(2000)>);
}
