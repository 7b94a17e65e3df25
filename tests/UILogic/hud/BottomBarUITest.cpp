/*
 * Plays the bar of shortcuts against a practice server: things and skills are dragged, keys
 * pressed, and messages sent from the server's side. Expectations look at three places that must
 * agree, the cells of the bar, what hangs on the cursor and what the server has stored. Messages
 * take time to arrive, so a test plays on until the awaited state is there, or for a fixed time
 * where nothing should change. Most tests work in group 1, whose cells are the ones that the
 * helpers find on the screen.
 */
#include "core/message/MessageBox.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "practice/server/Fighters.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/ThingsGame.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/tooltip/SuspendMng.h"

namespace
{
constexpr uint32_t Potion = 8001, Letter = 8010, Fang = 8011, Sword = 20002;
constexpr uint16_t Blow = 1, Fire = 101, Healing = 102;
constexpr UI::GUIPoint Ground{650, 60}; // outside of all windows

constexpr Shortcut A(uint32_t thing)
{
    return {ShortcutKind::Thing, thing};
}
constexpr Shortcut Cast(uint16_t skill)
{
    return {ShortcutKind::Skill, skill};
}

// A warrior of level 10 stands in the meadow with his bag open, and nothing lies on his bar.
class BottomBarUITest : public ThingsGame
{
protected:
    // The filled first cell tells that the bar from the server has arrived. Were it emptied before
    // that, the late bar would fill it again.
    BottomBarUITest()
    {
        Await();
        ItemBagsUI::Instance().Show();
        Bar().SetShortcuts({});
    }

    static BottomBarUI& Bar() { return BottomBarUI::Instance(); }
    void Await()
    {
        PlayUntil([] { return GameObjectManager::Instance().GetMainPlayer().CanAct() && Bar().GetShortcut(1, 0).Id; });
    }
    ShortcutGroups GetStored()
    {
        // The server stands still while its shortcuts are copied; the copy is complete before the
        // pause ends.
        const auto pause = Server.Pause();
        return World->Get<PracticeThings>().GetBelongings().Shortcuts;
    }

    static UI::GUIPoint OnBar(size_t slot) { return Middle(*Bar().FindCell(slot)); }
    static UI::GUIPoint InBag(int32_t slot) { return Middle(*ItemBagsUI::Instance().FindCell(Bag(slot))); }
};
}

TEST_F(BottomBarUITest, EachDropDoesWhatItMeans)
{
    Lay(Bag(0), Potion, 3);
    Lay(Bag(1), Fang);
    Lay(Bag(2), Sword);
    // An empty point marks the cases that start in the skill window. That window is not opened;
    // the skill is put into the hand directly.
    const UI::GUIPoint skillWindow{};
    const struct
    {
        const char* What;
        UI::GUIPoint From, To;
        Shortcut First, Second; // afterwards; before, it is a potion and nothing
    } cases[] = {
        {"a thing, in place of another", InBag(2), OnBar(0), A(Sword), {}},
        {"one that cannot be used", InBag(1), OnBar(1), A(Potion), {}},
        {"a skill", skillWindow, OnBar(1), A(Potion), Cast(Fire)},
        {"to an empty cell", OnBar(0), OnBar(1), {}, A(Potion)},
        {"to the same cell", OnBar(0), OnBar(0), A(Potion), {}},
        {"from an empty cell", OnBar(1), OnBar(0), A(Potion), {}},
        {"off the bar", OnBar(0), Ground, {}, {}},
        {"into the bag", OnBar(0), InBag(15), A(Potion), {}},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.What);
        Bar().SetShortcuts({});
        Bar().SetShortcut(1, 0, A(Potion));
        if (c.From == skillWindow)
        {
            HandShow::Instance().Take({.Kind = HandKind::Skill, .Index = Fire});
            ClickAt(c.To);
        }
        else
        {
            Drag(c.From, c.To);
        }
        if (c.To == Ground)
        {
            ClickAt(Ground); // until then it hangs on the cursor
        }
        // Something left in the hand would also spoil the next case.
        EXPECT_FALSE(HandShow::Instance().IsHolding());
        EXPECT_EQ(Bar().GetShortcut(1, 0), c.First);
        EXPECT_EQ(Bar().GetShortcut(1, 1), c.Second);
        // Without this wait, PlayUntil could be content with what the server had stored before the
        // drop.
        PlayFor(60);
        PlayUntil([&] { return GetStored()[1][0] == c.First && GetStored()[1][1] == c.Second; });
        // A shortcut is no thing: dropped into the bag, it must not put a potion there.
        EXPECT_EQ(FindThing({ContainerType::NormalBag, 15}), nullptr);
    }
}

