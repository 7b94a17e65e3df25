#pragma once

#include "core/message/MessageSubject.h"
#include "gui/widget/GUIEdit.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/LayoutWindow.h"

#include <functional>

// Asks for a name: of a team, a guild, a pet …
class RenameBoxUI final : public GameManager, public LayoutWindow, public MessageObserver, public Singleton<RenameBoxUI>
{
public:
    void SetUp() override;

    // In place of a question before. The function hears each name that the player agrees to, and says whether it will
    // do: else the question stays, with what he has typed. It ends with the question.
    using OnName = std::function<bool(const std::u16string& name)>;
    void Ask(const std::u16string& question, const std::u16string& name, OnName onName);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnHidden() override { Answer = {}; }
    void Agree();

    UI::ElementRef<UI::GUIEdit> Name;
    OnName Answer;
};
