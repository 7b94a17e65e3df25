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
        Folder.Write(
            ClientConfig::Instance().GetLocalizationPath() + "Settings/Sys/PKSysCfg.xml",
            R"(<PKSys><PK PK="0"/><PK PK="100" Color="1" AutoRelive="1"/><PK PK="500" Color="2" MapID="7"/></PKSys>)");
        GiveRole(Self, Hero);
        Rules.SetUp();
    }

    static void JoinTeamAndGuild()
    {
        TeamLogic::BeginAnew().SetUp();
        TellTeam(1, Hero, {{Hero}, {TeamMateRole}});
        ConsortiaManager::BeginAnew().SetUp();
        PracticeRecord guild(24607);
        guild.At(8).Write(uint32_t(1));
        guild.At(13).Write(GuildMateRole);
        MessageSubject::Instance().SetMessage(NetMessage(guild.Finish(13 + 94)));
    }

    template <typename Kind>
    Kind& Place(uint32_t id, GameObjectType type = Kind::ClassType)
    {
        Kind& object = *Objects.Obtain<Kind>(id, type);
        object.Set(ObjectProperty::MaxHP, 1);
        object.Set(ObjectProperty::HP, 1);
        return object;
    }

    template <typename Number>
    static void Tell(uint16_t identifier, uint32_t object, Number value)
    {
        PracticeRecord record(identifier);
        record.At(4).Write(object);
        record.At(8).Write(value);
        MessageSubject::Instance().SetMessage(NetMessage(record.Finish()));
    }
    static void TellMode(uint32_t object, PKMode mode) { Tell(27204, object, uint8_t(mode)); }
    static void TellProtection(uint8_t valid, uint8_t on, uint8_t reason)
    {
        PracticeRecord record(27202);
        record.At(4).Write(valid);
        record.At(5).Write(on);
        record.At(6).Write(reason);
        MessageSubject::Instance().SetMessage(NetMessage(record.Finish()));
    }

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
    const std::vector all{Stranger, TeamMate, GuildMate, Flagged, Yellow, Red, Dead},
        living(all.begin(), all.end() - 1);
    struct
    {
        PKMode Mode;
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
            Objects.RemoveObject(Other);
            auto& other = Place<ProxyPlayer>(Other);
            ByteReader nothing({});
            PlayerArrival arrival(nothing);
            arrival.MaxHP = 1;
            arrival.RoleId = who == TeamMate ? TeamMateRole : who == GuildMate ? GuildMateRole : StrangerRole;
            other.Arrive(arrival);
            Tell(27206, Other, uint8_t(who == Flagged));
            Tell(27205, Other, uint16_t(who == Yellow ? 499 : who == Red ? 500 : 99));
            other.Set(ObjectProperty::HP, who != Dead);
            const bool isFoe = std::ranges::find(foes, who) != foes.end();
            EXPECT_EQ(CanAttack(other), isFoe) << "mode " << int(mode) << ", " << int(who);
            for (uint8_t reason : {1, 2, 4})
            {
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
        ByteReader nothing({});
        PetArrival arrival(nothing);
        arrival.HP = arrival.MaxHP = 1;
        auto& pet = Place<ProxyPet>(6);
        pet.Arrive(arrival);
        EXPECT_FALSE(CanAttack(pet));
        arrival.OwnerId = Other;
        pet.Arrive(arrival);
        const GameObject& owner = Place<ProxyPlayer>(Other);
        Tell(27206, Other, uint8_t(1));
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
        bool Protects;
    } const cases[] = {{0, 1, 1, false}, {0, 1, 2, true}, {0, 1, 4, false}, {1, 1, 3, false}, {1, 2, 1, false}};
    for (const auto& [valid, on, reason, protects] : cases)
    {
        TellProtection(valid, on, reason);
        EXPECT_EQ(CanAttack(other), !protects) << int(valid) << int(on) << int(reason);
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
        uint32_t Color;
    } const cases[] = {
        {PKMode::Peace, 0, 0, 0xFF00FF00},  {PKMode::Peace, 100, 0, 0xFFFFFF00}, {PKMode::Peace, 9999, 0, 0xFFFF0000},
        {PKMode::Global, 0, 0, 0xFFFFFFFF}, {PKMode::Global, 0, 1, 0xFFFF0000},
    };
    for (const auto& [mode, value, flag, color] : cases)
    {
        TellMode(Self, mode);
        Tell(27205, Other, value);
        Tell(27206, Other, flag);
        EXPECT_EQ(Rules.GetNameColor(other), color) << int(mode) << ", " << value << ", " << int(flag);
    }
    EXPECT_EQ(Rules.GetNameColor(Objects.GetMainPlayer()), 0xFF00FF00);
    EXPECT_EQ(Rules.GetNameColor(Place<Monster>(3)), 0u);
}

