#pragma once

#include "platform/d3d9/ShaderCode.h"

// Translates one function of a shader file, written in HLSL for Direct3D 9, into a stage that stands in the joint's
// frame. Throws a message that names the file and mostly the line. Some broken sources crash the compiler.
ShaderCode TranslateShader(const std::string& file, const std::string& entry, ShaderStage stage);

// Once, before the first shader: the compiler builds tables for it, and they are as quick as the others afterwards.
void PrepareTranslator();
