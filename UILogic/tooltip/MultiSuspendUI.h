#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIWindow.h"
#include "UILogic/tooltip/TooltipPage.h"

#include <string_view>

// A page of a tooltip on the screen: a window that is as large as its rows. The pointer goes through it.
class MultiSuspendUI
{
public:
    explicit MultiSuspendUI(const TooltipPage& page);
    MultiSuspendUI(const MultiSuspendUI&) = delete;
    MultiSuspendUI& operator=(const MultiSuspendUI&) = delete;
    ~MultiSuspendUI() { Window->Close(); }

    const UI::GUIRect& GetRect() const { return Window->GetLocalRect(); }
    void SetRect(const UI::GUIRect& rect) { Window->SetRect(rect); }

private:
    void Add(const TooltipTitle& row);
    void Add(const TooltipIcon& row);
    void Add(const TooltipLine& row);
    void Add(const TooltipSeparator& row);
    void Add(const TooltipPrice& row);
    void Add(const TooltipInlay& row);
    void Add(const TooltipStars& row);

    // Both give its place.
    UI::GUIRect AddText(std::u16string_view text, UI::GUIPoint corner, uint32_t format = 0);
    UI::GUIRect AddPicture(std::string_view look, UI::GUIPoint corner); // empty without that template

    UI::ElementRef<UI::GUIWindow> Window;
    float Bottom = 0; // of the last row
};
