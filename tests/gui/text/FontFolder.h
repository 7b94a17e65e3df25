#pragma once

#include "gui/draw/GUIRenderManager.h"
#include "tests/GameFolder.h"

// A game folder with a font, and the manager that reads it.
class FontFolder : public GameFolder
{
public:
    FontFolder()
    {
        AddFont();
        UI::GUIRenderManager::BeginAnew();
    }
    ~FontFolder() { UI::GUIRenderManager::Destroy(); }

    const UI::GUIFont& MakeFont(int32_t size) const
    {
        return UI::GUIRenderManager::Instance().CreateFont("Font.ttf", size);
    }
};
