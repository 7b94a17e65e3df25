/*
 * Works the settings window by clicks and compares the result with what the map, the head texts,
 * the sound and the trade manager really hold. Changes take effect at once, while the window is
 * still open; giving up restores the old values, and OK keeps the new ones. Describe() puts the
 * settings into one string, so that a whole state can be compared before and after.
 */
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUITabBar.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/trade/TradeManager.h"
#include "platform/VirtualKeys.h"
#include "Show/sound/SystemSoundManager.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/headtext/HeadTextCfg.h"
#include "UILogic/hud/SystemSetUI.h"

namespace
{
constexpr int32_t TeamBox = 530000, PlayersBox = 530002, MonstersBox = 530004;
constexpr int32_t SilenceBox = 530030, MusicBox = 530031, FightsBox = 530033, MusicVolume = 530035;
constexpr int32_t RefuseTradesBox = 530050;
constexpr int32_t PetBarBox = 530210, MonsterNameBox = 530207;
constexpr int32_t ResetButton = 530100, OkButton = 530101, CancelButton = 530102, OtherCancelButton = 530103;

class SystemSetUITest : public InterfaceGame
{
protected:
    SystemSetUITest() { EnterWorld(); }

    bool IsChecked(int32_t box) { return UI::As<UI::GUICheckBox>(&Widget(box))->IsChecked(); }
    // On whichever page it is.
    void Use(int32_t id)
    {
        auto& pages = *UI::As<UI::GUITabBar>(Interface.FindElement("TabWin"));
        for (int32_t page = 0; page < pages.GetTabCount(); ++page)
        {
            if (Widget(id).IsInside(*pages.GetTab(page)))
            {
                Click(*pages.GetTabButton(page));
            }
        }
        Click(Widget(id));
    }

    // Asks the managers and not the check boxes, so it shows what is in force. With only monsters
    // and music on, it gives "monsters music ".
    static std::string Describe()
    {
        using enum MiniMapLogic::Option;
        const MiniMapLogic& map = MiniMapLogic::Instance();
        const HeadTextCfg& heads = HeadTextCfg::Instance();
        const SystemSoundManager& sound = SystemSoundManager::Instance();
        std::string text;
        const std::pair<const char*, bool> settings[] = {
            {"monsters ", map.GetOption(Monsters)},     {"names ", heads.GetFlag(HeadText::MonsterName)},
            {"pets ", heads.GetFlag(HeadText::PetBar)}, {"music ", !sound.IsMusicMuted()},
            {"loud ", sound.GetMusicVolume() > 0.9f},   {"alone ", TradeManager::Instance().GetRefuseAll()},
        };
        for (const auto& [name, isOn] : settings)
        {
            text += isOn ? name : "";
        }
        return text;
    }
    // The boxes are toggled, so a second call turns them back, but the slider is set to its loud
    // end each time. Calling it twice therefore need not restore the first state.
    void ChangeAll()
    {
        for (int32_t id : {MonstersBox, MonsterNameBox, PetBarBox, MusicBox, RefuseTradesBox})
        {
            Use(id);
        }
        const UI::GUIRect slider = Widget(MusicVolume).GetRect();
        ClickAt({slider.Right - 2, slider.Top + 13});
    }
};
}

TEST_F(SystemSetUITest, SettingsHoldAtOnceAndAreKeptUnlessHeGivesUp)
{
    const std::string before = Describe();
    std::string changed;
    const std::function<void()> roads[] = {
        [&] { Click(Widget(CancelButton)); },
        [&] { PressKey(VK_ESCAPE); },
        [&] { Click(Widget(OtherCancelButton)); },
    };
    // Each way of giving up must lead back to the first state, so each pass starts alike and the
    // string kept from the last one still serves below.
    for (const auto& giveUp : roads)
    {
        SystemSetUI::Instance().Show();
        ChangeAll();
        changed = Describe();
        EXPECT_NE(changed, before);
        giveUp();
        EXPECT_FALSE(SystemSetUI::Instance().IsShown());
        EXPECT_EQ(Describe(), before);
    }
    SystemSetUI::Instance().Show();
    ChangeAll();
    EXPECT_EQ(Describe(), changed);
    Click(Widget(OkButton));
    EXPECT_EQ(Describe(), changed);

    SystemSetUI::Instance().Show();
    ChangeAll(); // and the game ends before he says whether he means it
    // Leaving the game without an answer counts as giving up: the state last confirmed with OK
    // must return.
    Machine.SetState(nullptr);
    ReturnToWorld();
    EXPECT_EQ(Describe(), changed);
    SystemSetUI::Instance().Show();
    EXPECT_EQ(IsChecked(MonstersBox), changed.starts_with("monsters"));
    // One box from each page brings that page to the front, and the reset then restores all of it,
    // including settings not touched here, such as the volume.
    for (int32_t id : {MonstersBox, MonsterNameBox, MusicBox, RefuseTradesBox})
    {
        Use(id); // of each page
        Click(Widget(ResetButton));
    }
    EXPECT_EQ(Describe(), before);
}

TEST_F(SystemSetUITest, SomeFollowFromOthers)
{
    const SystemSoundManager& sound = SystemSoundManager::Instance();
    SystemSetUI::Instance().Show();
    Use(MusicBox);
    EXPECT_FALSE(IsChecked(SilenceBox));
    Use(FightsBox);
    EXPECT_TRUE(IsChecked(SilenceBox));
    // Silence is checked once music and fights are both off. Unchecking it turns both on again,
    // and checking it mutes the other sounds too.
    Use(SilenceBox);
    EXPECT_TRUE(IsChecked(MusicBox) && IsChecked(FightsBox) && !sound.IsMusicMuted() && !sound.IsSound3Muted());
    Use(SilenceBox);
    EXPECT_TRUE(sound.IsMusicMuted() && sound.IsSoundMuted() && sound.IsSound3Muted() && sound.IsSound4Muted());

    Use(TeamBox); // he sees all players, and so his team
    EXPECT_TRUE(IsChecked(TeamBox));
    // While all players are shown, the team cannot be switched off. Once they are hidden it can,
    // and showing them again brings the team back.
    Use(PlayersBox);
    Use(TeamBox);
    EXPECT_FALSE(MiniMapLogic::Instance().GetOption(MiniMapLogic::Option::TeamMembers));
    Use(PlayersBox);
    EXPECT_TRUE(MiniMapLogic::Instance().GetOption(MiniMapLogic::Option::TeamMembers));
}
