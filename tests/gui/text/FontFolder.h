#pragma once

#include "gui/draw/GUIRenderManager.h"
#include "tests/GameFolder.h"

// A game folder with a font that has Latin and Chinese letters, and the manager that knows it.
class FontFolder : public GameFolder
{
public:
    FontFolder()
    {
        std::filesystem::create_symlink("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", "Font.ttf");
        UI::GUIRenderManager::BeginAnew();
    }
    ~FontFolder() { UI::GUIRenderManager::Destroy(); }

    const UI::GUIFont& MakeFont(int32_t size) const
    {
        return UI::GUIRenderManager::Instance().CreateFont("Font.ttf", size);
    }
};
