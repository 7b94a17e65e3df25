#pragma once

#include <benchmark/benchmark.h>

// One line of the report: what `ours` takes for an iteration, and that divided by what `baseline` takes. Both run in
// turns in the same process. Processor time of the calling thread counts, unless the work is spread over threads.
enum class Measured
{
    ProcessorTime,
    RealTime
};
bool Compare(const char* name, void (*ours)(benchmark::State&), void (*baseline)(benchmark::State&),
             Measured measured = Measured::ProcessorTime);
