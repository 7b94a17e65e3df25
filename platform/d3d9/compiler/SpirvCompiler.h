#pragma once

#include "platform/d3d9/compiler/FirstValues.h"
#include "platform/d3d9/ShaderCode.h"

struct SpirvStage
{
    std::vector<uint32_t> Words;
    ShaderValues FirstValues; // of the constants
};

// Both throw the compiler's first message, which names file and line.

// The text of a shader file with all that it includes, and with its macros written out.
std::string ReadShaderFile(const std::string& file);

// Compiles one function of such a text.
SpirvStage CompileToSpirv(const std::string& text, const std::string& file, const std::string& entry,
                          ShaderStage stage);

// Throws when the stage is no GLSL. Otherwise the card would find that out, when it is too late for another shader.
void CheckGlsl(const ShaderCode& code);
