#pragma once

#include <benchmark/benchmark.h>

// The baseline of everything that draws: the frame of SmallDraws, written directly in OpenGL and really drawn.
void DrawPlainFrames(benchmark::State& state);
