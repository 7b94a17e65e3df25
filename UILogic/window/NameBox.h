#pragma once

#include "core/message/MessageSubject.h"
#include "gui/widget/GUIEdit.h"
#include "UILogic/window/LayoutWindow.h"

#include <functional>

// Asks for a name.
class NameBox : public LayoutWindow, public MessageObserver
{
public:
    struct Layout
    {
        const char* File;
        int32_t Window, Edit, OkButton, CancelButton;
    };
    // Nobody can type more letters than that; 0 leaves it to the layout.
    void SetUp(const Layout& layout, int32_t mostLetters = 0);

    // In place of a question before. The function hears each name that the player agrees to, and says whether it will
    // do: else the question stays, with what he has typed. It ends with the question.
    using OnName = std::function<bool(const std::u16string& name)>;
    void Ask(const std::u16string& name, OnName onName);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnHidden() override { Answer = {}; }
    void Agree();

    Layout Ids{};
    UI::ElementRef<UI::GUIEdit> Name;
    OnName Answer;
};
