#pragma once

#include "gui/text/TextLayout.h"
#include "gui/widget/GUIEditBase.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/XMLRow.h"
#include "UILogic/window/PopUpWindow.h"

#include <map>

// The faces of the chat: their table, and the window in which the player picks one.
class CEmotionManager final : public PopUpWindow, public Singleton<CEmotionManager>
{
public:
    ~CEmotionManager();

    void SetUp();

    // The one whose code, "#" and up to three digits, the text begins with.
    UI::TextPicture FindFace(std::u16string_view text) const;

    // With its lower left corner there, or away again. The player picks for that line.
    void TogglePicker(UI::GUIPoint corner, UI::ElementRef<UI::GUIEditBase> line);

private:
    void LoadTable();
    void AddFace(const XMLRow& row);
    void AddButtons();
    void AddButton(const std::u16string& code, const UI::GUIRect& cell);

    std::u16string GetHint(const UI::IGUIElement& element) const override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;

    std::map<std::u16string, UI::TextPicture, std::less<>> Faces; // by their codes
    int32_t FacesInRow = 10;
    UI::ElementRef<UI::GUIEditBase> Line;
};
