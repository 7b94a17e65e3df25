#pragma once

#include "tests/EmptyOpenGl.h"
#include "tests/GlWindow.h"

#include <benchmark/benchmark.h>

// The baseline of everything that draws: the frame of SmallDraws, written directly in OpenGL and really drawn.
void DrawPlainFrames(benchmark::State& state);

// The same frame by a class of ours, with OpenGL's functions led into empty ones.
template <typename Draws>
void DrawOurFrames(benchmark::State& state)
{
    GlWindow window;
    Draws draws(window);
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
