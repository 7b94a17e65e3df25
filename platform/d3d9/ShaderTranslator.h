#pragma once

#include "platform/d3d9/ShaderCode.h"

// Translates one function of an HLSL source, written for Direct3D 9, into a stage that stands in the joint's frame.
// Fails with the compiler's messages, which name the file and the line.
struct TranslatedShader
{
    std::optional<ShaderCode> Code;
    std::string Errors;
};
TranslatedShader TranslateShader(const std::string& source, const std::string& file, const std::string& entry,
                                 ShaderStage stage);
