#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Singleton.h"

// A small text beside a widget, which scripts show: UIAPI.Helper(true, "Opens the bag", this:Instance()).
class UIHelper : public Singleton<UIHelper>
{
public:
    UIHelper();

    void Show(std::u16string_view text, const UI::GUIRect& anchor);
    void Hide() { Window->SetVisible(false); }

private:
    void PlaceNear(const UI::GUIRect& anchor);

    UI::ElementRef<> Window;
    UI::ElementRef<UI::GUIText> HelpText;
};
