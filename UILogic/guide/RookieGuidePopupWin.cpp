/*
 * Shows one guide pop-up at a time, with a picture or an effect and a text, until it is clicked,
 * its time runs out or GuideChain hides it. GuideChain takes a hidden window as the end of the
 * step that opened it.
 */
#include "UILogic/guide/RookieGuidePopupWin.h"

#include "gui/widget/GUIWindow.h"

void RookieGuidePopupWin::SetUp()
{
    if (auto* window = UI::As<UI::GUIWindow>(LayoutWindow::Open("RookieGuidePopup.xml", "RookieGuidePopup").Get()))
    {
        window->SetDragByRightButton(true); // the left one closes it
    }
}

bool RookieGuidePopupWin::Open(const std::string& picture, const std::u16string& text)
{
    constexpr int32_t seconds = 30;
    if (IsShown())
    {
        return false;
    }
    const bool isEffect = picture.ends_with("eff");
    const UI::ElementRef<> shown = Find("Picture");
    // The window is used again and again, so texture and effect are both set each time, and the
    // one not wanted is emptied.
    shown->SetTexture(isEffect ? std::string_view() : picture);
    shown->SetTextureRect(UI::GUIRect::FromEdges(0, 0, 99, 99));
    shown->SetEffectName(isEffect ? picture : "");
    Find("Hint")->SetText(text);
    Show();
    shown->BindEffect(); // without a name, it ends the one before
    Time.Start(seconds);
    return true;
}

void RookieGuidePopupWin::SlowTick()
{
    if (Time.CheckTimeUp())
    {
        Hide();
    }
}

bool RookieGuidePopupWin::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Clicked) || event.Is(UI::GUINotice::WindowReleased))
    {
        Time.Stop();
        Hide();
        return true;
    }
    return false;
}
