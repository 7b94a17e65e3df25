#pragma once

#include "platform/d3d9/ProgramKey.h"

#include <string>

// The pixel stage for draws without a pixel shader, to stand in the joint's frame: the chain of texture stages.
std::string MakeFixedPixelStage(const ProgramKey& key);
