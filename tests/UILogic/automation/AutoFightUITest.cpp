/*
 * Clicks, types and drags in the window for automatic fighting and compares the result with what
 * the logic behind it holds. The fixture opens the window, and its helpers play on for a moment
 * after each entry, so that the effect is there before a test reads it.
 */
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUITabBar.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/automation/BattleHelpManager.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/automation/BattleHelpUI.h"
#include "UILogic/hud/BottomBarUI.h"

namespace
{
constexpr int32_t Tabs = 280201, HealCell = 280210, HealBox = 280220, HealPercent = 280230;
constexpr int32_t SkillsBox = 280004, IntervalsBox = 280005, FirstInterval = 280040, Radius = 280060;
constexpr uint32_t Potion = 8001;

class AutoFightUITest : public SteppingScreen, public WorkGame
{
protected:
    AutoFightUITest()
    {
        BattleHelpUI::Instance().Show();
        PlayFor(100);
    }
    void TurnTo(int32_t page)
    {
        Click(*UI::As<UI::GUITabBar>(&Widget(Tabs))->GetTabButton(page));
        PlayFor(100);
    }
    void TypeInto(int32_t edit, std::u16string_view text)
    {
        Click(Widget(edit));
        Type(text); // it takes the place of the old one
        PressKey(VK_RETURN);
        PlayFor(100);
    }
    static const AutoFightOptions& GetOptions() { return AutoFightLogic::Instance().GetOptions(); }
};
}

TEST_F(AutoFightUITest, WhatHeChoosesIsTakenAndKeptWithinItsLimits)
{
    Carry({Make(Potion)});
    BottomBarUI::Instance().SetShortcut(1, 0, {ShortcutKind::Thing, Potion});
    Drag(Middle(*BottomBarUI::Instance().FindCell(0)), Middle(Widget(HealCell)));
    TypeInto(HealPercent, u"250");
    Click(Widget(HealBox));
    PlayFor(100);
    EXPECT_EQ(BattleHelpManager::Instance().GetUnit(BattleHelpSlot::HP), (BattleHelpUnit{true, 60'000, 100, Potion}));
    EXPECT_EQ(Read(HealPercent), u"100");

    TurnTo(1);
    // 45 is too far: the options keep their defaults and the field reads 30.
    TypeInto(Radius, u"45");
    EXPECT_EQ(GetOptions(), AutoFightOptions());
    EXPECT_EQ(Read(Radius), u"30");
    // Cut down to 16 bits, 70000 would turn into 4464. It has to stop at 65535 instead.
    TypeInto(FirstInterval, u"70000");
    Click(Widget(SkillsBox));
    Click(Widget(IntervalsBox));
    PlayFor(100);
    EXPECT_EQ(Read(FirstInterval), u"65535");
    // Starts from the defaults, so the comparison also shows that no other option has changed.
    AutoFightOptions expected;
    expected.UsesSkills = true;
    expected.UsesIntervals = false;
    expected.Intervals[0] = 65535;
    EXPECT_EQ(GetOptions(), expected);

    // Return is not pressed, so the field still has unfinished text when the game is taken down.
    Click(Widget(Radius));
    Type(u"1"); // and the game ends meanwhile
    Machine.SetState(nullptr);
}
