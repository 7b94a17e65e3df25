/*
 * Checks the text of skill tooltips, in full and in short, for the hero and for a pet. The fixture
 * writes small skill tables into the game's folder and enters the world, the tests teach skills at
 * certain levels, and Write turns the rows from FillTooltip into plain text that is compared as a
 * whole. A ! in that text marks a demand that the hero does not meet.
 */
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/GameObjectManager.h"
#include "tests/UILogic/InterfaceGame.h"
#include "tests/UILogic/tooltip/WriteRows.h"
#include "UILogic/tooltip/TooltipData.h"

namespace
{
// WayHome has a name below but no entry in the table of skills, and its tooltip shows just its
// description.
constexpr uint16_t Gale = 201, Roar = 202, Gap = 203, WayHome = 5001;

// The values hold for level 1, and the increases are added for the next: Gale takes 12 mana on
// level 1 and 12 + 3 = 15 on level 2. Gap names 3 levels but has data for one.
constexpr char Skills[] = R"(<Skills>
    <Skill ID="201" LowerLevel="1" UpperLevel="2" MaxLevels="2" MP="12" MPIncrease="3" Distance="15" CDTime="4"
        IntonateTime="75" Power2="30" PrefixRank="4" UpgradeExp="100" ExpIncrease="200" UpgradeSilver="12345"
        SilverIncrease="9999" UpgradeRes="8001"/>
    <Skill ID="202" LowerLevel="1" UpperLevel="1" MaxLevels="1" SP="20" ArtifactLevel="2" EquipRequest="1"
        PrefixRank="11" UpgradeRes="8888"/>
    <Skill ID="203" LowerLevel="1" UpperLevel="1" MaxLevels="3" EquipRequest="-1" IntonateTime="2"/>
</Skills>)";

// {%Power2} is replaced by the skill's value, so Gale "Takes 30 life."
constexpr char Names[] = R"(<Skills>
    <Skill ID="201" Name="Gale" Description="Takes {%Power2} life."/> <Skill ID="202" Name="Roar" Description="Loud."/>
    <Skill ID="203" Name="Gap" Description="Deep."/> <Skill ID="5001" Name="Way home" Description="Leads home."/>
</Skills>)";

class SkillTooltipTest : public InterfaceGame
{
protected:
    SkillTooltipTest()
    {
        // The tables are written before the world is entered, so that the game finds them there.
        const std::string root = "Localization/zh_cn/";
        Folder.Write(root + "Settings/Sys/Skill/Skill.xml", Skills);
        Folder.Write(root + "Text/SkillDescription.xml", Names);
        EnterWorld(); // as a warrior on level 10 with 250 experience, 1 23 45 and 50 silver that are bound
        // Entering is not enough: the hero's attributes come later, and the tooltips are compared
        // with them.
        PlayUntil([] { return GameObjectManager::Instance().GetMainPlayer().GetAttribute(3) != 0; });
    }
};
}

TEST_F(SkillTooltipTest, SkillsTellWhatTheyTake)
{
    // Stands in as the source of the learned skills, which are added and removed under it.
    struct Teacher final : ISkillSource
    {
        SkillUse CheckUse(uint16_t) const override { return SkillUse::Sent; }
    } teacher;
    // The second level of Gale costs 100 + 200 = 300 experience and 12345 + 9999 = 22344 money,
    // and both are marked because he has less. The first price of 12345 he can pay. A chant of 75
    // seconds is written as 1 min 15 s, and none at all as "At once". Gap on level 1 of 3 has no
    // part for a next level, as there is no data for it.
    const struct
    {
        uint16_t Skill;
        uint8_t Level; // that he has learned
        const char *Long, *Short;
    } cases[] = {
        {Gale, 0,
         "icon: Level 0/2\n-\n12 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\nTakes 30 life.\n-\n"
         "Level 4\nExperience 100\n12345 bound Price\nNeeds: Healing potion\n",
         "icon: Level 0/2\n"},
        {Gale, 1,
         "icon: Level 1/2\n-\n12 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\nTakes 30 life.\n"
         "Drag it onto the bar to use it.\n-\nNext level\n15 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\n"
         "Takes 30 life.\n-\nLevel 4\n!Experience 300\n22344 bound !Price\nNeeds: Healing potion\n",
         "icon: Level 1/2\n-\n12 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\nTakes 30 life.\n"},
        {Gale, 2,
         "icon: Level 2/2\n-\n15 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\nTakes 30 life.\n"
         "Drag it onto the bar to use it.\n",
         "icon: Level 2/2\n-\n15 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\nTakes 30 life.\n"},
        {Roar, 0,
         "icon: Level 0/1\n-\nAt once\n20 fury | Artifact: level 2\nNeeds a weapon\nLoud.\n-\n!Level 11\n"
         "!Needs: \n",
         "icon: Level 0/1\n"},
        {Gap, 1, "icon: Level 1/3\n-\n2 s chant\nDeep.\nDrag it onto the bar to use it.\n",
         "icon: Level 1/3\n-\n2 s chant\nDeep.\n"},
        {Gap, 9, "icon: Level 9/3\n", "icon: Level 9/3\n"}, // there is no such level
        {WayHome, 1, "icon: Leads home.\n-\nDrag it onto the bar to use it.\n", "icon: Leads home.\n"},
    };
    for (const auto& [skill, level, full, brief] : cases)
    {
        // Level 0 stands for a skill not yet learned. What is learned stays for the later cases,
        // so the levels of one skill have to rise from case to case. WayHome counts as usable
        // without being learned.
        if (level > 0 && skill != WayHome)
        {
            SkillMgr::Instance().AddLearnedSkill(skill, level, teacher);
        }
        const std::string head = "[" + WideToUtf8(SkillMgr::Instance().GetSkillName(skill)) + "]\n-\n";
        EXPECT_EQ(Write(FillTooltip(SkillTip{.Skill = skill})[0]), head + full);
        // The short text keeps the effect of the present level but leaves out the hint about the
        // bar and the next level; for an unlearned skill the level alone is left.
        EXPECT_EQ(Write(FillTooltip(SkillTip{.Skill = skill, .IsShort = true})[0]), head + brief);
    }
    EXPECT_TRUE(FillTooltip(SkillTip{.Skill = 999})[0].Rows.empty());
    // The teacher is local to this test, so his skills are taken back before he goes out of scope.
    SkillMgr::Instance().RemoveSkillsOfSource(teacher);
}

// The level comes with the tip and not from what the hero has learned. Unlike his own skills, the
// price is not called bound, no level is demanded, and there is no hint about the bar.
TEST_F(SkillTooltipTest, APetPaysForItsNextLevelWithMoneyAlone)
{
    const std::string head = "[Gale]\n-\nicon: Level 1/2\n-\n12 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\n"
                             "Takes 30 life.\n";
    EXPECT_EQ(Write(FillTooltip(PetSkillTip{.Skill = Gale, .Level = 1})[0]),
              head + "-\nNext level\n15 mana | 15 m reach\n1 min 15 s chant | 4 s cool-down\nTakes 30 life.\n"
                     "!Experience 300\n22344 !Price\nNeeds: Healing potion\n");
    EXPECT_EQ(Write(FillTooltip(PetSkillTip{.Skill = Gale, .Level = 1, .IsShort = true})[0]), head);
}
