#include "UILogic/login/LogoUI.h"

#include "core/config/ClientConfig.h"
#include "core/config/Password.h"
#include "core/message/GameSession.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "session/LogoLogic.h"

#include <cctype>

namespace
{
enum WidgetId : int32_t
{
    Screen = 190001,
    LoginButton,
    AccountLabel,
    PasswordLabel,
    AccountEdit,
    PasswordEdit,
    RememberCheck,
    LeaveButton,
    CaseButton,
    FirstFixed = 190020, // they stay while a login runs
    LastFixed = 190023,
    SoftKeys = 190000, // with the character of each added
    FirstKey = SoftKeys + '0',
    FirstLetter = SoftKeys + 'A',
    LastLetter = SoftKeys + 'Z',
    LastKey = SoftKeys + '_'
};

constexpr size_t LongestAccount = 31; // as the login server reads it
}

// What they lie on, unless that holds more than them: then it is they who come and go.
std::vector<UI::ElementRef<>> LogoUI::FindKeyboard() const
{
    UI::IGUIElement* board = Find(FirstLetter)->GetParent();
    if (board && !board->FindChildByID(AccountEdit))
    {
        return {*board};
    }
    std::vector<UI::ElementRef<>> keys{FindOptional(CaseButton)};
    for (int32_t id = FirstKey; id <= LastKey; ++id)
    {
        keys.push_back(FindOptional(id));
    }
    return keys;
}

// Above the form when a small picture has no room beside it.
void LogoUI::PlaceKeyboard() const
{
    constexpr float gap = 12;
    UI::IGUIElement& board = *Keyboard.front();
    if (Keyboard.size() == 1 && board.GetRect().Right > UI::GUIManager::Instance().GetRect().Right)
    {
        const UI::GUIRect place = board.GetLocalRect();
        const float middle = board.GetParent()->GetLocalRect().GetWidth() / 2;
        board.SetPosition(UI::Floor({middle - place.GetWidth() / 2, -place.GetHeight() - gap}));
    }
}

void LogoUI::SetUp()
{
    Fasten(*Open("LogoWin.xml", Screen));
    Open("LogoWin.xml", AccountEdit); // whose focus matters
    Open("LogoWin.xml", PasswordEdit);
    Account = Find<UI::GUIEdit>(AccountEdit);
    Password = Find<UI::GUIEdit>(PasswordEdit);
    Remember = Find<UI::GUICheckBox>(RememberCheck);
    Keyboard = FindKeyboard();
    PlaceKeyboard();
    for (int32_t label : {AccountLabel, PasswordLabel}) // they may lie over the world
    {
        FindOptional(label)->SetOutLine(true);
    }
    Password->SetPassword(true);
    Account->SetKeepFocus(true);
    Password->SetKeepFocus(true);

    const std::u16string remembered = Utf8ToWide(ReadLastAccount());
    const std::u16string launched = ClientConfig::Instance().GetParameter(u"userid"), &latest = CurrentSession.Account;
    Account->SetText(!launched.empty() ? launched : !latest.empty() ? latest : remembered);
    Remember->SetChecked(!remembered.empty());
    Show();
    GoOnTyping();
    AccountLogin::Instance().AddListener(this);
    MessageSubject::Instance().AddWindowReceiver(this);
}

void LogoUI::Release()
{
    WriteLastAccount(Remember->IsChecked() ? WideToUtf8(Account->GetText()) : "");
    Password->Clear();
}

void LogoUI::ShowFields(bool shown)
{
    for (UI::IGUIElement* child : std::vector(GetWindow()->GetChildren())) // scripts hear of it
    {
        if (child->GetID() < FirstFixed || child->GetID() > LastFixed)
        {
            child->SetVisible(shown);
        }
    }
    Account->SetEdit(false);
    Password->SetEdit(false);
}

void LogoUI::GoOnTyping()
{
    (Account->IsTextEmpty() ? Account : Password)->SetEdit(true);
}

bool LogoUI::OnClick(int32_t id)
{
    switch (id)
    {
    case LoginButton: LogIn(); return true;
    case LeaveButton: LogoLogic::Instance().RequestExit(); return true;
    case CaseButton: ToggleCase(); return true;
    default: break;
    }
    if (FirstKey <= id && id <= LastKey)
    {
        Password->InsertText(GetKeyText(id));
        Password->SetEdit(true);
    }
    return true;
}

bool LogoUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::FocusGot) && UI::As<UI::GUIEdit>(event.Element)) // a button has it while it is held
    {
        for (const UI::ElementRef<>& part : Keyboard)
        {
            part->SetVisible(event.Element == Password.Get());
        }
    }
    if (event.Is(UI::GUINotice::Checked))
    {
        GoOnTyping();
    }
    return false;
}

// The keys of the form, wherever the player has clicked before.
bool LogoUI::OnWindowMessage(uint32_t message, uintptr_t key, intptr_t)
{
    if (!Account->IsOnScreen())
    {
        return false;
    }
    if (message == WM_KEYDOWN && key == VK_TAB)
    {
        (Account->IsEditing() ? Password : Account)->SetEdit(true);
        return true;
    }
    if (message == WM_KEYUP && key == VK_RETURN)
    {
        LogIn();
        return true;
    }
    return false;
}

void LogoUI::LogIn()
{
    const std::u16string account = Account->GetText();
    AccountLogin& login = AccountLogin::Instance();
    if (account.empty() || account.size() > LongestAccount)
    {
        login.Refuse(account.empty() ? "AccountEmpty" : "AccountIllegal");
        return;
    }
    login.Login(account, DigestPassword(Password->GetText()), "");
}

std::u16string LogoUI::GetKeyText(int32_t key) const
{
    const int32_t character = key - SoftKeys;
    return {char16_t(IsUpperCase ? character : std::tolower(character))};
}

// The button names what the next click does.
void LogoUI::ToggleCase()
{
    IsUpperCase = !IsUpperCase;
    for (int32_t id = FirstLetter; id <= LastLetter; ++id)
    {
        Find(id)->SetText(GetKeyText(id));
    }
    Find(CaseButton)->SetText(GetMessageText(IsUpperCase ? "Lowercase" : "Uppercase"));
    Password->SetEdit(true);
}
