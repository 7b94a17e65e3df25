#pragma once

#include "platform/d3d9/ShaderCode.h"

#include <spirv_cross/spirv_glsl.hpp>

// Fills the table of constants with what the stage uses, and places them in its uniform block and on its texture units.
// Throws when they do not fit.
void PlaceConstants(spirv_cross::CompilerGLSL& glsl, const spirv_cross::ShaderResources& resources, ShaderCode& code);
