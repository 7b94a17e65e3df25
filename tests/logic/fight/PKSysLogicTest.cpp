/*
 * Checks the fight rules by telling the game records as the server would and asking afterwards.
 * The fixture writes a small PK table, gives the player a role and only then sets the rules up,
 * since they read the table there. Modes, flags, PK values and protections arrive through
 * TellGame, and the tests read the outcome from CanAttack, from name colours and from the messages
 * shown to the player. The object manager is a shared instance, while the rules are begun anew for
 * each test.
 */
#include "core/config/ClientConfig.h"
#include "core/message/MessageSubject.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/Pet.h"
#include "logic/world/status/StatusConfig.h"
#include "platform/Text.h"
#include "tests/GameFolder.h"
#include "tests/logic/team/TellTeam.h"
#include "tests/records/TellGame.h"

#include <gtest/gtest.h>

namespace
{
constexpr uint32_t Self = 1, Other = 2;
constexpr uint32_t Hero = 600, TeamMateRole = 601, GuildMateRole = 602, StrangerRole = 603;

class PKSysLogicTest : public testing::Test
{
protected:
    PKSysLogicTest()
    {
        // Three rows make the steps: from 0 no colour is given, from 100 Color 1 with AutoRelive,
        // from 500 Color 2. The tests below use values on both sides of these borders.
        Folder.Write(
            ClientConfig::Instance().GetLocalizationPath() + "Settings/Sys/PKSysCfg.xml",
            R"(<PKSys><PK PK="0"/><PK PK="100" Color="1" AutoRelive="1"/><PK PK="500" Color="2" MapID="7"/></PKSys>)");
        GiveRole(Self, Hero);
        Rules.SetUp();
    }

    // Makes one role a team mate and another a guild mate of Hero. Both managers begun here
    // outlive the fixture, so whoever calls this has to destroy them.
    static void JoinTeamAndGuild()
    {
        TeamLogic::BeginAnew().SetUp();
        TellTeam(1, Hero, {{Hero}, {TeamMateRole}});
        ConsortiaManager::BeginAnew().SetUp();
        ConsortiaMember mate;
        mate.Role = GuildMateRole;
        TellGame(ConsortiaMemberList{.Entries = {mate}});
    }

    // Sets HP to 1 because an object without HP counts as dead and could not be attacked, whatever
    // the mode. MaxHP is set before HP.
    template <typename Kind>
    Kind& Place(uint32_t id, GameObjectType type = Kind::ClassType)
    {
        Kind& object = *Objects.Obtain<Kind>(id, type);
        object.Set(ObjectProperty::MaxHP, 1);
        object.Set(ObjectProperty::HP, 1);
        return object;
    }

    static void TellMode(uint32_t object, PKMode mode) { TellGame(PKModeChange{object, uint8_t(mode)}); }
    static void TellProtection(uint8_t valid, uint8_t on, uint8_t reason)
    {
        TellGame(ProtectionNotice{valid, on, ProtectionNotice::Reason(reason)});
    }

    // Members are made in this order and destroyed in reverse, so the folder is there before the
    // rules begin and goes after the other members.
    GameFolder Folder;
    GameObjectManager& Objects = GameObjectManager::Instance();
    PKSysLogic& Rules = PKSysLogic::BeginAnew();
};
}

