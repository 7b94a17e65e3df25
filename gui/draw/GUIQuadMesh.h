#pragma once

#include "gui/draw/GUICanvas.h"
#include "Lib_Base/Inc/Singleton.h"

namespace QZ3D
{
class qzOverlayFlushQueue;
}

namespace UI
{
// Brings canvases to the screen, all out of one mesh. Without a device it does nothing.
class GUIQuadMesh : public Singleton<GUIQuadMesh>
{
public:
    // In this frame, above what the queue has already. What has not changed since the last frame costs next to nothing.
    // The position is in pixels.
    void Show(GUICanvas& canvas, GUIPoint position, QZ3D::qzOverlayFlushQueue& queue);
};
}
