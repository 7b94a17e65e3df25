#pragma once

#include "platform/d3d9/compiler/ShaderFiles.h"
#include "platform/d3d9/ShaderCode.h"

#include <map>

struct SpirvStage
{
    std::vector<uint32_t> Words;
    // The numbers that constants have in their declarations, one after the other.
    std::map<std::string, std::vector<uint32_t>> FirstValues;
};

// Compiles one function of an HLSL text. Throws the compiler's first message, which names file and line.
SpirvStage CompileToSpirv(const std::string& text, const std::string& file, const std::string& entry, ShaderStage stage,
                          ShaderFiles& files);