// Whom the player may fight, in each mode and whoever the others are.
TEST_F(PKSysLogicTest, OneRuleSaysWhoMayBeAttacked)
{
    enum class Is
    {
        Stranger,
        TeamMate,
        GuildMate,
        Flagged,
        Yellow,
        Red,
        Dead
    };
    using enum Is;
    // The living are all but the last entry, so Dead has to stay at the end of this list.
    const std::vector all{Stranger, TeamMate, GuildMate, Flagged, Yellow, Red, Dead},
        living(all.begin(), all.end() - 1);
    struct
    {
        PKMode Mode;
        // Whoever is not named here must be refused. Secure leaves out Yellow, and the number 32,
        // which has no name here, must act like Global, while Unknown allows nobody.
        std::vector<Is> Foes;
    } const cases[] = {
        {PKMode::Unknown, {}},
        {PKMode::Peace, {}},
        {PKMode::Global, living},
        {PKMode::Team, {Stranger, GuildMate, Flagged, Yellow, Red}},
        {PKMode::Guild, {Stranger, TeamMate, Flagged, Yellow, Red}},
        {PKMode::Secure, {Flagged, Red}},
        {PKMode(32), living},
    };
    Player& self = Objects.GetMainPlayer();
    JoinTeamAndGuild();
    for (const auto& [mode, foes] : cases)
    {
        TellMode(Self, mode);
        for (Is who : all)
        {
            // Takes away the Other of the round before, so that its flag, value or role cannot
            // colour this one.
            Objects.RemoveObject(Other);
            auto& other = Place<ProxyPlayer>(Other);
            other.Arrive({.RoleId = who == TeamMate    ? TeamMateRole
                                    : who == GuildMate ? GuildMateRole
                                                       : StrangerRole,
                          .MaxHP = 1});
            TellGame(PKFlagChange{Other, uint8_t(who == Flagged)});
            // 499 is the last value before the row of 500 and 500 the first in it; 99 stays just
            // below the row of 100. A wrong comparison at either border would show up here.
            TellGame(PKValueChange{Other, uint16_t(who == Yellow ? 499 : who == Red ? 500 : 99)});
            // The comparison turns into HP 0 for Dead and 1 for the others.
            other.Set(ObjectProperty::HP, who != Dead);
            const bool isFoe = std::ranges::find(foes, who) != foes.end();
            EXPECT_EQ(CanAttack(other), isFoe) << "mode " << int(mode) << ", " << int(who);
            for (uint8_t reason : {1, 2, 4})
            {
                // Protection must win over every mode. It is lifted again before the next reason
                // comes, so each reason is tested alone, and the check after the loop shows that
                // nothing of it stays behind.
                TellProtection(1, 1, reason);
                EXPECT_FALSE(CanAttack(other)) << "protected by " << int(reason);
                TellProtection(1, 0, reason);
            }
            EXPECT_EQ(CanAttack(other), isFoe);
        }
        // No mode changes anything for these.
        EXPECT_FALSE(CanAttack(self));
        EXPECT_FALSE(CanAttack(Place<NPC>(3)));
        EXPECT_TRUE(CanAttack(Place<Monster>(4)));
        EXPECT_TRUE(CanAttack(Place<Monster>(5, GameObjectType::Boss)));
        // Pets follow their owners.
        PetArrival arrival;
        arrival.HP = arrival.MaxHP = 1;
        // The arrival has no owner set yet, and such a pet must be refused even in Global. The
        // same pet then arrives again with Other as its owner.
        auto& pet = Place<ProxyPet>(6);
        pet.Arrive(arrival);
        EXPECT_FALSE(CanAttack(pet));
        arrival.Owner = Other;
        pet.Arrive(arrival);
        // The last round left Other dead, so Place gives it HP again. With the flag told next, the
        // table above lets the owner be attacked in some modes and not in others, and the pet has
        // to agree both times.
        const GameObject& owner = Place<ProxyPlayer>(Other);
        TellGame(PKFlagChange{Other, 1});
        EXPECT_EQ(CanAttack(pet), CanAttack(owner));
        EXPECT_FALSE(CanAttack(Place<Pet>(7)));
    }
    TeamLogic::Destroy();
    ConsortiaManager::Destroy();
}

TEST_F(PKSysLogicTest, ProtectionTakesWhatTheServerMeans)
{
    TellMode(Self, PKMode::Global);
    const ProxyPlayer& other = Place<ProxyPlayer>(Other);
    struct
    {
        uint8_t Valid, On, Reason;
        // Reason 2 protects even when Valid is 0, while 1 and 4 do not. Reason 3 must not be read
        // as 1 and 2 together, and On counts when it is 1, not when it is 2.
        bool Protects;
    } const cases[] = {{0, 1, 1, false}, {0, 1, 2, true}, {0, 1, 4, false}, {1, 1, 3, false}, {1, 2, 1, false}};
    for (const auto& [valid, on, reason, protects] : cases)
    {
        TellProtection(valid, on, reason);
        EXPECT_EQ(CanAttack(other), !protects) << int(valid) << int(on) << int(reason);
        // Ends the protection with the same Valid and Reason, so that the next case starts without
        // it.
        TellProtection(valid, 0, reason);
    }
}

TEST_F(PKSysLogicTest, NamesHaveTheColoursOfWhomTheyBelongTo)
{
    const ProxyPlayer& other = Place<ProxyPlayer>(Other);
    struct
    {
        PKMode Mode;
        uint16_t Value;
        uint8_t Flag;
        // Colours are ARGB. In Peace they follow the value: green at 0, yellow at 100, red at
        // 9999. In Global a harmless player is white, and the flag alone makes him red.
        uint32_t Color;
    } const cases[] = {
        {PKMode::Peace, 0, 0, 0xFF00FF00},  {PKMode::Peace, 100, 0, 0xFFFFFF00}, {PKMode::Peace, 9999, 0, 0xFFFF0000},
        {PKMode::Global, 0, 0, 0xFFFFFFFF}, {PKMode::Global, 0, 1, 0xFFFF0000},
    };
    for (const auto& [mode, value, flag, color] : cases)
    {
        TellMode(Self, mode);
        TellGame(PKValueChange{Other, value});
        TellGame(PKFlagChange{Other, flag});
        EXPECT_EQ(Rules.GetNameColor(other), color) << int(mode) << ", " << value << ", " << int(flag);
    }
    // The loop ended in Global, yet the player's own name stays green where another's would be
    // white.
    EXPECT_EQ(Rules.GetNameColor(Objects.GetMainPlayer()), 0xFF00FF00);
    EXPECT_EQ(Rules.GetNameColor(Place<Monster>(3)), 0u);
}

