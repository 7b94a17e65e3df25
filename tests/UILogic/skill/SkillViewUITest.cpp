/*
 * Opens the skill window and checks its levels, its lessons, dragging a skill to the bar and using
 * a special skill. Cells, names, levels and lesson buttons are numbered from their own first ids,
 * and PlaceOf gives the offset for a class skill. The tests change the hero's attributes directly
 * to reach a limit, then let the game play on until the window or the skills have followed.
 */
#include "gui/widget/GUITabBar.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/skill/SkillViewUI.h"
#include "UILogic/tooltip/SuspendMng.h"

namespace
{
constexpr int32_t FirstCell = 120002, FirstName = 120021, FirstLesson = 120280, FirstLevel = 120290, Pages = 120031,
                  FirstSpecial = 120200, Question = 120400, Learn = 120408, NotNow = 120409;
constexpr uint16_t FireMissile = 101, WolfShape = 106;

// A warrior of level 10 has opened the window. He can learn the fifth level of his missile, and the wolf's shape.
class SkillViewUITest : public InterfaceGame
{
protected:
    SkillViewUITest()
    {
        EnterWorld();
        // Attributes and skills arrive after he has entered, so the window is opened once both are
        // there.
        PlayUntil([] { return GetHero().GetAttribute(3) != 0 && Skills().GetSkillLevel(FireMissile) == 4; });
        PressKey('K');
        PlayFor(60);
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static SkillMgr& Skills() { return SkillMgr::Instance(); }
    static int32_t PlaceOf(uint16_t skill)
    {
        // The index among the class skills is also the offset of the widgets. A skill that is not
        // in the list gives the list's size, one past the last skill.
        return int32_t(std::ranges::find(Skills().GetClassSkills(), skill) - Skills().GetClassSkills().begin());
    }

    std::u16string Read(int32_t id) { return Widget(id).GetText(); }
};
}

TEST_F(SkillViewUITest, EachSkillSaysHowFarHeIs)
{
    ASSERT_TRUE(SkillViewUI::Instance().IsShown());
    // Having a lesson button and being able to press it are separate: skill 102 shows one at level
    // 10, but it is off until level 12. The wolf's shape can be learned though he does not have it
    // yet.
    const struct
    {
        uint16_t Skill;
        const char16_t* Level;
        bool HasLesson, CanLearn;
    } cases[] = {
        {Skills().GetAttackSkillId(), u"Level 1", false, false},
        {FireMissile, u"Level 4", true, true},
        {102, u"Level 4", true, false}, // from level 12 on
        {WolfShape, u"From level 10", true, true},
    };
    for (const auto& [skill, level, hasLesson, canLearn] : cases)
    {
        const int32_t place = PlaceOf(skill);
        EXPECT_EQ(Read(FirstName + place), Skills().GetSkillName(skill));
        EXPECT_EQ(Read(FirstLevel + place), level) << skill;
        EXPECT_EQ(Widget(FirstLesson + place).IsOnScreen(), hasLesson) << skill;
        EXPECT_EQ(Widget(FirstLesson + place).IsEnable(), canLearn) << skill;
    }
    EXPECT_EQ(Read(FirstLevel + 10), u"") << "no calling has so many";
    EXPECT_FALSE(Widget(FirstLesson + 9).IsOnScreen());

    // The button is off, but pointing at it must still bring the tooltip.
    Mouse(WM_MOUSEMOVE, Middle(Widget(FirstLesson + PlaceOf(102))));
    EXPECT_TRUE(SuspendMng::Instance().IsVisible()) << "he reads why not";
    PressKey('K');
    EXPECT_FALSE(SkillViewUI::Instance().IsShown());
}

TEST_F(SkillViewUITest, HeLearnsWhatHeAgreesTo)
{
    const int32_t place = PlaceOf(FireMissile);
    // Remembered before the lesson, so that its price can be checked as a difference: 150
    // experience and 400 bind money.
    const uint32_t money = CurrencyManager::Instance().Get(Currency::BindMoney), exp = GetHero().GetExp();
    const auto isAsked = [&] { return Widget(Question).IsOnScreen(); };
    Click(Widget(FirstLesson + place));
    EXPECT_TRUE(isAsked());
    EXPECT_EQ(Read(120401), u"Learn Fire missile, level 5?");
    // The 400 coins of the price are shown as 4 in this field.
    EXPECT_EQ(Read(120405), u"4");
    Click(Widget(NotNow));
    EXPECT_FALSE(isAsked());
    Click(Widget(FirstLesson + place));
    // Escape closes the question alone and leaves the window open, while K below closes both.
    PressKey(VK_ESCAPE);
    EXPECT_TRUE(!isAsked() && SkillViewUI::Instance().IsShown());
    Click(Widget(FirstLesson + place));
    PressKey('K');
    PlayFor(60);
    EXPECT_FALSE(isAsked()) << "it goes with the window";
    PressKey('K');
    Click(Widget(FirstLesson + place));
    // One less than the 150 that the lesson takes, so the number gets a colour code in front while
    // the question is open.
    GetHero().Change(ObjectProperty::Exp, 149);
    PlayFor(60);
    EXPECT_EQ(Read(120403), u"|cffff0000150");
    // Puts back what he had, or the lesson below could not be paid.
    GetHero().Change(ObjectProperty::Exp, exp);

    Click(Widget(Learn));
    PlayUntil([&] { return Skills().GetSkillLevel(FireMissile) == 5; });
    // The skill's level changes first; the window needs a moment more to show it.
    PlayFor(60);
    EXPECT_EQ(Read(FirstLevel + place), u"Level 5");
    EXPECT_EQ(GetHero().GetExp(), exp - 150);
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::BindMoney), money - 400);
    EXPECT_FALSE(Widget(FirstLesson + place).IsEnable()) << "the next level takes 200";
}

