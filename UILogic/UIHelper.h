#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Singleton.h"

// A small text beside a widget, which scripts show: UIAPI.Helper(true, "Opens the bag", this:Instance()).
class UIHelper : public Singleton<UIHelper>
{
public:
    UIHelper();

    // Beside the piece of a text that the pointer is on, if the widget has one.
    void Show(std::u16string_view text, UI::IGUIElement& anchor);
    void Hide() { Window->SetVisible(false); }

    // In each slow tick: the text goes with its widget, whose script may never hear that the pointer has left.
    void Tick();

private:
    void PlaceNear(const UI::GUIRect& anchor);

    UI::ElementRef<> Window, Anchor;
    UI::ElementRef<UI::GUIText> HelpText;
};
