#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <string_view>

// The elements of a vertex that a program can read. Each has its own attribute location in every program. D3DCOLOR
// arrives in the order red, green, blue, alpha from 0 to 1, every other type with its plain values.
namespace VertexAttributes
{
constexpr int Count = 16;

// -1 when no program can read the element.
int GetLocation(D3DDECLUSAGE usage, uint32_t usageIndex);
// By the name that shaders give it, as "TEXCOORD1".
int GetLocation(std::string_view semantic);
std::string_view GetSemantic(int location);
}
