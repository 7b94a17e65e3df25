/*
 * Keeps a picture of what the player carries under the pointer and handles the presses that
 * concern it. HandShow holds the thing itself; this window follows it through OnHandChanged and
 * empties it when the slot it came from changes. OnWindowMessage moves the picture and lets
 * UsePress decide whether a press is taken, and Press then answers for the messages that are no
 * press.
 */
#include "UILogic/cell/HandUI.h"

#include "core/message/MessageBox.h"
#include "gui/input/PreUIMessage.h"
#include "gui/widget/GUIManager.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "UILogic/tooltip/ShowIcon.h"
#include "UILogic/window/ItemCounterUI.h"

namespace
{
// The window lies right under the pointer. If it could be hit, it would hide the cells and the
// ground from hover and hit tests.
void LetPointerThrough(UI::IGUIElement& element)
{
    element.SetCanHover(false);
    for (UI::IGUIElement* child : element.GetChildren())
    {
        LetPointerThrough(*child);
    }
}
}

void HandUI::SetUp()
{
    constexpr int32_t topLayer = 3;
    Open("HandUI.xml", "HandWin")->SetLayer(topLayer);
    Picture = TakePicture(*Find("Hand"));
    // After TakePicture, so that the picture is among the children, too.
    LetPointerThrough(*GetWindow());
    HandShow::BeginAnew().AddListener(this);
    ThingContainers::Instance().AddListener(this);
    PreUIMessage::Instance().Add(this);
}

void HandUI::OnHandChanged()
{
    const HandShow& hand = HandShow::Instance();
    if (!hand.IsHolding())
    {
        Hide();
        return;
    }
    ItemCounterUI::Instance().Hide(); // he does something else now
    ShowIcon(*Picture, hand.GetSource().Icon, hand.GetSource().IconRect);
    Show();
}

void HandUI::OnSlotChanged(const ThingPlace& place)
{
    HandShow& hand = HandShow::Instance();
    const HandSource& held = hand.GetSource();
    const Thing* thing = FindThing(place);
    // Emptied, locked or filled with another thing, the slot no longer fits the hand. A new count
    // alone does not matter.
    if (held.GetPlace() == place && (!thing || thing->IsLocked() || thing->GetNumber() != held.Thing))
    {
        hand.Clear();
    }
}

// The picture may lie anywhere in the window, which can be as large as the screen.
void HandUI::Follow(UI::GUIPoint pointer)
{
    const UI::GUIRect picture = Picture->GetRect();
    const UI::GUIPoint half{picture.GetWidth() / 2, picture.GetHeight() / 2};
    // Where the picture lies in the window stays the same as the window moves. For a picture of 36
    // by 36 at (10, 10) in it, the pointer at (500, 300) puts the window at (472, 272), with the
    // picture's middle under the pointer.
    const UI::GUIPoint inWindow = picture.GetPosition() - GetWindow()->GetRect().GetPosition();
    GetWindow()->SetPosition(UI::Floor(pointer - half - inWindow));
}

bool HandUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    // With an empty hand, Escape is left to others.
    if (message == WM_KEYUP && wParam == VK_ESCAPE && HandShow::Instance().IsHolding())
    {
        HandShow::Instance().Clear();
        return true;
    }
    const UI::GUIPoint pointer{float(LowWord(lParam)), float(HighWord(lParam))};
    if (message == WM_MOUSEMOVE)
    {
        // Moving does not use up the message; whether it is taken is up to Press.
        Follow(pointer);
    }
    return TakenPress::IsPress(message) ? Press.Begin(message, UsePress(message, pointer)) : Press.Owns(message);
}

// True when it means what he carries, and not what is there.
bool HandUI::UsePress(uint32_t message, UI::GUIPoint pointer)
{
    HandShow& hand = HandShow::Instance();
    if (hand.IsHolding() && message == WM_RBUTTONDOWN)
    {
        // Puts the thing back, and the press does not reach the cell below.
        hand.Clear();
        return true;
    }
    if (GetMessageBox().IsVisible() && Clock::Milliseconds() - DropTime < DoubleClickTime)
    {
        return true; // the second click of two does not answer what the first one has led to
    }
    UI::GUIManager& screen = UI::GUIManager::Instance();
    // The manager itself is the answer when the pointer is on none of its elements, and that
    // counts as the ground.
    const bool isOnGround = hand.IsHolding() && message == WM_LBUTTONDOWN && screen.HitTest(pointer) == &screen;
    if (isOnGround)
    {
        // Noted before the drop, as the drop can open the question whose box the next press is
        // checked against.
        DropTime = Clock::Milliseconds();
        hand.Drop({HandKind::Ground});
    }
    return isOnGround;
}
