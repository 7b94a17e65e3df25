#pragma once

#include <cstddef>
#include <vector>

namespace QZ3D
{
// Ready code that draws models with their bones, colours and fog, in place of a shader file that is missing or broken.
// It reads the constant "mData" as the SMShaderConstListener fills it.
const std::vector<std::byte>& GetPlainSkinShader();
}
