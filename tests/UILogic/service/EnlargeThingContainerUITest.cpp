/*
 * Buys more places for the bag and the storage through the windows the player uses, against a
 * practice server. The fixture starts every test at the keeper with the bag shown; the tests then
 * click, type or press Return and wait with PlayUntil, because the slot count changes after the
 * server has answered. Refusals are checked by the text the player is told. The last test breaks
 * off each kind of work halfway and checks that nothing is bought and the sack is free again.
 */
#include "core/message/MessageBox.h"
#include "logic/bag/StorageManager.h"
#include "logic/service/EnlargeThingContainerMgr.h"
#include "logic/world/control/ObjectWalk.h"
#include "platform/VirtualKeys.h"
#include "practice/server/Neighbours.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/service/EnlargeThingContainerUI.h"

namespace
{
constexpr int32_t BagButton = 110537, StorageButton = 111005, Buy = 903001, More = 902004, UseSack = 903101,
                  Pay = 903102;
constexpr uint32_t BagSack = 8130, StorageSack = 8131;
constexpr auto NormalBag = ContainerType::NormalBag, Storage = ContainerType::NormalStorage;

// The player is with Lan, who keeps his things.
class EnlargeThingContainerUITest : public ServiceGame
{
protected:
    EnlargeThingContainerUITest() { Open(); }

    // Called again at the end of each round of the last test, because every round there ends the
    // visit.
    void Open()
    {
        GoToNpc(Keeper, MeadowPlaces::Keeper);
        Choose(Keeper, 0, StorageManager::Instance());
        PlayUntil([] { return ItemBagsUI::Instance().IsShown(); });
    }
    static int32_t GetSlots(ContainerType type) { return ThingContainers::Instance().Get(type).GetSlotCount(); }
    static bool IsAsked() { return EnlargeThingContainerUI::Instance().IsShown(); }
    bool IsChoosing() { return Widget("EnlargeStorageUI").IsVisible(); }
    // Each text is followed by a space, so one place for 1 silver reads "1 0 1 0 ", with the space
    // at the end.
    std::u16string ReadPrice()
    {
        std::u16string price;
        for (const char* name : {"NumEditBox", "GoldText", "SilverText", "BronzeText"})
        {
            price += Widget("EnlargeThingContainerUI").FindChild(name)->GetText() + u" ";
        }
        return price;
    }
};
}

