#pragma once

#include "platform/d3d9/compiler/ChangedText.h"
#include "platform/d3d9/compiler/HlslTokens.h"

#include <cstdint>
#include <vector>

namespace glslang
{
class TIntermediate;
}

// A constant may have a value in its declaration. The compiler drops it, so each of them gets a variable beside it that
// begins with the same value and can be found in what the compiler has read.

void AddFirstValues(const HlslTokens& tokens, ChangedText& text);

// By the names of the constants: all their numbers, one after the other, as floats, integers or flags.
using ShaderValues = std::map<std::string, std::vector<uint32_t>>;
ShaderValues ReadFirstValues(const glslang::TIntermediate& program);
