#pragma once

#include "platform/d3d9/GameShader.h"
#include "platform/d3d9/ProgramKey.h"
#include "platform/d3d9/UniformBlocks.h"
#include "platform/d3d9/VertexAttributes.h"