// What the server says meanwhile is not what he has taken.
TEST_F(BottomBarUITest, WhatHeCarriesGoesWhenTheBarChanges)
{
    Bar().SetShortcut(1, 0, A(Potion));
    Drag(OnBar(0), Ground);
    ShortcutGroups groups{};
    // The same potion that he took from this cell, so this notice changes nothing and he goes on
    // holding it.
    groups[1][0] = A(Potion);
    Server.Send(ShortcutNotice{groups});
    PlayFor(200);
    EXPECT_TRUE(HandShow::Instance().IsHolding()) << "it is all the same";

    groups[1][0] = Cast(Healing);
    // A kind that the bar does not know leaves the cell empty.
    groups[1][1] = {ShortcutKind(3), 5}; // which nothing shows
    Server.Send(ShortcutNotice{groups});
    PlayUntil([] { return Bar().GetShortcut(1, 0) == Cast(Healing); });
    EXPECT_EQ(Bar().GetShortcut(1, 1), Shortcut());
    EXPECT_FALSE(HandShow::Instance().IsHolding());
    // Had the old shortcut still been in his hand, this click would throw it away and could clear
    // the cell that now holds the skill.
    ClickAt(Ground);
    EXPECT_EQ(Bar().GetShortcut(1, 0), Cast(Healing));
}

TEST_F(BottomBarUITest, EachKeyUsesItsCell)
{
    // The position in this list is the cell: 1 to 6 use cells 0 to 5, and F1 to F6 use cells 6 to
    // 11. The 7 and F7 come at positions 12 and 13, which no cell has, so they must do nothing.
    constexpr uint32_t keys[] = {'1',       '2',       '3',       '4',       '5',       '6', VK_F1,
                                 VK_F1 + 1, VK_F1 + 2, VK_F1 + 3, VK_F1 + 4, VK_F1 + 5, '7', VK_F1 + 6};
    // Using the letter opens the message box. It is closed again at once, so that each use is
    // judged by itself.
    const auto isRead = [this](auto use)
    {
        use();
        const bool isOpen = GetMessageBox().IsVisible();
        GetMessageBox().Close();
        return isOpen;
    };
    for (size_t slot = 0; slot < 12; ++slot)
    {
        Bar().SetShortcuts({});
        Bar().SetShortcut(1, slot, A(Letter));
        for (const uint32_t& key : keys)
        {
            // The reference points into the array, so the difference is the key's position: the 3
            // is at position 2 and may open the letter just when it lies in cell 2.
            EXPECT_EQ(isRead([&] { PressKey(key); }), size_t(&key - keys) == slot) << key << " for " << slot;
        }
        EXPECT_FALSE(isRead([&] { Machine.OnMessage(WM_KEYDOWN, keys[slot], KeyRepeats); })) << slot << ": it is held";
        EXPECT_TRUE(isRead([&] { ClickAt(OnBar(slot)); })) << slot;
    }
}

