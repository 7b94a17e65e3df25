/*
 * Sells the player's things and pets at a stall that he opens from the bag. Whatever he puts there
 * raises a question of price and is locked from then on; to agree keeps the lock, to turn away
 * releases it. Switch then opens the stall, buyers come, and the money arrives less a small share.
 * Prices are read as gold, silver and copper, where a blank field leaves nothing but the space
 * beside it.
 */
#include "logic/pet/PetSysManager.h"
#include "logic/trade/stall/StallManager.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/trade/StallProviderUI.h"

namespace
{
constexpr int32_t BagStallButton = 110032, NameEdit = 450001, Switch = 450006, NewPrice = 450007, TakeOut = 450008,
                  FirstCell = 450020, One = 450101, Together = 450104;
constexpr int32_t Question = 450200, Gold = 450202, Silver = 450203, Copper = 450204, Count = 450205, Agree = 450206,
                  Cancel = 450207;
constexpr uint32_t Potion = 8001, Bun = 8003, Sword = 20002;

// The player has opened his stall from the bag, on the square.
class StallProviderUITest : public SteppingScreen, public WorkGame
{
protected:
    StallProviderUITest()
    {
        Carry({Make(Potion, 12), Make(Sword), Make(Bun, 3)});
        SetMoney(0);
        BagManage::Instance().ShowBag(true);
        PlayFor(60);
        Click(Widget(BagStallButton));
        EXPECT_TRUE(StallProviderUI::Instance().IsShown());
    }

    void TypeInto(int32_t edit, std::u16string_view text)
    {
        Click(Widget(edit));
        Type(u"\x01"); // Ctrl+A: the text takes the place of all
        Type(text);
    }
    bool IsAskedPrice() { return Widget(Question).IsOnScreen(); }
    std::u16string ReadPrice() { return ReadAll({Gold, Silver, Copper}); }
    std::u16string ReadOffer() { return ReadAll({One, One + 1, One + 2, Together, Together + 1, Together + 2}); }
    static bool IsOpen() { return StallManager::Instance().GetOwn().IsOpen(); }
};
}

TEST_F(StallProviderUITest, AThingDraggedThereIsSoldForWhatHeTypes)
{
    Drag(PointAt(Bag(0)), PointAt(FirstCell + 7));
    ASSERT_TRUE(IsAskedPrice());
    EXPECT_EQ(Read(Count), u"12");
    // Gold and silver are blank, and the price begins at 1 copper.
    EXPECT_EQ(ReadPrice(), u"  1");
    EXPECT_EQ(ListLocked(), " 1/0");
    Type(u"99");
    EXPECT_EQ(Read(Count), u"12");
    TypeInto(Count, u"0");
    EXPECT_EQ(Read(Count), u"1");
    // Beside the 1 it would make 12, a count that he does have, but it takes its place.
    Type(u"2");
    EXPECT_EQ(Read(Count), u"2");
    Click(Widget(Copper));
    Type(u"5");
    EXPECT_EQ(Read(Copper), u"5") << "and not beside the 1";
    Type(u"\b");
    EXPECT_EQ(Read(Copper), u"1");
    // That is 4,294,970,000 copper, 2,704 more than 4,294,967,296, and would wrap to 27 silver 4.
    // The price stops at 400000 gold instead, and the 1 copper is cleared.
    TypeInto(Gold, u"429497"); // in 32 bits, a few silver
    EXPECT_EQ(ReadPrice(), u"400000  ");
    TypeInto(Gold, u"0");
    TypeInto(Silver, u"2");
    TypeInto(Copper, u"50");
    Click(Widget(Agree));
    EXPECT_EQ(ReadOffer(), u"0 2 50 0 5 0");
    EXPECT_EQ(ListLocked(), " 1/0");

    Click(Widget(Switch));
    PlayUntil(IsOpen);
    Click(Widget(Switch)); // a double click, which means one thing
    // Each of the two potions costs 250, of which 5 are kept back, so 245 come for the first and
    // 490 for both.
    PlayUntil([] { return CurrencyManager::Instance().Get(Currency::Money) == 245; });
    EXPECT_EQ(Describe(Bag(0)), "8001x11");
    EXPECT_EQ(ReadOffer(), u"0 2 50 0 2 50");
    PlayUntil([] { return CurrencyManager::Instance().Get(Currency::Money) == 490; });
    EXPECT_EQ(Describe(Bag(0)), "8001x10");
    EXPECT_EQ(ReadOffer(), u"     ");
    EXPECT_EQ(ListLocked(), "");
    PlayFor(DoubleClickTime);
    Click(Widget(Switch));
    PlayUntil([] { return !IsOpen(); });
    EXPECT_FALSE(StallProviderUI::Instance().IsShown());
}

