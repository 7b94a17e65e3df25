#pragma once

#include "platform/d3d9/ShaderCode.h"

// Translates one function of an HLSL source, written for Direct3D 9, into a stage that stands in the joint's frame.
// Throws the compiler's messages, which name the file and mostly the line. Some broken sources crash the compiler.
ShaderCode TranslateShader(const std::string& source, const std::string& file, const std::string& entry,
                           ShaderStage stage);
