/*
 * Runs a window that is dragged with the mouse, closes by its button or by Escape, and tells
 * others when it is shown or hidden. OnEvent sorts what arrives into notices, mouse input for
 * OnMouse, and keys. Closing ends in SetVisible, which sends the notice before the script event.
 * Either may close the window for good, so an ElementRef is asked between them.
 */
#include "gui/widget/GUIWindow.h"

#include "gui/draw/GUITexture.h"
#include "gui/widget/GUIManager.h"
#include "platform/VirtualKeys.h"

#include <algorithm>

namespace UI
{
void GUIWindow::Init(std::string_view texture, const GUIFont* font, const ColorRecord& color)
{
    IGUIElement::Init(texture, font, color);
    AddCloseButton(texture);
}

void GUIWindow::InitFrame(const GUIFrame& frame, const GUIFont* font, const ColorRecord& color)
{
    Frame = frame;
    SetFont(font);
    SetFontColor(color);
    AddCloseButton(frame.Texture ? frame.Texture->GetName() : "");
    Changed();
}

// It has no place yet, and so cannot be seen.
void GUIWindow::AddCloseButton(std::string_view texture)
{
    // A second Init keeps the same button and gives it another picture.
    if (!CloseButton)
    {
        CloseButton = GUIManager::Instance().AddButton({}, this);
    }
    CloseButton->Init(texture);
}

void GUIWindow::TakeCloseButton(GUIButton& button)
{
    // From here on a click on the given button hides the window, as OnEvent compares the sender
    // with CloseButton.
    CloseButton->Close();
    CloseButton = button;
}

void GUIWindow::Render(const View& view) const
{
    Frame.Render(view.Canvas, view.Place, GetImageColor(), view.Clip);
    IGUIElement::Render(view);
}

void GUIWindow::SetVisible(bool visible)
{
    if (visible == IsVisible())
    {
        return;
    }
    ElementRef self(*this);
    IGUIElement::SetVisible(visible);
    // Without a receiver of its own it sends no notice, which Deliver would otherwise pass to the
    // parent.
    if (self && GetEventReceiver())
    {
        Notify(visible ? GUINotice::Shown : GUINotice::Hidden);
    }
    if (self)
    {
        FireScriptEvent(visible ? ScriptEvent::Open : ScriptEvent::Close);
    }
}

bool GUIWindow::OnEscape()
{
    if (!UseEsc || !IsVisible())
    {
        return false;
    }
    SetVisible(false);
    return true;
}

bool GUIWindow::OnEvent(const GUIEvent& event)
{
    ElementRef self(*this);
    switch (event.Kind)
    {
    case GUIEventKind::Notice:
        if (event.Notice == GUINotice::FocusLost)
        {
            Dragging = false;
        }
        if (event.Notice != GUINotice::Clicked || event.Element != CloseButton.Get())
        {
            return Deliver(event);
        }
        // Hides first; the click is passed on afterwards, if the window has outlived that.
        SetVisible(false);
        if (self)
        {
            Deliver(event);
        }
        return true;
    case GUIEventKind::Mouse: return CanHover ? OnMouse(event) : Deliver(event); // one that cannot is a part of another
    case GUIEventKind::Key: return event.IsRelease(VK_ESCAPE) && OnEscape();
    default: return Deliver(event);
    }
}

bool GUIWindow::OnMouse(const GUIEvent& event)
{
    const MouseAction press = DragByRight ? MouseAction::RightDown : MouseAction::LeftDown;
    const MouseAction release = DragByRight ? MouseAction::RightUp : MouseAction::LeftUp;
    const MouseAction otherRelease = DragByRight ? MouseAction::LeftUp : MouseAction::RightUp;
    if (event.Mouse == otherRelease)
    {
        ElementRef self(*this);
        Notify(GUINotice::WindowReleased, event);
        return self ? Deliver(event) : true;
    }
    if (!Enabled)
    {
        return Deliver(event);
    }
    if (event.Mouse == press)
    {
        GUIManager::Instance().Focus(*this); // moves outside the window arrive, too
        Anchor = event.GetPoint();
        // Dragging depends on having got the focus, since FocusLost is what ends it.
        Dragging = HasFocus();
        return true;
    }
    if (event.Mouse == release)
    {
        GUIManager::Instance().KillFocus(*this);
        return true;
    }
    if (event.Mouse == MouseAction::Moved && Dragging)
    {
        const GUIRect& screen = GUIManager::Instance().GetLocalRect();
        // Keeps the pointer on the screen: with edges at 0 and 800, one at 900 counts as 799.
        const GUIPoint point{std::max(std::min(event.GetPoint().X, screen.Right - 1), screen.Left),
                             std::max(std::min(event.GetPoint().Y, screen.Bottom - 1), screen.Top)};
        // Steps count from the last one: with Anchor at 100 and the pointer at 130 the step is 30,
        // and Anchor becomes 130.
        Move(point - std::exchange(Anchor, point)); // where it was taken, it can be taken again
        return Notify(GUINotice::WindowDragged);
    }
    return Deliver(event);
}
}
