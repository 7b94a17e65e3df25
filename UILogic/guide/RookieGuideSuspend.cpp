/*
 * Points a player at a widget, either with a framed sentence and an arrow beside it or with an
 * effect alone. Show builds the frame once, then Follow, called in each frame, moves it and
 * decides whether it can be seen. The name of the effect set on the widget doubles as the mark
 * that tells every guide here whether the widget is in use. Hide and Stop must therefore run
 * before a guide turns to another widget.
 */
#include "UILogic/guide/RookieGuideSuspend.h"

#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "gui/widget/GUIWindow.h"
#include "Lib_Base/Inc/Strings.h"
#include "UILogic/hud/MiniMapUI.h"

#include <algorithm>
#include <cmath>

using UI::GUIRect;

namespace
{
constexpr int32_t TopLayer = 3;
constexpr char FrameEffect[] = "ui_huodongtishilan_00.eff", TargetEffect[] = "ui_wanchenganniutishi_00.eff",
               ArrowEffect[] = "ui_xiajiantou_00.eff";
constexpr float Overlap = 17, Distance = 10; // of the frame, and from the widget

const UITemplate& GetLook(std::string_view name)
{
    return UILoader::Instance().GetTemplate(name);
}

void PlayEffect(UI::IGUIElement& element, const char* effect, float scale)
{
    element.SetEffectName(effect);
    element.BindEffect(scale);
}

// IsTaken reads the effect's name, so it is reset along with the effect. A name left behind would
// keep later guides off the widget.
void EndEffect(UI::IGUIElement& element)
{
    element.UnbindEffect();
    element.SetEffectName("");
}

// Whether another window lies there that he can close, or its cross.
bool IsCovered(const GUIRect& place, UI::IGUIElement& target)
{
    // The middle of the frame decides. A window that merely overlaps an edge does not count,
    // unless its cross is what the frame would hide.
    const UI::GUIPoint middle{(place.Left + place.Right) / 2, (place.Top + place.Bottom) / 2};
    const auto lies = [&](UI::IGUIElement* child)
    {
        const auto* window = UI::As<UI::GUIWindow>(child);
        // The target's own window always lies near the frame and must not hide it.
        if (!window || !window->IsVisible() || child == &target.GetTopLevel())
        {
            return false;
        }
        const GUIRect cross = window->GetCloseButton()->GetRect();
        return !cross.IsEmpty() && (window->GetRect().Contains(middle) || !place.CutTo(cross).IsEmpty());
    };
    return std::ranges::any_of(UI::GUIManager::Instance().GetChildren(), lies);
}

// Another guide was first: two frames there would hide each other.
bool IsTaken(const UI::IGUIElement& element)
{
    return element.GetEffectName() == TargetEffect || element.GetEffectName() == ArrowEffect;
}
}

void RookieGuideSuspend::Show(const std::u16string& text, UI::IGUIElement& target)
{
    if (Frame && Target.Get() == &target)
    {
        return;
    }
    // The old target gives up its mark first, so what IsTaken finds next belongs to another guide.
    // If the new target is taken, nothing is shown at all.
    Hide();
    if (IsTaken(target))
    {
        return;
    }
    Target = target;
    // As large as the text needs: two, three or four steps.
    const size_t letters = GetTextDisplayWidth(text) / 2;
    // The steps go by pairs of display columns: a width of 10 gives 5 letters and 2 steps, so 96
    // by 36; a width of 12 gives 6 letters, 3 steps and 144 by 54; 19 letters or more give 192 by
    // 72.
    const float steps = 2.0f + (letters > 5) + (letters > 18), width = 48 * steps, height = 18 * steps;
    const UITemplate& look = GetLook("T_Guidelines");
    Frame = MakeWidget(look, UI::GUIManager::Instance(), UI::GUIElementType::Window);
    Frame->SetLayer(TopLayer);
    Frame->SetCanHover(false);
    Frame->SetRect(GUIRect::FromEdges(0, 0, width, height));
    UI::GUIText& words =
        UI::GUIManager::Instance().AddText(GUIRect::FromEdges(13, 10, width - 13, height - 10), Frame.Get());
    words.Init("", look.Font, look.FontColor);
    words.SetTextFormat(UI::TextWrap);
    words.SetText(text);
    Arrow = MakeWidget(GetLook("T_GuidePointLeftDown"), *Frame); // which has the picture of all four
    // The scale grows more slowly than the frame: 0.67 for 2 steps, 0.86 for 3 and 1 for 4.
    PlayEffect(*Frame, FrameEffect, 2 * steps / (steps + 4));
    PlayEffect(target, TargetEffect, 1);
    UI::GUIManager::Instance().Top(*Frame);
    Follow();
}

