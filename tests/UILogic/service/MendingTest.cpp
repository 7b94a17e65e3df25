/*
 * Mends pieces at the smith's through real clicks and compares messages, locks, durability and
 * coins with what is expected. The fixture changes things on the practice server and waits until
 * the interface's side shows the change, so that a click never acts on old state. Texts gather in
 * Told from ServiceGame, and a test empties it with TakeTold before it asks for something new. One
 * test mends by picking a piece, one mends all worn pieces after a question, and one checks the
 * marks for worn pieces.
 */
#include "core/message/MessageBox.h"
#include "logic/service/EquipmentMendManager.h"
#include "logic/trade/NPCSellManager.h"
#include "logic/world/control/PickMode.h"
#include "platform/VirtualKeys.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/trade/NPCTradeUI.h"

namespace
{
constexpr int32_t MendOne = 171040, MendAll = 171041, FirstWornCell = 900005, FirstMark = 1010000;
constexpr uint32_t WoodenSword = 20001, Helmet = 20010, Ring = 20040, Potion = 8001;
constexpr uint8_t Whole = 100;

constexpr ThingPlace Worn(int32_t slot)
{
    return {ContainerType::Worn, slot};
}

// The player is in the smith's shop, with his character sheet beside it, and wears nothing.
class MendingTest : public ServiceGame
{
protected:
    // Bind money and the worn slots 0 to 12 are emptied first, so that prices and marks come from
    // what a test lays down itself. The shop has to be shown before the key for the character
    // sheet is pressed, and the last pause gives the sheet time to open.
    MendingTest()
    {
        GoToNpc(Smith, MeadowPlaces::Smith);
        SetMoney(Currency::BindMoney, 0);
        for (int32_t slot = 0; slot < 13; ++slot)
        {
            World->Get<PracticeThings>().Change(Worn(slot), {});
        }
        Choose(Smith, 1, NPCSellManager::Instance());
        PlayUntil([] { return NPCTradeUI::Instance().IsShown(); });
        PressKey('C');
        PlayFor(60);
    }

    void LayWorn(const ThingPlace& place, uint32_t id, uint8_t durable)
    {
        // Just the current durability of the table's piece is changed. std::get throws if the id
        // makes anything but equipment.
        auto piece = std::get<EquipmentRecord>(World->Get<PracticeThings>().GetTable().Make(id));
        piece.CurrentDurable = durable;
        World->Get<PracticeThings>().Change(place, piece);
        PlayUntil([&] { return GetDurable(place) == durable; });
    }
    // An empty slot or a thing that is no equipment gives -1, which no uint8_t can equal, so the
    // wait in LayWorn cannot end before the piece is there.
    static int GetDurable(const ThingPlace& place)
    {
        const Thing* thing = FindThing(place);
        const Equipment* piece = thing ? thing->AsEquipment() : nullptr;
        return piece ? piece->GetHead().CurrentDurable : -1;
    }

    UI::GUIPoint PointAt(const ThingPlace& place)
    {
        // Worn cells are numbered by slot, so slot 1 is widget 900006. The bag's cell is looked up
        // and dereferenced, so it has to exist.
        return Middle(place.Container == ContainerType::Worn ? Widget(FirstWornCell + place.Slot)
                                                             : *ItemBagsUI::Instance().FindCell(place));
    }
};
}

TEST_F(MendingTest, TwoClicksMendOnePiece)
{
    LayWorn(Worn(0), WoodenSword, 97); // for half a coin each
    LayWorn(Bag(0), WoodenSword, 90);
    LayWorn(Bag(1), Helmet, Whole);
    Lay(Bag(2), Potion);
    // The rows build on each other: the first mends the worn sword, so the second finds it whole.
    // It lacks 3 points, which is 1.5 coins and costs 1. The sword in the bag lacks 10 points and
    // costs 5, so 4 coins are refused and stay.
    const struct
    {
        ThingPlace Place;
        uint32_t Money, Left;
        const char* Told = "";
    } cases[] = {{Worn(0), 1, 0, "ME_MendSucceed"},    {Worn(0), 100, 100, "ME_MendError_3"},
                 {Bag(0), 4, 4, "ME_MendError_2"},     {Bag(0), 5, 0, "ME_MendSucceed"},
                 {Bag(1), 100, 100, "ME_MendError_3"}, {Bag(2), 100, 100}};
    for (const auto& [place, money, left, told] : cases)
    {
        SCOPED_TRACE(Format("%d/%d with %u", int(place.Container), place.Slot, money));
        SetMoney(Currency::Money, money);
        // Drops what was said before, or the wait below could end on an old text.
        TakeTold();
        Click(Widget(MendOne));
        ClickAt(PointAt(place));
        // The pick ends with the click on a thing, whether it is mended or refused.
        EXPECT_FALSE(PickMode::Instance().IsOn());
        // The condition turns with the row: where a message is expected it waits for Told to fill,
        // and otherwise it holds while Told is empty.
        PlayUntil([&, isTold = *told != 0] { return Told.empty() != isTold; });
        EXPECT_EQ(TakeTold(), *told ? GetMessageText(told) : u"");
        EXPECT_FALSE(FindThing(place)->IsLocked());
        EXPECT_EQ(GetMoney(), left);
    }
    EXPECT_EQ(GetDurable(Worn(0)) + GetDurable(Bag(0)), 2 * Whole);

    LayWorn(Bag(0), WoodenSword, 90);
    Click(Widget(MendOne));
    RightClick(PointAt(Bag(0))); // he thinks better of it, and does not sell it
    ClickAt(PointAt(Bag(0)));
    // Leaves time for an answer, which would show that the second click had mended the sword after
    // all.
    PlayFor(100);
    EXPECT_EQ(GetDurable(Bag(0)), 90);
}

