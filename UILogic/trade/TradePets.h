#pragma once

#include "logic/trade/TradeManager.h"
#include "UILogic/pet/PetList.h"

// The pets in the window of a trade: what each of them offers, and all that the player has.
class TradePets
{
public:
    struct Widgets
    {
        UI::ElementRef<UI::GUIListBox> Own, Other, All;
        UI::ElementRef<> Offer, TakeBack, Look;
    };
    TradePets() = default;
    explicit TradePets(const Widgets& widgets);

    bool AreAny() const;
    void Refresh();
    // An event of the window. True when it was for the pets.
    bool OnEvent(const UI::GUIEvent& event);

private:
    void ShowOffered(const UI::IGUIElement& row);
    bool OnClick(const UI::IGUIElement& button);

    Widgets Shown;
    RowTable Own, Other; // what they offer, by slot
    PetList Pets;
};