TEST_F(StallProviderUITest, HisPetsWaitThereToBeSold)
{
    constexpr int32_t firstPet = 450040;
    const auto& pets = PetSysManager::Instance().GetPetList();
    PlayUntil([&] { return !pets.empty(); });
    PlayFor(60);
    Press(firstPet, "Trade_PetBusy");
    PetSysManager::Instance().RequestRecall();
    PlayUntil([&] { return pets[0]->State == PetState::Idle; });
    for (const bool agrees : {false, true})
    {
        PlayFor(DoubleClickTime);
        Click(Widget(firstPet));
        ASSERT_TRUE(IsAskedPrice());
        // Locked as soon as the price is asked. Cancel makes it idle again, so the second round
        // can offer it.
        EXPECT_EQ(pets[0]->State, PetState::Locked);
        TypeInto(Silver, u"5");
        Click(Widget(agrees ? Agree : Cancel));
        PlayFor(60);
        EXPECT_EQ(pets[0]->State, agrees ? PetState::Locked : PetState::Idle);
    }
    // The copper field still had its 1, so 5 silver make 501. The money is 491 in the end, as 10
    // are kept back.
    EXPECT_EQ(ReadOffer(), u"0 5 1 0 5 1");
    Click(Widget(Switch));
    PlayUntil(IsOpen);
    PlayFor(60);
    Press(NewPrice, "Stall_PetsFirst");
    EXPECT_FALSE(IsAskedPrice());
    PlayUntil([&] { return pets.empty(); });
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::Money), 491u);
}

TEST_F(StallProviderUITest, WhoeverTurnsAwayKeepsHisThings)
{
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"cancel", [this] { Click(Widget(Cancel)); }},
        {"escape", [this] { PressKey(VK_ESCAPE); }},
        {"another thing",
         [this]
         {
             // The second thing takes the place of the first in the question, so the first must be
             // released then, and Escape releases the second.
             Fill({1});
             PressKey(VK_ESCAPE);
         }},
        {"the stall's window", [] { StallProviderUI::Instance().Hide(); }},
    };
    for (const auto& [name, end] : ends)
    {
        SCOPED_TRACE(name);
        StallProviderUI::Instance().Show();
        Fill({0});
        EXPECT_TRUE(IsAskedPrice());
        EXPECT_EQ(ListLocked(), " 1/0");
        end();
        PlayFor(60);
        EXPECT_FALSE(IsAskedPrice());
        EXPECT_EQ(ListLocked(), "");
    }
}

// Whether the stall is open or not: by the server, or at once.
TEST_F(StallProviderUITest, HeChangesHisMind)
{
    // The closed stall comes first, as nothing here closes it again once Switch has opened it.
    // Each round takes the sword out, so the next can offer it.
    for (const bool isOpen : {false, true})
    {
        SCOPED_TRACE(isOpen);
        Fill({1});
        Click(Widget(Agree));
        if (isOpen)
        {
            Click(Widget(Switch));
            PlayUntil(IsOpen);
        }
        PlayFor(60);
        Click(Widget(FirstCell));
        Click(Widget(NewPrice));
        PressKey(VK_RETURN); // in the count: the price comes next
        EXPECT_TRUE(IsAskedPrice());
        TypeInto(Silver, u"9");
        PressKey(VK_RETURN);
        PlayUntil([this] { return ReadOffer() == u"0 9 1 0 9 1"; });
        Drag(PointAt(FirstCell), Ground);
        ClickAt(Ground); // until then it hangs on the cursor
        EXPECT_TRUE(IsAsked());
        PressKey(VK_ESCAPE);
        // To refuse leaves both the offer and the choice, which TakeOut then uses.
        EXPECT_EQ(ReadOffer(), u"0 9 1 0 9 1");
        Click(Widget(TakeOut));
        PressKey(VK_RETURN);
        // Six blank fields leave the five spaces between them.
        PlayUntil([this] { return ReadOffer() == u"     "; });
        EXPECT_EQ(ListLocked(), "");
    }
}