TEST_F(PKSysLogicTest, WithoutItsTableAllAreHarmless)
{
    Tell(27205, Self, uint16_t(100));
    EXPECT_TRUE(Rules.IsAutoReliveAllowed());
    std::filesystem::remove_all("Localization");
    Rules.SetUp();
    EXPECT_FALSE(Rules.IsAutoReliveAllowed());
    EXPECT_EQ(Rules.GetNameColor(Objects.GetMainPlayer()), 0xFF00FF00);
}

TEST_F(PKSysLogicTest, ThePlayerReadsWhatTheRulesDoToHim)
{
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
        texts += Format("<A name='%s' string='%s'/>", key, key);
    }
    const ClientConfig& config = ClientConfig::Instance();
    Folder.Write(config.GetLocalizationPath() + "Text/Message.xml", "<T>" + texts + "</T>");
    MessageTextManager::Instance().LoadAll(config.GetLocalizationPath());
    Folder.Write(config.GetSysSettingsPath() + "Status.xml",
                 R"(<T><Statuses><Status ID="7" Name="Frost"><OverlapEffect/></Status></Statuses></T>)");
    StatusConfig::Destroy();
    StatusConfig::BeginAnew();

    struct Case
    {
        uint16_t Record;
        std::vector<uint8_t> Bytes; // behind the header
        const char* Text;
    };
    std::vector<uint8_t> kill(68);
    kill[0] = 'L', kill[2] = 'i', kill[64] = 50;
    const Case cases[] = {
        {27201, {8, 1}, "now guild"},
        {27201, {3, 1}, "now "},
        {27201, {8, 2}, "PK_ChangeModeFailedByMap"},
        {27201, {8, 3}, "PK_ChangeModeFailedByTime"},
        {27201, {8, 4}, "PK_ChangeModeFailedByRegion"},
        {27201, {8, 5}, ""},
        {27202, {1, 1, 1}, "PK_EnterSafeMap"},
        {27202, {1, 0, 1}, "PK_LeaveSafeMap"},
        {27202, {1, 1, 4}, "PK_EnterSafeRegion"},
        {27202, {1, 0, 4}, "PK_LeaveSafeRegion"},
        {27202, {0, 1, 2}, "PK_LimitTimeStart"},
        {27202, {0, 0, 2}, "PK_LimitTimeEnd"},
        {27202, {1, 1, 3}, ""},
        {27207, {30, 0, 0, 0, 0x87, 0xD6, 0x12, 0}, "30 123 45 67"}, // 1,234,567 of the smallest coin
        {27208, kill, "Li 50"},
        {27209, {7, 0, 0, 0}, "Frost"},
        {27209, {7, 0, 1, 0}, ""}, // no status has that number
    };
    for (const auto& [identifier, bytes, text] : cases)
    {
        reader.Read.clear();
        PracticeRecord record(identifier);
        ByteWriter& body = record.At(4);
        std::ranges::for_each(bytes, [&](uint8_t byte) { body.Write(byte); });
        MessageSubject::Instance().SetMessage(NetMessage(record.Finish()));
        EXPECT_EQ(reader.Read, text) << identifier;
    }
}