TEST_F(BottomBarUITest, ACellFollowsBagAndSkills)
{
    // A cell has the icon as child 0 and the cover as child 1. The icon's own first child is the
    // sweep that runs after a use.
    const auto layer = [](size_t slot, size_t index) { return Bar().FindCell(slot)->GetChildren()[index]; };
    constexpr size_t icon = 0, cover = 1;
    const auto isSwept = [&](size_t slot) { return layer(slot, icon)->GetChild(0)->IsOnScreen(); };
    // The bag is emptied first, since potions in other slots would count for the cell too.
    for (int32_t slot = 0; slot < 45; ++slot)
    {
        World->Get<PracticeThings>().Change({ContainerType::NormalBag, slot}, {});
    }
    PlayUntil([] { return BagManage::Instance().CountThings(Potion) == 0; });
    Bar().SetShortcut(1, 0, A(Potion));
    Bar().SetShortcut(1, 1, Cast(Fire));
    // Without a potion in the bag the icon stays and the cover lies over it, while the known skill
    // is uncovered.
    EXPECT_TRUE(layer(0, icon)->IsOnScreen() && layer(0, cover)->IsOnScreen());
    EXPECT_FALSE(layer(1, cover)->IsOnScreen());

    Lay(Bag(0), Potion, 2);
    EXPECT_EQ(layer(0, icon)->GetText(), u"2");
    EXPECT_FALSE(layer(0, cover)->IsOnScreen());
    const Player& hero = GameObjectManager::Instance().GetMainPlayer();
    World->Get<PracticeFighters>().Hurt(hero.GetId(), 50); // else he would need no potion
    PlayUntil([&] { return hero.GetHP() < hero.GetMaxHP(); });
    PressKey('1');
    // He had 2 and drinks one; a single potion is shown without a number.
    PlayUntil([&] { return layer(0, icon)->GetText().empty(); });
    PlayFor(60);
    EXPECT_TRUE(isSwept(0));
    EXPECT_FALSE(isSwept(1));
    // The last potion is taken away, which brings the cover back and ends the sweep.
    Lay(Bag(0), 0);
    EXPECT_TRUE(layer(0, cover)->IsOnScreen());
    EXPECT_FALSE(isSwept(0));

    Server.Send(SkillList{GameObjectManager::Instance().GetMainPlayer().GetId(), {}}); // without any
    PlayUntil([&] { return layer(1, cover)->IsOnScreen(); });
    Drag(OnBar(1), Ground);
    EXPECT_EQ(HandShow::Instance().GetSource().Kind, HandKind::BottomBar); // he can still tidy up
}

// Whatever a tooltip is about, the way along the bar is free.
TEST_F(BottomBarUITest, TooltipsStandAboveTheBar)
{
    Bar().SetShortcut(1, 5, A(Potion));
    Bar().SetShortcut(1, 6, Cast(Fire));
    // Cell 5 holds a thing and cell 6 a skill, so both sorts of tooltip are tried.
    for (size_t slot : {5, 6})
    {
        Mouse(WM_MOUSEMOVE, OnBar(slot));
        ASSERT_TRUE(SuspendMng::Instance().IsVisible()) << slot;
        // The tooltip is the last child of the interface. Y grows downwards, so its bottom must be
        // less than the top of the cell.
        EXPECT_LT(Interface.GetChildren().back()->GetRect().Bottom, Bar().FindCell(slot)->GetRect().Top) << slot;
    }
}

TEST_F(BottomBarUITest, TheServerKeepsTheBarOfEachRole)
{
    // Two groups are filled, so that a store which keeps just the visible one would be noticed.
    ShortcutGroups groups{};
    groups[1][3] = Cast(Healing);
    groups[0][2] = A(Potion);
    Bar().SetShortcuts(groups);
    PlayUntil([&] { return GetStored() == groups; });
    // The connection is cut after the server has the bar, so that what shows after the return has
    // come from there.
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    PlayUntil([&] { return Bar().GetShortcut(1, 3) == Cast(Healing) && Bar().GetShortcut(0, 2) == A(Potion); });
}

// Only who has just begun, and only while he has nothing there himself. Later the server says so.
TEST_F(BottomBarUITest, TheBarOfABeginnerIsReady)
{
    GameObject& hero = GameObjectManager::Instance().GetMainPlayer();
    // At level 2 a map alone brings nothing, and at level 1 a potion of his own is left alone. The
    // end of the prologue fills the bar even over his potion, up to the letter in the last cell.
    const struct
    {
        uint32_t Level;
        Shortcut Before;
        bool IsTold; // that the prologue is over
        Shortcut First, Last;
    } cases[] = {
        {2, {}, false, {}, {}},
        {1, A(Potion), false, A(Potion), {}},
        {1, {}, false, Cast(Blow), {}},
        {2, A(Potion), true, Cast(Blow), A(Letter)},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(&c - cases);
        hero.Set(ObjectProperty::Level, c.Level);
        Bar().SetShortcuts({});
        Bar().SetShortcut(1, 0, c.Before);
        c.IsTold ? Server.Send(PrologueEnded()) : Server.Send(MapDescribed());
        // Two cases expect no change and would pass at once; the wait gives a wrong change time to
        // show.
        PlayFor(200);
        PlayUntil([&] { return Bar().GetShortcut(1, 0) == c.First && Bar().GetShortcut(1, 11) == c.Last; });
    }
}
