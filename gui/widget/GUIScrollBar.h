#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIButton.h"

namespace UI
{
// A position from 0 to 1. What the bar scrolls asks for it after GUINotice::Scrolled.
class GUIScrollBar final : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::ScrollBar; }
    void Init(std::string_view texture, bool horizontal);

    GUIButton* GetThumb() const { return Thumb.Get(); } // null before Init
    void SetThumbSize(const GUIRect& rect);
    float GetScrollPos() const { return Position; }
    void SetScrollPos(float position);
    void SetWheelStep(int32_t pixels) { WheelStep = pixels; } // 0: the wheel is for what the bar belongs to

    void SetRect(const GUIRect& rect) override;
    bool OnEvent(const GUIEvent& event) override;

private:
    float GetExtent(const GUIRect& rect) const { return Horizontal ? rect.GetWidth() : rect.GetHeight(); }
    float GetRoom() const; // for the thumb to move in
    void PlaceThumb();
    void Grasp(GUIPoint point);
    void DragTo(GUIPoint point);

    ElementRef<GUIButton> Thumb;
    float Position = 0;
    int32_t WheelStep = 5;
    bool Horizontal = false;
    GUIPoint Grip; // the pointer's place on the thumb
};
}