void RookieGuideSuspend::Hide()
{
    if (Frame)
    {
        EndEffect(*Target);
        Frame->Close();
    }
    Frame = {};
    Target = {};
}

void RookieGuideSuspend::Follow()
{
    if (!Frame || !Target) // a list may be filled anew
    {
        return;
    }
    // A hidden target ends the guide, and only a new Show brings it back. A covered one merely
    // makes the frame invisible, and the next call tests it again.
    if (!Target->IsOnScreen())
    {
        return Hide();
    }
    Place(Target->GetRect());
    // This comes after Place, because the new position is what has to be tested.
    Frame->SetVisible(!IsCovered(Frame->GetRect(), *Target));
}

// Towards the middle of the picture, where there is room. The round map stays free.
void RookieGuideSuspend::Place(const GUIRect& target)
{
    const GUIRect& picture = UI::GUIManager::Instance().GetLocalRect();
    const float middleX = std::floor(picture.GetWidth() / 2), middleY = std::floor(picture.GetHeight() / 2);
    const float width = Frame->GetLocalRect().GetWidth(), height = Frame->GetLocalRect().GetHeight();
    const bool isRight = target.Right >= middleX && target.Left > middleX;
    const bool isBelow = target.Bottom >= middleY && target.Top > middleY;
    // The frame overlaps the widget's inner edge by 17. With the middle at 500 and a width of 144,
    // a target from 100 to 200 gives 183, and one from 700 to 800 gives 573. A target across the
    // middle gives 483.
    float left = target.Right < middleX ? target.Right - Overlap
                 : isRight              ? target.Left + Overlap - width
                                        : middleX - Overlap;
    const float top = target.Bottom < middleY ? target.Bottom + Distance
                      : isBelow               ? target.Top - Distance - height
                                              : middleY + Distance;
    const GUIRect map = MiniMapUI::Instance().GetPlace();
    if (!GUIRect::FromEdges(left, top, left + width, top + height).CutTo(map).IsEmpty())
    {
        // Only the horizontal place changes: the frame's right edge then touches the map's left
        // one.
        left = map.Left - width;
    }
    Frame->SetPosition({left, top});
    const UITemplate& look = GetLook(isRight ? (isBelow ? "T_GuidePointRightDown" : "T_GuidePointRightUp")
                                             : (isBelow ? "T_GuidePointLeftDown" : "T_GuidePointLeftUp"));
    constexpr float side = 2, inside = 7;
    // Only the part of the texture changes with the direction. The arrow reaches 7 into the frame
    // and sticks out towards the target: below a frame 54 high it starts at 47.
    Arrow->SetTextureRect(look.GetSource());
    Arrow->SetRect(look.Rectangle.MovedTo({isRight ? width - side - look.Rectangle.GetWidth() : side,
                                           isBelow ? height - inside : inside - look.Rectangle.GetHeight()}));
}

void GuideEffectMark::Attach(UI::IGUIElement& widget)
{
    if (Widget.Get() == &widget)
    {
        return;
    }
    // As in Show, the old mark goes first. On a taken widget this object keeps no reference, so
    // its Stop cannot end the other guide's effect.
    Stop();
    if (!IsTaken(widget))
    {
        Widget = widget;
        PlayEffect(widget, ArrowEffect, 1);
    }
}

void GuideEffectMark::Follow()
{
    if (Widget && !Widget->IsOnScreen())
    {
        Stop();
    }
}

void GuideEffectMark::Stop()
{
    if (Widget)
    {
        EndEffect(*Widget);
    }
    Widget = {};
}
