/*
 * Shows the stall that StallManager names as visited and lets the player buy from it.
 * OnStallVisited fills in owner and name, clears the choice and shows the window; hiding it for
 * whatever reason ends in OnHidden, which leaves the stall. Buying goes from the button through
 * Question to VisitedStall::Buy.
 */
#include "UILogic/trade/StallConsumerUI.h"

#include "logic/world/object/GameObjectManager.h"

namespace
{
constexpr int32_t NameText = 455001, OwnerText = 455002, BuyButton = 455006, BuyWindow = 455200;

VisitedStall& GetStall()
{
    return StallManager::Instance().GetVisited();
}
}

void StallConsumerUI::SetUp()
{
    Open("StallConsumerUI.xml");
    Question.Open("StallConsumerUI.xml", BuyWindow, false);
}

const StallData& StallConsumerUI::GetData() const
{
    return GetStall().GetData();
}

void StallConsumerUI::OnStallVisited(bool isOpen)
{
    if (!isOpen)
    {
        Hide();
        return;
    }
    const GameObject* owner = GameObjectManager::Instance().FindObject(GetStall().GetOwner());
    Find(OwnerText)->SetText(owner ? owner->GetName() : u"");
    OnStallNamed(GetStall().GetOwner());
    Choose(-1);
    Show();
}

void StallConsumerUI::OnStallNamed(uint32_t owner)
{
    // An owner of 0 is refused even if GetOwner() gives 0 as well.
    if (owner != 0 && owner == GetStall().GetOwner())
    {
        Find(NameText)->SetText(StallManager::Instance().GetName(owner).value_or(u""));
    }
}

void StallConsumerUI::OnHidden()
{
    Question.Hide();
    GetStall().Leave();
}

void StallConsumerUI::Refresh()
{
    StallWindow::Refresh();
    Find(BuyButton)->SetEnable(GetChosen() && !GetStall().IsWaiting());
}

void StallConsumerUI::OnCellClick(int32_t id, bool rightButton)
{
    // An open question is about the entry chosen before, so it goes before the choice moves.
    Question.Hide();
    StallWindow::OnCellClick(id, rightButton);
}

void StallConsumerUI::AskCount()
{
    if (const StallEntry* seen = GetChosen())
    {
        // The entry is copied, as the stall can change before he answers.
        Question.Ask(*seen, seen->Count, [seen = *seen](uint32_t count, uint32_t) { GetStall().Buy(seen, count); });
    }
}

bool StallConsumerUI::OnClick(int32_t id)
{
    if (id == BuyButton)
    {
        AskCount();
    }
    return id == BuyButton;
}
