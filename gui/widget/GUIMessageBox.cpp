/*
 * Draws a framed box with three buttons and turns a click, Enter or Escape into a notice with one
 * of two answers. InitFrame has to come first, as it makes the buttons. Nothing here closes the
 * box; that is left to whoever hears the answer.
 */
#include "gui/widget/GUIMessageBox.h"

#include "gui/draw/GUITexture.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"

namespace UI
{
void GUIMessageBox::InitFrame(const GUIFrame& frame, const GUIFont* font, const ColorRecord& color)
{
    Frame = frame;
    SetFont(font);
    SetFontColor(color);
    SetTextFormat(TextCentre);
    for (ElementRef<GUIButton>* button : {&FirstButton, &SecondButton, &ThirdButton})
    {
        *button = GUIManager::Instance().AddButton({}, this);
        (*button)->Init(frame.Texture ? frame.Texture->GetName() : "", font, color);
    }
    Changed();
}

void GUIMessageBox::Render(const View& view) const
{
    Frame.Render(view.Canvas, view.Place, GetImageColor(), view.Clip);
    IGUIElement::Render(view);
}

bool GUIMessageBox::OnEvent(const GUIEvent& event)
{
    if (!event.Is(GUINotice::Clicked))
    {
        return Deliver(event);
    }
    Notify(event.Element == FirstButton.Get() ? GUINotice::FirstAnswer : GUINotice::SecondAnswer);
    return true;
}

bool GUIMessageBox::OnKey(bool answers, GUINotice answer)
{
    // False lets GUIManager::OnFreeKey go on to the next window below, so a hidden box, or one
    // that does not answer to this key, does not block it.
    if (!IsVisible() || !answers)
    {
        return false;
    }
    Notify(answer);
    return true;
}

bool GUIMessageBox::OnEnterKey()
{
    return OnKey(EnterAnswers, GUINotice::FirstAnswer);
}

bool GUIMessageBox::OnEscape()
{
    return OnKey(EscapeAnswers, GUINotice::SecondAnswer);
}
}