TEST_F(PKSysLogicTest, WithoutItsTableAllAreHarmless)
{
    // 100 is the first value whose row has AutoRelive. Once the folder is gone, SetUp has to drop
    // the old rows too, or the same value would still allow it.
    TellGame(PKValueChange{Self, 100});
    EXPECT_TRUE(Rules.IsAutoReliveAllowed());
    std::filesystem::remove_all("Localization");
    Rules.SetUp();
    EXPECT_FALSE(Rules.IsAutoReliveAllowed());
    EXPECT_EQ(Rules.GetNameColor(Objects.GetMainPlayer()), 0xFF00FF00);
}

TEST_F(PKSysLogicTest, ThePlayerReadsWhatTheRulesDoToHim)
{
    // Registers itself while it lives and collects all text shown. The destructor has to take the
    // pointer back, since the reader lies on the stack of this test.
    struct Reader final : IPlayerNotices
    {
        Reader() { SetPlayerNotices(this); }
        ~Reader() { SetPlayerNotices(nullptr); }
        void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override { Read += WideToUtf8(text); }
        std::string Read;
    } reader;
    std::string texts = "<A name='PK_ModeCONSORT' string='guild'/><A name='PK_ChangeModeSuc' string='now {%newMode}'/>"
                        "<A name='PK_DeathPublish' string='{%Value} {%Gold} {%Silver} {%Bronze}'/>"
                        "<A name='PK_Tip_YouKill' string='{%name} {%value}'/>"
                        "<A name='PK_Tip_HitByStatus' string='{%name}'/>";
    for (const char* key :
         {"PK_ChangeModeFailedByMap", "PK_ChangeModeFailedByTime", "PK_ChangeModeFailedByRegion", "PK_EnterSafeMap",
          "PK_LeaveSafeMap", "PK_EnterSafeRegion", "PK_LeaveSafeRegion", "PK_LimitTimeStart", "PK_LimitTimeEnd"})
    {
        // Here the text is the key itself, so an expected string below names the message that was
        // chosen.
        texts += Format("<A name='%s' string='%s'/>", key, key);
    }
    const ClientConfig& config = ClientConfig::Instance();
    Folder.Write(config.GetLocalizationPath() + "Text/Message.xml", "<T>" + texts + "</T>");
    MessageTextManager::Instance().LoadAll(config.GetLocalizationPath());
    Folder.Write(config.GetSysSettingsPath() + "Status.xml",
                 R"(<T><Statuses><Status ID="7" Name="Frost"><OverlapEffect/></Status></Statuses></T>)");
    // The status table has just been written, so the configuration is begun again to take it in.
    StatusConfig::Destroy();
    StatusConfig::BeginAnew();

    using enum PKModeAnswer::Result;
    using enum ProtectionNotice::Reason;
    const auto tell = [&](const auto& record)
    {
        // Clears what was read before, so each answer holds the messages of one record alone.
        reader.Read.clear();
        TellGame(record);
        return reader.Read;
    };
    EXPECT_EQ(tell(PKModeAnswer{PKMode::Guild}), "now guild");
    // Mode 3 has no text, so its place in the sentence stays empty, but the change is still told.
    EXPECT_EQ(tell(PKModeAnswer{PKMode(3)}), "now ");
    EXPECT_EQ(tell(PKModeAnswer{PKMode::Guild, RefusedByMap}), "PK_ChangeModeFailedByMap");
    EXPECT_EQ(tell(PKModeAnswer{PKMode::Guild, RefusedByTime}), "PK_ChangeModeFailedByTime");
    EXPECT_EQ(tell(PKModeAnswer{PKMode::Guild, RefusedByRegion}), "PK_ChangeModeFailedByRegion");
    EXPECT_EQ(tell(PKModeAnswer{PKMode::Guild, PKModeAnswer::Result(5)}), "");
    EXPECT_EQ(tell(ProtectionNotice{1, 1, Map}), "PK_EnterSafeMap");
    EXPECT_EQ(tell(ProtectionNotice{1, 0, Map}), "PK_LeaveSafeMap");
    EXPECT_EQ(tell(ProtectionNotice{1, 1, Region}), "PK_EnterSafeRegion");
    EXPECT_EQ(tell(ProtectionNotice{1, 0, Region}), "PK_LeaveSafeRegion");
    EXPECT_EQ(tell(ProtectionNotice{0, 1, Time}), "PK_LimitTimeStart");
    EXPECT_EQ(tell(ProtectionNotice{0, 0, Time}), "PK_LimitTimeEnd");
    EXPECT_EQ(tell(ProtectionNotice{1, 1, ProtectionNotice::Reason(3)}), "");
    // Money splits by hundreds: 1234567 gives 123 gold, 45 silver and 67 bronze, with the 30 of
    // Exp in front.
    EXPECT_EQ(tell(DeathPenalty{.Exp = 30, .Money = 1'234'567}), "30 123 45 67");
    EXPECT_EQ(tell(KillNotice{u"Li", 50}), "Li 50");
    EXPECT_EQ(tell(StatusHitNotice{7}), "Frost");
    // The low 16 bits of 0x10007 are 7, so a number cut to 16 bits would wrongly find Frost.
    EXPECT_EQ(tell(StatusHitNotice{0x10007}), ""); // no status has that number
}
