/*
 * Checks which lines DescribeHead puts over a monster, a player and an NPC, and how the player's
 * wishes about them are stored. The constructor writes small text files, loads them and brings the
 * three into the world. Read flattens the bar and the coloured lines into one string, so that a
 * whole head is compared at once. What is said depends on two shared things, the selected target
 * and the flags in HeadTextCfg.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "platform/Text.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "UILogic/headtext/HeadLines.h"
#include "UILogic/headtext/HeadTextCfg.h"

namespace
{
class HeadLinesTest : public ObjectsTest
{
protected:
    HeadLinesTest()
    {
        const std::string& localization = ClientConfig::Instance().GetLocalizationPath();
        Folder.Write(localization + "Scene/Hill/Monster.Xml",
                     "<Localization><Monster Name='Wolf' ShowName='Grey wolf'/></Localization>");
        Folder.Write(localization + "Scene/Hill/NPC.Xml",
                     "<Localization><NPC Name='Han' ShowName='Han' DesigName='Smith'/></Localization>");
        Folder.Write("GameObjects/Hill/MonsterType.xml", "<MonsterInfo><Monster Type='0' Name='Wolf'>"
                                                         "<ShowType>6</ShowType></Monster></MonsterInfo>");
        Folder.Write(localization + "Text/Message.xml", "<Texts><Text name='MonTypeHead_6' string='Fierce'/>"
                                                        "<Text name='PKMode_4' string='Team'/></Texts>");
        // The registry and the messages are begun anew after the files are written, so that they
        // find these texts.
        GameObjectInfoRegistry::Destroy();
        GameObjectInfoRegistry::BeginAnew();
        MessageTextManager::BeginAnew().LoadAll(localization);
        BringMonster(Wolf);
        BringPlayer(Lin);
        BringNPC(Han);
    }

    // From below, each line behind its colour.
    std::string Read(uint32_t id)
    {
        DescribeHead(*Objects.FindObject(id), Head);
        std::string all = Head.HasBar ? "bar" : "";
        for (const HeadLine& line : Head.GetLines())
        {
            all += Format(" %08x ", line.Color) + WideToUtf8(line.Text);
        }
        return all;
    }
    std::string ReadSelected(uint32_t id)
    {
        TargetGameObjectManager::Instance().SelectTarget(Objects.FindObject(id));
        return Read(id);
    }

    HeadTextCfg& Wanted = HeadTextCfg::BeginAnew();
    HeadInfo Head; // which the next one is written over
};
}

TEST_F(HeadLinesTest, AllIsSaidOfTheSelectedOneAndTheRestAsThePlayerWants)
{
    // Nobody is selected and no flag is set, so no head has a bar or a line.
    EXPECT_EQ(Read(Wolf) + Read(Lin) + Read(Han), "");
    // The last line comes from ShowType 6, which picks the text MonTypeHead_6.
    EXPECT_EQ(ReadSelected(Wolf), "bar ffff0000 Grey wolf ffebb4ff Fierce");
    EXPECT_EQ(ReadSelected(Han), " ffffd700 Han ffebb4ff Smith");
    ProxyPlayer& lin = *Objects.FindProxyPlayer(Lin);
    EXPECT_EQ(ReadSelected(Lin), "bar ff00ff00 Lin");
    lin.GuildName = u"Lanterns";
    // Mode 4 picks the text PKMode_4, which goes in angle brackets before the name. Lin is still
    // selected, so plain Read is enough.
    lin.Set(ObjectProperty::PKMode, 4);
    EXPECT_EQ(Read(Lin), "bar ff00ff00 <Team>Lin ff33a1c9 Lanterns");
    // The team takes the place of the guild instead of adding a third line.
    lin.TeamName = u"Herons";
    EXPECT_EQ(Read(Lin), "bar ff00ff00 <Team>Lin ff7cfc00 Herons");

    // The selection stays on Lin, so the other two now show just what the flags ask for: a name
    // without bar or type, a title without name.
    Wanted.SetFlag(HeadText::MonsterName, true);
    Wanted.SetFlag(HeadText::NPCTitle, true);
    EXPECT_EQ(Read(Wolf), " ffff0000 Grey wolf");
    EXPECT_EQ(Read(Han), " ffebb4ff Smith");
}

TEST_F(HeadLinesTest, WhatThePlayerWantsToReadIsKept)
{
    using enum HeadText;
    const ClientConfig& config = ClientConfig::Instance();
    Folder.Write(config.GetSysSettingsPath() + "HeadTextSet.xml",
                 "<Set><ShowFlag Type='0' Value='1'/><ShowFlag Type='1' Value='1'/><ShowFlag Type='12' Value='1'/>"
                 "<ShowFlag Type='13' Value='1'/></Set>");
    // Stands for a new start of the game. References to the former settings, Wanted among them,
    // are dead afterwards, so go on with the returned one.
    auto restart = []() -> HeadTextCfg&
    {
        HeadTextCfg::Destroy();
        return HeadTextCfg::BeginAnew();
    };
    HeadTextCfg& first = restart();
    EXPECT_TRUE(first.GetFlag(PlayerName) && first.GetFlag(PetOwner));
    EXPECT_FALSE(first.GetFlag(PlayerGroup));
    first.SetFlag(PlayerName, false);
    // Nothing is saved explicitly in between; the change must outlast the restart by itself.
    HeadTextCfg& second = restart();
    EXPECT_FALSE(second.GetFlag(PlayerName));
    EXPECT_TRUE(second.GetFlag(PetOwner));
    second.ResetToDefaults();
    EXPECT_TRUE(second.GetFlag(PlayerName));
    // Destroyed before the file is written, so that the old object cannot touch the damaged one.
    // Settings that cannot be read must give way to the defaults.
    HeadTextCfg::Destroy();
    Folder.Write(config.GetUserSettingsPath() + "HeadTextSet.dat", "cut");
    EXPECT_TRUE(HeadTextCfg::BeginAnew().GetFlag(PlayerName));
}
