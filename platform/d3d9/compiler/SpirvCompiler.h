#pragma once

#include "platform/d3d9/compiler/FirstValues.h"
#include "platform/d3d9/compiler/ShaderFiles.h"
#include "platform/d3d9/ShaderCode.h"

struct SpirvStage
{
    std::vector<uint32_t> Words;
    ShaderValues FirstValues; // of the constants
};

// Compiles one function of an HLSL text. Throws the compiler's first message, which names file and line.
SpirvStage CompileToSpirv(const std::string& text, const std::string& file, const std::string& entry, ShaderStage stage,
                          ShaderFiles& files);
