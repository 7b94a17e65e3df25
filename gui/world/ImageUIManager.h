#pragma once

#include "core/message/MessageSubject.h"
#include "gui/world/ImageUIButton.h"
#include "Lib_Base/Inc/GameManager.h"

#include <memory>
#include <string_view>
#include <vector>

// Pictures and buttons between the world and the widgets, such as the boards over stalls. Later ones lie above.
class ImageUIManager final : public GameManager, public MessageObserver, public Singleton<ImageUIManager>
{
public:
    CImageUIElement& CreateImage(std::string_view texture, const UI::GUIRect& source, UI::GUIPoint position);
    // A size in points.
    ImageUIButton& CreateButton(std::string_view texture, const UI::GUIRect& source, UI::GUIPoint position,
                                std::string_view fontPath, int32_t fontSize, int32_t frameGap = 0);
    ImageAlphaButton& CreateAlphaButton(std::string_view texture, const UI::GUIRect& source, UI::GUIPoint position);
    // Also in an event of its own.
    void RemoveElement(const CImageUIElement& element);

    void SetUp() override { MessageSubject::Instance().AddWindowReceiver(this); }
    void EndUpdate() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    template <typename Element, typename... Arguments>
    Element& Add(std::string_view texture, const Arguments&... arguments);
    // The topmost button there; null for none, or when a widget has the pointer.
    CImageUIElement* Find(UI::GUIPoint point) const;
    void MovePointer(UI::GUIPoint point);

    std::vector<std::unique_ptr<CImageUIElement>> Elements, Removed;
    CImageUIElement* Hovered = nullptr;
    bool Held = false; // the mouse button went down on it
};
