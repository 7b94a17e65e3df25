/*
 * Owns the pictures and buttons over the world, draws them in the order they were made, and tells
 * them what the mouse does. Both EndUpdate and the mouse messages go through MovePointer, which
 * keeps Hovered on the topmost element that takes the pointer and sends Left and Entered when it
 * changes. An event may remove elements, its own included, so a removed one lives on until the
 * next EndUpdate.
 */
#include "gui/world/ImageUIManager.h"

#include "core/config/FrameInfo.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/text/GlyphCache.h"
#include "gui/widget/GUIManager.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

#include <algorithm>
#include <ranges>
#include <utility>

template <typename Element, typename... Arguments>
Element& ImageUIManager::Add(std::string_view texture, const Arguments&... arguments)
{
    // The vector may move its pointers as it grows, but not the elements, so the reference
    // returned stays good until the element is removed.
    auto element = std::make_unique<Element>(UI::GUIRenderManager::Instance().LoadTexture(texture), arguments...);
    Element& added = *element;
    Elements.push_back(std::move(element));
    return added;
}

CImageUIElement& ImageUIManager::CreateImage(std::string_view texture, const UI::GUIRect& source, UI::GUIPoint position)
{
    return Add<CImageUIElement>(texture, source, position);
}

ImageUIButton& ImageUIManager::CreateButton(std::string_view texture, const UI::GUIRect& source, UI::GUIPoint position,
                                            std::string_view fontPath, int32_t fontSize, int32_t frameGap)
{
    ImageUIButton& button = Add<ImageUIButton>(texture, source, position, frameGap);
    button.SetFont(UI::GUIRenderManager::Instance().CreateFont(fontPath, fontSize));
    return button;
}

ImageAlphaButton& ImageUIManager::CreateAlphaButton(std::string_view texture, const UI::GUIRect& source,
                                                    UI::GUIPoint position)
{
    return Add<ImageAlphaButton>(texture, source, position);
}

void ImageUIManager::RemoveElement(const CImageUIElement& element)
{
    auto found = std::ranges::find(Elements, &element, &std::unique_ptr<CImageUIElement>::get);
    if (found == Elements.end())
    {
        return;
    }
    // The element gets no Left event; forgetting it here keeps MovePointer from calling it after
    // its end.
    Hovered = Hovered == &element ? nullptr : Hovered;
    Removed.push_back(std::move(*found)); // it may be in its own event
    Elements.erase(found);
}

CImageUIElement* ImageUIManager::Find(UI::GUIPoint point) const
{
    if (UI::GUIManager::Exists() && UI::GUIManager::Instance().IsMouseOverGUI())
    {
        return nullptr;
    }
    // Backwards, since later elements are drawn above earlier ones. One that takes no pointer lets
    // it through to those below.
    for (const auto& element : Elements | std::views::reverse)
    {
        if (element->IsVisible() && element->TakesPointer() && element->GetRect().Contains(point))
        {
            return element.get();
        }
    }
    return nullptr;
}

void ImageUIManager::MovePointer(UI::GUIPoint point)
{
    if (Find(point) == Hovered)
    {
        return;
    }
    // A press does not survive leaving the element: whoever comes back with the button still down
    // and lets go makes no click.
    Held = false;
    // Hovered is empty during the event, so it does not point to an element that the receiver
    // removes.
    if (CImageUIElement* last = std::exchange(Hovered, nullptr))
    {
        last->OnEvent(ImageUIEvent::Kind::Left);
    }
    Hovered = Find(point); // only now, since the receiver may have removed what was there
    if (Hovered)
    {
        Hovered->OnEvent(ImageUIEvent::Kind::Entered);
    }
}

void ImageUIManager::EndUpdate()
{
    // Comes before MovePointer, whose events may remove more elements; those have to outlast their
    // own calls.
    Removed.clear();
    // Looked up in each frame, since elements and widgets may change beneath a pointer that rests.
    MovePointer({float(CurrentFrame.CursorPos.X), float(CurrentFrame.CursorPos.Y)});
    QZ3D::ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    if (pipeline && !UI::GUIManager::IsHidden())
    {
        QZ3D::qzOverlayFlushQueue& queue = *pipeline->GetFlushQueue("ui_system_first");
        for (const auto& element : Elements)
        {
            element->Show(queue);
        }
    }
}

bool ImageUIManager::OnWindowMessage(uint32_t message, uintptr_t, intptr_t lParam)
{
    // Windows sends the second press of a double click as WM_LBUTTONDBLCLK in place of
    // WM_LBUTTONDOWN, so both count as a press.
    const bool isDown = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK;
    if (!isDown && message != WM_LBUTTONUP)
    {
        return false;
    }
    MovePointer({float(LowWord(lParam)), float(HighWord(lParam))});
    if (!Hovered || Held == isDown)
    {
        return false; // a button that went down elsewhere comes up there, too
    }
    Held = isDown;
    // After a click, the pointer enters it anew.
    CImageUIElement& element = isDown ? *Hovered : *std::exchange(Hovered, nullptr);
    element.OnEvent(isDown ? ImageUIEvent::Kind::Pressed : ImageUIEvent::Kind::Released);
    return true;
}
