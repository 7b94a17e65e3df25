#pragma once

#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIEdit.h"
#include "session/AccountLogin.h"
#include "UILogic/window/LayoutWindow.h"

// The login form. It is away while a login runs, and keeps the account for the next game if the player wants that.
class LogoUI final : public GameManager,
                     public LayoutWindow,
                     public MessageObserver,
                     public IAccountLoginEvent,
                     public Singleton<LogoUI>
{
public:
    void SetUp() override;
    void Release() override;

    bool OnWindowMessage(uint32_t message, uintptr_t key, intptr_t lParam) override;

    void OnLoginBegan() override { ShowFields(false); }
    void OnLoginFailed() override { ShowFields(true); }
    void OnFailureRead() override { GoOnTyping(); }

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void ShowFields(bool shown);
    void GoOnTyping();
    void LogIn();
    std::vector<UI::ElementRef<>> FindKeyboard() const;
    void PlaceKeyboard() const;
    std::u16string GetKeyText(int32_t key) const; // on the soft keyboard
    void ToggleCase();

    UI::ElementRef<UI::GUIEdit> Account, Password;
    UI::ElementRef<UI::GUICheckBox> Remember;
    std::vector<UI::ElementRef<>> Keyboard; // a board, or the keys alone
    bool IsUpperCase = false;
};
