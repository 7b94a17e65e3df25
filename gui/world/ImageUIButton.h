#pragma once

#include "gui/world/CImageUIElement.h"

// Its frames lie below each other in the texture: normal, hovered, pressed.
class ImageUIButton : public CImageUIElement
{
public:
    enum class State : uint8_t
    {
        Normal = 1,
        Hovered,
        Pressed
    };

    // The source is the first frame; the gap lies between two of them.
    ImageUIButton(UI::GUITexture& texture, const UI::GUIRect& source, UI::GUIPoint position, int32_t frameGap = 0);

    void SetState(State state);

    bool TakesPointer() const override { return true; }
    // Its receiver hears of a click in place of the release.
    void OnEvent(ImageUIEvent::Kind kind) override;

private:
    UI::GUIRect BaseFrame;
    int32_t FrameGap;
    State Shown = State::Normal;
};

// Fades out and in again, for what goes on in the background. It has a single frame.
class ImageAlphaButton final : public ImageUIButton
{
public:
    ImageAlphaButton(UI::GUITexture& texture, const UI::GUIRect& source, UI::GUIPoint position)
        : ImageUIButton(texture, source, position, -int32_t(source.GetHeight()))
    {
    }

    void Show(QZ3D::qzOverlayFlushQueue& queue) override;
};
