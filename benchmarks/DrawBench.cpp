#include "benchmarks/Compare.h"
#include "benchmarks/PlainDraws.h"
#include "tests/EmptyOpenGl.h"
#include "tests/SmallDraws.h"

namespace
{
void Ours(benchmark::State& state)
{
    GlWindow window;
    SmallDraws draws(window);
    if (!draws.DrawFrame()) // links the programs, too
    {
        state.SkipWithError("the device refuses to draw");
    }
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        draws.DrawFrame();
    }
}

const bool Registered = Compare("draw", Ours, DrawPlainFrames);
}
