/*
 * Gives the drawing tests one canvas to fill: a test adds quads, Show queues them for the next
 * frame, and ShowAndDraw also renders that frame and answers the picture to look at.
 */
#pragma once

#include "gui/draw/GUICanvas.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/text/GlyphCache.h"
#include "tests/Show/WorldTest.h"

// A canvas over an empty world of 64 x 48 pixels.
class CanvasTest : public WorldTest
{
protected:
    CanvasTest() { UI::GUIRenderManager::BeginAnew(); }
    ~CanvasTest() override { UI::GUIRenderManager::Destroy(); }
    void SetUp() override { StartView(0, 0); }

    static UI::GUIRect Rect(float left, float top, float right, float bottom)
    {
        return UI::GUIRect::FromEdges(left, top, right, bottom);
    }
    // Queues the quads, moved by position, and then sends the glyph cache. It renders nothing, so
    // a test can measure it alone.
    void Show(UI::GUIPoint position = {})
    {
        Canvas.Show(position, *View().GetPipeline()->GetFlushQueue("ui_system_effect"));
        UI::GlyphCache::Instance().Send();
    }
    const Picture& ShowAndDraw(UI::GUIPoint position = {})
    {
        Show(position);
        return Draw();
    }

    static constexpr D3DCOLOR Red = 0xFFFF0000, Green = 0xFF00FF00, Blue = 0xFF0000FF, White = 0xFFFFFFFF;
    static constexpr UI::GUIRect Everywhere = UI::GUIRect::Everywhere();
    UI::GUIRenderManager& Pictures = UI::GUIRenderManager::Instance();
    UI::GUICanvas Canvas;
};
