#pragma once

#include "core/message/MessageSubject.h"
#include "gui/widget/GUIListBox.h"
#include "records/LoginRecords.h"
#include "UILogic/window/LayoutWindow.h"

// Base of a window in which the player chooses a row of a list: by mouse, or by Enter and the arrows.
class ListChoiceUI : public LayoutWindow, public MessageObserver
{
public:
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

protected:
    ~ListChoiceUI() = default;

    struct ChoiceLayout
    {
        const char *File, *Window, *List;
        int32_t ChooseButton, ReturnButton;
        int32_t StateColumn;       // where it begins in a row
        const char* NothingChosen; // the key of what the player reads then
    };
    void OpenChoice(const ChoiceLayout& layout);

    // In the colour of the state, with its word.
    void AddStateRow(const std::u16string& name, LineState state, int32_t id);
    // By its index; -1 for none.
    void ChooseRow(int32_t index);

    UI::ElementRef<UI::GUIListBox> Rows;

private:
    virtual void OnChosen(int32_t id) = 0;
    virtual void OnReturn() = 0;

    bool OnClick(int32_t id) final;
    void Choose();

    ChoiceLayout Layout{};
};
