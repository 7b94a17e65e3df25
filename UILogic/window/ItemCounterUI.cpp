/*
 * Holds a number from 0 to Most, changed by buttons or keys, and hands it to the asker's function
 * when the player agrees. Buttons and keys meet in SetValue, which keeps the limit and writes the
 * text. Answer lives until the window is hidden: Agree takes it out beforehand, while another way
 * of closing drops it through OnHidden.
 */
#include "UILogic/window/ItemCounterUI.h"

#include "core/message/MessageBox.h"
#include "gui/input/PreUIMessage.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"

#include <algorithm>

namespace
{
// The digits take 330110 to 330119, which OnClick turns into 0 to 9.
constexpr int32_t WindowId = 330100, MostButton = 330101, EraseButton = 330102, OkButton = 330103,
                  CancelButton = 330104, Number = 330105, FirstDigit = 330110, DoubleZero = 330120;
}

void ItemCounterUI::SetUp()
{
    constexpr int32_t aboveWindows = 2;
    LayoutWindow::Open("ItemCounterUI.xml", WindowId)->SetLayer(aboveWindows);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect()); // or he would not see the next question
    const UI::ElementRef<> number = Find(Number);
    if (!number->GetFont()) // that of all numbers will do
    {
        number->SetFont(UILoader::Instance().GetTemplate("T_Item").Font);
    }
    if (UI::IGUIElement* middle = GetWindow()->FindChild("EditNameMid")) // of the frame around the number
    {
        middle->OnScale(112, 1);
    }
    PreUIMessage::Instance().Add(this);
}

void ItemCounterUI::Open(uint32_t most, OnCount onCount)
{
    // Before SetValue, which cuts the number to it.
    Most = most;
    SetValue(0);
    Show();
    UI::GUIManager::Instance().KillFocus(); // digits are for this one until he clicks into an edit
    Answer = std::move(onCount);
}

void ItemCounterUI::SetValue(uint64_t value)
{
    // Callers multiply in 64 bits, so a long number is cut and does not wrap: with Most = 50, a 7
    // and then a 5 make 75, which becomes 50.
    Value = uint32_t(std::min<uint64_t>(value, Most));
    Find(Number)->SetText(Format(u"%u", Value));
}

void ItemCounterUI::Agree()
{
    // Taken before Hide, as OnHidden empties Answer.
    const OnCount answer = std::exchange(Answer, {}); // it may ask again
    Hide();
    if (answer)
    {
        answer(Value);
    }
}

bool ItemCounterUI::OnClick(int32_t id)
{
    switch (id)
    {
    case MostButton: SetValue(Most); return true;
    // Drops the last digit: 125 becomes 12, and 7 becomes 0.
    case EraseButton: SetValue(Value / 10); return true;
    case OkButton: Agree(); return true;
    case CancelButton: Hide(); return true;
    case DoubleZero: SetValue(uint64_t(Value) * 100); return true;
    default: break;
    }
    const int32_t digit = id - FirstDigit;
    const bool isDigit = digit >= 0 && digit < 10;
    if (isDigit)
    {
        AddDigit(uint32_t(digit));
    }
    return isDigit;
}

bool ItemCounterUI::HasKeys() const
{
    // A modal message box, or an edit that is being typed in, has the keys before this window.
    return IsShown() && !GetMessageBox().IsModal() && !UI::GUIManager::Instance().IsTyping();
}

// Before any widget, as its digits would use what lies on the keys.
bool ItemCounterUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message != WM_KEYDOWN || !HasKeys())
    {
        return false;
    }
    const auto key = uint32_t(wParam);
    if (key >= '0' && key <= '9')
    {
        AddDigit(key - '0');
    }
    else if (key >= VK_NUMPAD0 && key <= VK_NUMPAD0 + 9)
    {
        AddDigit(key - VK_NUMPAD0);
    }
    else if (key == VK_RETURN || key == VK_BACK)
    {
        // By way of the buttons, so that key and button do the same.
        OnClick(key == VK_RETURN ? OkButton : EraseButton);
    }
    else
    {
        // Keys without a use here go on to whoever else wants them.
        return false;
    }
    return true;
}
