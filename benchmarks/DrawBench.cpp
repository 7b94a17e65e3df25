/*
 * Compares the frame of SmallDraws with the same in OpenGL.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/DrawFrames.h"
#include "tests/SmallDraws.h"

static const bool Registered = Compare("draw", DrawOurFrames<SmallDraws>, DrawPlainFrames);
