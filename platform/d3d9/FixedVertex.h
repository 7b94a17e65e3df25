#pragma once

#include "platform/d3d9/ProgramKey.h"

#include <string>

// The vertex stage for draws without a vertex shader, to stand in the joint's frame: positions, lights, and one
// coordinate for each texture stage.
std::string MakeFixedVertexStage(const ProgramKey& key);