TEST_F(EnlargeThingContainerUITest, EachPlaceIsDearerThanTheOneBefore)
{
    SetMoney(Currency::Money, 1000);
    Click(Widget(BagButton));
    EXPECT_EQ(ReadPrice(), u"1 0 1 0 ");
    Click(Widget(More));
    EXPECT_EQ(ReadPrice(), u"2 0 3 0 ");
    // 1 silver is 100, so the first place costs 100 and the second 200: two take 300 of the 1000
    // and leave 700.
    PressKey(VK_RETURN);
    PlayUntil([] { return GetSlots(NormalBag) == 47 && GetMoney() == 700; });
    PlayUntil([] { return !IsAsked(); });
    EXPECT_EQ(TakeTold(), u"More places in your bag: 2");

    Click(Widget(BagButton));
    // The number is cut to what is left: 47 places may grow to 60, so 99 becomes 13. The 3rd to
    // the 15th extra place cost 300 to 1500, together 11,700, and with 700 he is refused.
    Type(u"99");
    EXPECT_EQ(ReadPrice(), u"13 1 17 0 "); // all that are left
    Click(Widget(Buy));
    EXPECT_EQ(TakeTold(), GetMessageText("EnlargeTC_ErrorMsg_5"));
    Type(u"");
    PressKey(VK_BACK);
    SetMoney(Currency::Money, 20'000);
    Click(Widget(More));
    Type(u"13");
    Click(Widget(Buy));
    PlayUntil([] { return GetSlots(NormalBag) == 60; });
    PlayUntil([] { return !IsAsked(); });
    TakeTold();
    Click(Widget(BagButton));
    Click(Widget(Buy));
    EXPECT_EQ(TakeTold(), GetMessageText("EnlargeTC_ErrorMsg_1"));
}

TEST_F(EnlargeThingContainerUITest, TheStorageGrowsForMoneyOrForASack)
{
    Click(Widget(StorageButton));
    EXPECT_TRUE(IsChoosing());
    Click(Widget(Pay));
    EXPECT_TRUE(IsAsked() && !IsChoosing());
    EXPECT_EQ(ReadPrice(), u"1 0 0 50 ");
    Click(Widget(Buy));
    PlayUntil([] { return GetSlots(Storage) == 41 && !IsAsked(); });

    Click(Widget(StorageButton));
    TakeTold();
    Click(Widget(UseSack));
    EXPECT_EQ(TakeTold(), GetMessageText("EnlargeTC_ErrorMsg_7"));
    Lay(Bag(0), StorageSack);
    Click(Widget(UseSack));
    PressKey(VK_RETURN);
    PlayUntil([] { return GetSlots(Storage) == 42 && !FindThing(Bag(0)); });
    {
        // The server adds these places itself, without a purchase: 42 + 38 = 80. The pause ends
        // with the block, so the server runs again before the wait that follows.
        const auto pause = Server.Pause();
        World->Get<PracticeThings>().Enlarge(Storage, 80 - 42);
    }
    PlayUntil([] { return GetSlots(Storage) == 80; });
    TakeTold();
    Click(Widget(UseSack));
    EXPECT_EQ(TakeTold(), GetMessageText("EnlargeTC_ErrorMsg_3")); // and not that he needs another sack

    Lay(Bag(0), BagSack);
    Widget("StorageWin").SetVisible(false);
    PlayFor(DoubleClickTime);
    // A bag sack is used straight from its cell, without the keeper's buttons, and 45 places
    // become 46.
    RightClick(Middle(*ItemBagsUI::Instance().FindCell(Bag(0))));
    PlayUntil([] { return GetSlots(NormalBag) == 46 && !FindThing(Bag(0)); });
}

// Whatever he is about: nothing happens after it, and nothing stays held.
TEST_F(EnlargeThingContainerUITest, ItEndsWithTheVisit)
{
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"he walks off", [] { ObjectWalk::Instance().WalkTo(MeadowPlaces::Keeper - glm::vec2(4, 12)); }},
        {"the keeper leaves", [this] { World->Get<PracticeNeighbours>().Hide(Keeper); }},
        {"he closes it",
         [this]
         {
             Widget("EnlargeStorageUI").SetVisible(false);
             EnlargeThingContainerUI::Instance().Hide();
         }},
    };
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"a choice", [] {}},
        {"how many", [this] { Click(Widget(Pay)); }},
        {"a sack", [this] { Click(Widget(UseSack)); }},
    };
    for (const auto& [end, leave] : ends)
    {
        for (const auto& [deed, begin] : deeds)
        {
            SCOPED_TRACE(std::string(deed) + ", " + end);
            // The cell is emptied first, so that each round gets a new sack and no lock is carried
            // over from the round before.
            Lay(Bag(0), 0);
            Lay(Bag(0), StorageSack);
            Click(Widget(StorageButton));
            begin();
            leave();
            PlayUntil([] { return EnlargeThingContainerMgr::Instance().GetWindow() == WorkService::NoWindow; });
            EXPECT_FALSE(IsAsked() || IsChoosing());
            // Return confirms in a window that is still open, as in the tests above. The time
            // after it lets a late answer arrive before the sack and the places are checked.
            PressKey(VK_RETURN); // he wants it all the same
            PlayFor(100);
            EXPECT_FALSE(FindThing(Bag(0))->IsLocked());
            EXPECT_EQ(GetSlots(Storage), 40);
            Open();
        }
    }
}
