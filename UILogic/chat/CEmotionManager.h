#pragma once

#include "core/message/MessageObserver.h"
#include "gui/text/TextLayout.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/XMLRow.h"
#include "logic/world/IMapEvent.h"
#include "UILogic/LayoutWindow.h"

#include <map>

// The faces of the chat: their table, and the window in which the player picks one.
class CEmotionManager final : public LayoutWindow,
                              public MessageObserver,
                              public IMapEvent,
                              public Singleton<CEmotionManager>
{
public:
    ~CEmotionManager();

    void SetUp();

    // The one whose code, "#" and up to three digits, the text begins with.
    UI::TextPicture FindFace(std::u16string_view text) const;

    // With its lower left corner there, or away again. It also goes when the player does something else.
    void TogglePicker(UI::GUIPoint corner);

private:
    void LoadTable();
    void AddFace(const XMLRow& row);
    void AddButtons();
    void AddButton(const std::u16string& code, const UI::GUIRect& cell);

    std::u16string GetHint(const UI::IGUIElement& element) const override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    bool OnWindowMessage(uint32_t message, uintptr_t key, intptr_t place) override;
    void OnMapUnloading() override { Hide(); }

    std::map<std::u16string, UI::TextPicture, std::less<>> Faces; // by their codes
    int32_t FacesInRow = 10;
    bool HasJustGone = false; // with the press that may be on the button for it
};
