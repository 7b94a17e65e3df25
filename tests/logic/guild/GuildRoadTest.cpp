/*
 * Plays the life of guilds and alliances through the running game, with people of the practice
 * world as partners. A request is sent, the game plays on until the client's own picture of guilds
 * shows the outcome, and then the details are checked, since answers come later than requests. The
 * three tests lead from founding a guild to its end, from one guild to another across maps and
 * lines, and through the questions that others put to a guild's master. Some records are handed
 * straight to the client to bring about a state quickly.
 */
#include "core/message/MessageBox.h"
#include "logic/chat/ChatLogic.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "platform/VirtualKeys.h"
#include "practice/server/People.h"
#include "session/ChangeLineLogic.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/ServiceGame.h"

namespace
{
// Member lists go by role, while heads are looked up by the player's object number, so the same
// Lin is LinRole in one call and MeadowPeople::Lin in another.
constexpr uint32_t LinRole = MeadowPeople::Lin + 600'000;
constexpr int32_t Shown = PlayerObject::GroupNamesPause + 100; // until then, his guild stands over each head
constexpr uint32_t Willows = 501, SnowGate = 502, Harbour = 801;

class GuildRoadTest : public SteppingScreen, public ServiceGame
{
protected:
    static std::u16string ReadHead(uint32_t player)
    {
        // The player has to be in sight, for the result of Find is used at once.
        return GameObjectManager::Instance().Find<PlayerObject>(player)->GuildName;
    }
    void PlayUntilIn(uint32_t guild)
    {
        // The guild's number alone is not enough: members come in a list of their own, and the
        // tests read the chairman right after this wait.
        PlayUntil([=] { return GetGuild().GetId() == guild && !GetGuild().GetMemberTable().empty(); });
        PlayFor(Shown);
    }
    void PlayUntilDuty(uint32_t member, ConsortiaDuty duty)
    {
        PlayUntil(
            [=]
            {
                // Somebody who is not in the list counts as None, so waiting for None means
                // waiting until the member has left.
                const ConsortiaMember* found = GetGuild().FindMember(member);
                return (found ? found->Duty : ConsortiaDuty::None) == duty;
            });
        PlayFor(Shown);
    }

    // At once.
    static void StandEmbassy()
    {
        // This comes before each CreateUnion here, since the right to found an alliance hangs on
        // the level of the embassy.
        TellGame(BuildingLevels{.Guild = GetGuild().GetId(), .Entries = {{{BuildingKind::Embassy}, 2}}});
    }
    // She asks for whatever there is to do about guilds.
    void AgreeWithLin()
    {
        // Her question depends on how things stand. Without a guild the hero joins Willows; as a
        // master he first takes her in, then his guild enters Harbour, and once he leads an
        // alliance of his own, Willows enters that.
        PlayFor(5000); // nobody may say one thing after the other
        ChatLogic::Instance().Send({.Channel = ChatChannel::Local, .Text = u"guild"});
        // Enter is an answer only while the question is open, so the key waits for the box.
        PlayUntil([] { return GetMessageBox().IsVisible(); });
        PressKey(VK_RETURN);
    }

    ConsortiaManager& Guilds = ConsortiaManager::Instance();
    const UnionManager& Unions = UnionManager::Instance();
};
}

TEST_F(GuildRoadTest, AGuildIsFoundedGrowsAndEnds)
{
    GrowUp();
    GoToNpc(Keeper, MeadowPlaces::Keeper);
    Choose(Keeper, 0, Guilds);
    Type(u"Cats");
    PressKey(VK_RETURN);
    PlayUntil([] { return GetGuild().May(ConsortiaAction::FoundUnion); });
    PlayFor(Shown);
    EXPECT_EQ(GetHero().GuildName, u"Cats");
    const uint32_t own = GetGuild().GetId();

    ASSERT_TRUE(Guilds.InviteMember(u"Lin"));
    PlayUntilDuty(LinRole, ConsortiaDuty::Member);
    EXPECT_EQ(ReadHead(MeadowPeople::Lin), u"Cats");
    GetGuild().SetDuty(LinRole, ConsortiaDuty::ViceChairman);
    PlayUntilDuty(LinRole, ConsortiaDuty::ViceChairman);
    GetGuild().KickMember(LinRole);
    PlayUntilDuty(LinRole, ConsortiaDuty::None);
    EXPECT_EQ(ReadHead(MeadowPeople::Lin), u"");
    // Mei stands by with another guild, whose name must survive the change on Lin's head.
    EXPECT_EQ(ReadHead(MeadowPeople::Mei), u"Willow Guard");

    StandEmbassy();
    ASSERT_TRUE(Unions.CreateUnion(u"Coast", Keeper));
    PlayUntil([] { return GetGuild().GetUnion() != 0; });
    // The number is kept because GetUnion falls back to 0 on leaving, while the last wait still
    // has to look for this alliance.
    const uint32_t coast = GetGuild().GetUnion();
    const auto isAlly = [=, this] { return Guilds.FindConsortia(Willows)->Union == coast; };
    ASSERT_TRUE(Unions.InviteConsortia(Willows));
    PlayUntil(isAlly);
    Unions.KickConsortia(Willows);
    PlayUntil([=] { return !isAlly(); });
    // Willows is out already, so the alliance loses its last guild here and has to vanish.
    // Harbour, which has others in it, outlives the same step in the last test.
    Unions.QuitUnion();
    PlayUntil([=, this] { return !Unions.FindUnion(coast); });

    GetGuild().QuitConsortia();
    // He was the last member, so the guild itself must go from the list, not just his place in it.
    PlayUntil([=, this] { return !GetGuild().HasConsortia() && !Guilds.FindConsortia(own); });
    PlayFor(Shown);
    EXPECT_EQ(GetHero().GuildName, u"");
}