// Coins are whole for each piece, and jewels do not wear off.
TEST_F(MendingTest, AllThatHeWearsIsMendedForWhatWasSaid)
{
    const auto ask = [this]
    {
        // Emptied first, so that a refusal read after this call belongs to this request. The
        // result tells whether the question came up.
        TakeTold();
        Click(Widget(MendAll));
        PlayFor(60);
        return GetMessageBox().IsVisible();
    };
    // The ring has 1 point left and the helmet lacks none, so the refusal shows that the ring does
    // not count.
    LayWorn(Worn(9), Ring, 1);
    LayWorn(Worn(1), Helmet, Whole);
    EXPECT_FALSE(ask());
    EXPECT_EQ(TakeTold(), GetMessageText("ME_MendError_3"));
    // Each of the two lacks 3 points and costs 1 coin, together 2. One coin is refused; one more
    // of bind money is enough, as both currencies count towards the price.
    LayWorn(Worn(0), WoodenSword, 97);
    LayWorn(Worn(1), Helmet, 97);
    SetMoney(Currency::Money, 1);
    EXPECT_FALSE(ask());
    EXPECT_EQ(TakeTold(), GetMessageText("ME_MendError_2"));
    SetMoney(Currency::BindMoney, 1);
    EXPECT_TRUE(ask());
    PressKey(VK_RETURN);
    PlayUntil([] { return GetDurable(Worn(0)) == Whole && GetDurable(Worn(1)) == Whole && GetMoney() == 0; });
    // The text is awaited by itself, as the condition above says nothing about whether it has
    // come.
    PlayUntil([this] { return !Told.empty(); });
    EXPECT_EQ(TakeTold(), GetMessageText("ME_MendSucceed"));
    EXPECT_FALSE(FindThing(Worn(0))->IsLocked() || FindThing(Worn(1))->IsLocked());
    EXPECT_EQ(GetDurable(Worn(9)), 1);
}

TEST_F(MendingTest, MarksWarnOfWornPieces)
{
    // The values lie on both sides of each limit: 25 has no mark, 24 down to 10 is low, and 9 down
    // to 0 is out.
    const std::pair<uint8_t, std::string> cases[] = {{Whole, ""},  {25, ""},    {24, "low "},
                                                     {10, "low "}, {9, "out "}, {0, "out "}};
    for (const auto& [durable, marks] : cases)
    {
        LayWorn(Worn(1), Helmet, durable);
        std::string shown;
        // Ten ids belong to a slot, the first for low and the next for out, so the helmet in slot
        // 1 has 1010010 and 1010011. All eight slots are joined into one string, so a mark too
        // many makes it differ.
        for (int32_t slot = 0; slot < 8; ++slot)
        {
            shown += Widget(FirstMark + 10 * slot).IsOnScreen() ? "low " : "";
            shown += Widget(FirstMark + 10 * slot + 1).IsOnScreen() ? "out " : "";
            EXPECT_TRUE(shown.empty() || slot >= 1);
        }
        EXPECT_EQ(shown, marks) << int(durable);
    }
    // The last row left the helmet at 0, so its mark for out is on the screen and can be pointed
    // at.
    const UI::IGUIElement& mark = Widget(FirstMark + 11);
    Mouse(WM_MOUSEMOVE, Middle(mark));
    EXPECT_EQ(Interface.GetHoverElement(), &mark) << "the world does not get his click";
    EXPECT_TRUE(SuspendMng::Instance().IsVisible());
    World->Get<PracticeThings>().Change(Worn(1), {});
    PlayUntil([] { return !FindThing(Worn(1)); });
    EXPECT_FALSE(Widget(FirstMark + 11).IsOnScreen());
}