TEST_F(SkillViewUITest, WhatHeHasLearnedGoesOntoTheBar)
{
    // Both points are taken once and used for both drags, so the windows must stay where they are.
    const UI::GUIPoint skill = Middle(Widget(FirstCell + PlaceOf(WolfShape)));
    const UI::GUIPoint cell = Middle(*BottomBarUI::Instance().FindCell(5));
    const Shortcut before = BottomBarUI::Instance().GetShortcut(1, 5);
    Drag(skill, cell);
    // He has not learned the shape yet, so the drag leaves the shortcut as it was.
    EXPECT_EQ(BottomBarUI::Instance().GetShortcut(1, 5), before);
    GetHero().Change(ObjectProperty::Level, 11); // which brings it
    // The drag is tried again only when the skill has come with the new level, and then the cell
    // takes it.
    PlayUntil([&] { return Skills().GetSkillLevel(WolfShape) == 1; });
    Drag(skill, cell);
    EXPECT_EQ(BottomBarUI::Instance().GetShortcut(1, 5), (Shortcut{ShortcutKind::Skill, WolfShape}));
}

TEST_F(SkillViewUITest, AClickUsesASpecialSkill)
{
    // He has to be away from the arrival place, or coming back to it would show nothing. The wait
    // also lasts until he can act, as the click is to use a skill.
    World->MovePlayer(1, MeadowPlaces::Arrival + glm::vec2(5, 0));
    PlayUntil([] { return GetHero().GetGroundPosition() != MeadowPlaces::Arrival && GetHero().CanAct(); });
    // The special skills are on the second page, whose tab has index 1.
    Click(*UI::As<UI::GUITabBar>(&Widget(Pages))->GetTabButton(1));
    PlayFor(60);
    EXPECT_EQ(Read(120220), u"Way home");
    EXPECT_FALSE(Widget(FirstSpecial + 2).IsOnScreen()) << "nothing is there";
    Click(Widget(FirstSpecial));
    PlayUntil([] { return GetHero().GetGroundPosition() == MeadowPlaces::Arrival; });
}
