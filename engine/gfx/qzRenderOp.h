#pragma once

#include "engine/gfx/Codes.h"

namespace QZ3D
{
class gfxMesh;

// One draw: which part of a mesh. With indices the start index and the base vertex count, without them the start
// vertex.
struct qzRenderOp
{
    gfxPrimitive PrimitiveType = gfxPrimitive::TriangleList;
    uint32_t MinVertexIndex = 0;
    uint32_t StartIndex = 0;
    int32_t BaseVertexIndex = 0; // added to every index
    uint32_t StartVertex = 0;
    uint32_t PrimitiveCount = 0;
    uint32_t VertexCount = 0;
    gfxMesh* Mesh = nullptr;
};
}
