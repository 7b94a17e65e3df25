#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/tooltip/MultiSuspendUI.h"
#include "UILogic/tooltip/TooltipData.h"

#include <list>

// What appears beside the widget that the pointer is on, from a word about a button to a sword and the one that the
// player wears. There is one pointer, and so there is one tooltip: the next takes the place of the last.
class SuspendMng : public Singleton<SuspendMng>
{
public:
    // Scripts call it as UIAPI.Helper(true, "Opens the bag", this:Instance()), and hide it with an empty text.
    SuspendMng();

    // Next to that place on the screen, which may be a point. Without anything to say, nothing is shown. A text always
    // keeps the row of the place free: it need not cover the next icon or button. A click ends it, as it may have
    // opened a window there, and nothing comes again before the pointer moves on.
    void Show(const TooltipData& data, const UI::GUIRect& anchor, bool keepsRowFree = false);
    // The same for what the player has clicked to see.
    void ShowClicked(const TooltipData& data, const UI::GUIRect& anchor) { Open(data, anchor, false); }
    void ShowText(std::u16string_view text, const UI::GUIRect& anchor) { Show(std::u16string(text), anchor); }
    void HideAll() { Pages.clear(); }
    bool IsVisible() const { return !Pages.empty(); }

    // In each slow tick: a tooltip goes with its widget, which may never tell that the pointer has left.
    void Tick();

private:
    void Open(const TooltipData& data, const UI::GUIRect& anchor, bool keepsRowFree);
    void ShowFromScript(std::u16string_view text, UI::IGUIElement* widget);

    std::list<MultiSuspendUI> Pages;
    UI::ElementRef<> Owner; // what the pointer was on
    bool IsForClick = false;
};
