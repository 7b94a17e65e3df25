/*
 * Shows a button's states by moving its source rectangle down the texture, and answers pointer
 * events with such moves before it passes them on to the base class. The alpha button takes its
 * transparency from the clock whenever it is shown.
 */
#include "gui/world/ImageUIButton.h"

#include "platform/Clock.h"

#include <cmath>

using Kind = ImageUIEvent::Kind;

ImageUIButton::ImageUIButton(UI::GUITexture& texture, const UI::GUIRect& source, UI::GUIPoint position,
                             int32_t frameGap)
    : CImageUIElement(texture, source, position), BaseFrame(source), FrameGap(frameGap)
{
}

void ImageUIButton::SetState(State state)
{
    Shown = state;
    const float step = BaseFrame.GetHeight() + float(FrameGap);
    // With a height of 30 and a gap of 2, Hovered lies 32 texels down and Pressed 64. A gap of -30
    // makes the step 0, and thus one frame serves each state.
    SetSource(BaseFrame.MovedBy({0, step * float(int(state) - int(State::Normal))}));
}

void ImageUIButton::OnEvent(Kind kind)
{
    switch (kind)
    {
    case Kind::Pressed: SetState(State::Pressed); break;
    case Kind::Released:
        SetState(State::Normal);
        kind = Kind::Clicked;
        break;
    case Kind::Entered: SetState(Shown == State::Pressed ? Shown : State::Hovered); break;
    case Kind::Left: SetState(State::Normal); break;
    case Kind::Clicked: break;
    }
    CImageUIElement::OnEvent(kind);
}

void ImageAlphaButton::Show(QZ3D::qzOverlayFlushQueue& queue)
{
    constexpr uint64_t period = 2000; // milliseconds
    // The remainder is taken in whole numbers, since a float would lose the milliseconds of a
    // large count. Alpha is 1 at 0, 0.5 at 500, 0 at 1000 and 0.5 again at 1500.
    const float phase = float(Clock::Milliseconds() % period) / float(period);
    SetAlpha(std::abs(2 * phase - 1));
    ImageUIButton::Show(queue);
}
