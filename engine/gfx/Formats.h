#pragma once

#include "engine/gfx/Codes.h"
#include "platform/d3d9/D3d9Types.h"

namespace QZ3D
{
// What the other side does not know is Unknown there.
D3DFORMAT ToD3DFormat(gfxFormat format);
gfxFormat FromD3DFormat(D3DFORMAT format);
}