TEST_F(GuildRoadTest, ThePlayerGoesFromGuildToGuild)
{
    AgreeWithLin();
    PlayUntilIn(Willows);
    constexpr uint32_t other = 700; // in none of the lists that come on each map
    ConsortiaMember member;
    member.Role = other;
    TellGame(ConsortiaMemberList{Willows, {member}});
    // The first round changes the map, the second the line. Both times a false merit is planted in
    // the chairman's entry, and its disappearance shows that a fresh member list has come.
    for (const bool isLine : {false, true})
    {
        constexpr uint32_t merit = 123'456;
        TellGame(ConsortiaMemberChange{Willows, GetGuild().GetChairman()->Role, ConsortiaMemberChange::What::Merit,
                                       merit}); // until the next list
        ASSERT_EQ(GetGuild().GetChairman()->Merit, merit);
        // Both arms of the conditional must be void, hence the cast of whatever RequestChangeLine
        // gives.
        isLine ? void(ChangeLineLogic::Instance().RequestChangeLine(2)) : GoTo(MeadowPlaces::Pier);
        PlayUntil([=] { return GetGuild().GetChairman()->Merit != merit; });
        EXPECT_TRUE(GetGuild().FindMember(other)) << "nobody has said that he has left";
        // The planted member is still among the three, so a new list updates the entries it names
        // and does not replace the table.
        EXPECT_EQ(GetGuild().GetMemberTable().size(), 3u);
    }

    GetGuild().QuitConsortia();
    PlayUntil([] { return !GetGuild().HasConsortia(); });
    ASSERT_TRUE(Guilds.ApplyToJoin(SnowGate));
    PlayUntilIn(SnowGate);
    // Both guilds are still known: Willows did not end when he left it, unlike a guild that loses
    // its last member.
    EXPECT_EQ(Guilds.CollectConsortias().size(), 2u);
    EXPECT_EQ(ReadHead(GetHero().GetId()), GetGuild().GetName());
    EXPECT_EQ(GetGuild().GetChairman()->Name, u"Ines");
    GetGuild().QuitConsortia();
    PlayUntil([] { return !GetGuild().HasConsortia(); });
}

TEST_F(GuildRoadTest, OthersAskTheMasterOfAGuild)
{
    GrowUp();
    // The guild is founded by a direct call here; the talk with the keeper belongs to the first
    // test.
    ASSERT_TRUE(Guilds.CreateConsortia(u"Cats", Keeper));
    PlayUntil([] { return GetGuild().May(ConsortiaAction::FoundUnion); });
    AgreeWithLin();
    PlayUntilDuty(LinRole, ConsortiaDuty::Member);

    AgreeWithLin();
    PlayUntil([] { return GetGuild().GetUnion() == Harbour; });
    Unions.QuitUnion();
    PlayUntil([] { return GetGuild().GetUnion() == 0; });
    EXPECT_TRUE(Unions.FindUnion(Harbour)) << "others are still in it";

    StandEmbassy();
    ASSERT_TRUE(Unions.CreateUnion(u"Coast", Keeper));
    // Without this wait the last one could hold at once, with two guilds whose alliance is 0 in
    // both.
    PlayUntil([] { return GetGuild().GetUnion() != 0; });
    AgreeWithLin();
    PlayUntil([this] { return Guilds.FindConsortia(Willows)->Union == GetGuild().GetUnion(); });
}
