#pragma once

#include "platform/d3d9/ProgramKey.h"

#include <string>
#include <string_view>

// The frame around the two stages of every program. What crosses from one to the other has a fixed list of names, so
// any vertex stage links with any pixel stage. Half pixel, fog and alpha test live here, behind fixed functions and
// the game's shaders alike.
//
// A stage is a GLSL text with a function main, which finds these names, each four floats wide:
//   vertex  D3dVertex_POSITION0 … to read, D3dCross_COLOR0 … to write; D3dStart() first, D3dFinish(depth, fog) last
//   pixel   D3dCross_COLOR0 … to read; D3dFinish(colour) last
// Depth is the distance in camera space, and fog is the factor of vertex fog: 0 hides the vertex.
namespace Joint
{
bool Crosses(std::string_view semantic);
std::string FrameVertexStage(std::string_view text, const ProgramKey& key);
std::string FramePixelStage(std::string_view text, const ProgramKey& key);
}
