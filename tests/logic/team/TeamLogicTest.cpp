/*
 * Feeds TeamLogic with records as a server would send them and checks the team, the applicants,
 * the names in view and the locks held while following. Requests go the other way into
 * AskedServer, whose TakeSent hands them out as raw bytes. Tell and TellTeam bring records in,
 * while Describe and CountBlocked turn the resulting state into something short to compare. The
 * last test replaces chosen records with random ones and checks what must hold after each.
 */
#include "core/message/GameSession.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/skill/SkillMgr.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/map/MapManager.h"
#include "platform/Text.h"
#include "tests/logic/AskedServer.h"
#include "tests/logic/team/TellTeam.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/TellGame.h"

#include <random>

namespace
{
constexpr uint32_t Hero = 600, Ann = 601, Bo = 602, Cy = 603, Di = 604, Ed = 605, Team = 7, OtherTeam = 8;

// Role ids differ from object ids, as they do on any server.
class TeamLogicTest : public ObjectsTest, private IPlayerNotices
{
protected:
    TeamLogicTest()
    {
        // The texts must be on disk before LoadAll reads them. With this template the team name
        // made for Hero is "Heros".
        const std::string texts = ClientConfig::Instance().GetLocalizationPath();
        Folder.Write(texts + "Text/Message.xml",
                     "<T><A name='Team_Name' string='{%PlayerName}s'/><A name='Team_Full' string='f'/>"
                     "<A name='Team_TeamerInSame' string='s'/></T>");
        MessageTextManager::Instance().LoadAll(texts);
        SetPlayerNotices(this);
        Objects.GetMainPlayer().SetRole({.Name = u"Hero"});
        // He has to be alive, since a tick that finds him without hit points ends the following.
        Objects.GetMainPlayer().Set(ObjectProperty::MaxHP, 1);
        Objects.GetMainPlayer().Set(ObjectProperty::HP, 1);
        GiveRole(Self, Hero);
        CurrentSession.Line = 1;
        Logic.SetUp();
    }
    ~TeamLogicTest() override
    {
        CurrentSession = {};
        // Release needs the object that Destroy takes away, so it comes first. The notices point
        // at this fixture and must be withdrawn before it is gone, and without the two Destroy
        // calls a team or map could carry over into the next test.
        Logic.Release();
        SetPlayerNotices(nullptr);
        TeamLogic::Destroy();
        MapManager::Destroy();
    }
    void ShowMessage(const std::u16string&, uint8_t, uint8_t, uint32_t) override { ++Told; }

    // The leading colons reach the free function; without them the name would find this member,
    // which takes no team id.
    static void TellTeam(uint32_t leader, const std::vector<ToldMember>& members) { ::TellTeam(Team, leader, members); }
    static void Tell(auto record) { TellGame(std::move(record)); }
    static TeamApplicant MakeApplicant(uint32_t role)
    {
        TeamApplicant applicant;
        applicant.Role = role;
        return applicant;
    }
    static void TellFollow(FollowNotice::State state) { Tell(FollowNotice{state}); }

    // "601* 600 602-": who leads, and who is away.
    std::string Describe() const
    {
        // Members are listed in the order TeamLogic keeps, so a leader who moves to the front or
        // an absent one who moves to the end shows up too.
        std::string all;
        for (const TeamMember& member : Logic.GetTeamInfo().Members)
        {
            all += (all.empty() ? "" : " ") + std::to_string(member.Role);
            all += member.Role == Logic.GetTeamInfo().Leader ? "*" : "";
            all += member.IsOnline() ? "" : "-";
        }
        return all;
    }
    // Counts the block lists that hold something, over the guarded actions and skill 5000. A list
    // with several keys counts once, so the sum tells which actions are barred and not how often.
    static size_t CountBlocked()
    {
        size_t blocked = !SkillMgr::Instance().GetSkillBlockList(5000).IsEmpty();
        for (size_t action = 0; action < size_t(GuardedAction::Count); ++action)
        {
            blocked += !BehaviorMutexRegistry::Instance().GetList(GuardedAction(action)).IsEmpty();
        }
        return blocked;
    }

    AskedServer Server;
    // Members are set up before the constructor's body runs, so SetUp there already works on the
    // new object.
    TeamLogic& Logic = TeamLogic::BeginAnew();
    int Told = 0;
};
}

TEST_F(TeamLogicTest, TheTeamIsWhatTheServerSaysWhateverItsOrder)
{
    const auto setLine = [](uint32_t role, uint8_t line) { Tell(TeamLineChange{role, line}); };
    // Result 51 adds a member to a team that exists and does nothing without one. Result 52 founds
    // the team, with the hero as its leader.
    const auto join = [](uint32_t role, TeamResult result) {
        Tell(TeamInvitationAnswer{Team, Hero, result, MakeMember({role})});
    };
    // The cases share one team and run in this order. Each expected text is what the case before
    // left, changed by one record, so none can be moved or taken out alone.
    const struct
    {
        const char* Name;
        std::function<void()> Act;
        const char* Expected;
    } cases[] = {
        {"a member before there is a team", [&] { join(Ann, 51); }, ""},
        {"a leader before there is a team", [] { Tell(TeamLeaderChanged{Ann}); }, ""},
        {"one twice, nobody, and too many",
         [] {
             // Role 0 and the second Bo are dropped. Hero, Bo, Ann, Cy and Di then fill the five
             // places, Ed finds none, and Ann moves to the front as leader.
             TellTeam(Ann, {{Hero}, {0}, {Bo}, {Bo}, {Ann}, {Cy}, {Di}, {Ed}});
         },
         "601* 600 602 603 604"},
        {"a sixth one", [&] { Tell(TeamApplicationAnswer{.Team = Team, .Applicant = MakeMember({Ed})}); },
         "601* 600 602 603 604"},
        {"the leader goes offline", [&] { setLine(Ann, 0); }, "600 602 603 604 601*-"},
        {"a stranger does", [&] { setLine(999, 0); }, "600 602 603 604 601*-"},
        {"he is back on another line", [&] { setLine(Ann, 3); }, "601* 600 602 603 604"},
        {"one leaves another team",
         [] {
             Tell(TeamMemberLeft{OtherTeam, Bo, 21});
         },
         "601* 600 602 603 604"},
        {"one leaves",
         [] {
             Tell(TeamMemberLeft{Team, Bo, 21});
         },
         "601* 600 603 604"},
        {"one is sent away",
         [] {
             Tell(TeamMemberKicked{Team, Cy});
         },
         "601* 600 604"},
        {"the leader leaves",
         [] {
             // The last id names the successor: Di takes the lead and the first place.
             Tell(TeamMemberLeft{Team, Ann, 22, Di});
         },
         "604* 600"},
        {"the player leads", [] { Tell(TeamLeaderChanged{Hero}); }, "600* 604"},
        {"one joins him", [&] { join(Bo, 51); }, "600* 604 602"},
        {"nobody leads", [] { Tell(TeamLeaderChanged{999}); }, "600 604 602"},
        {"the player is sent away",
         [] {
             Tell(TeamMemberKicked{Team, Hero});
         },
         ""},
        {"who was invited forms a team with him", [&] { join(Ann, 52); }, "600* 601"},
        {"a team without him is none of his",
         [] {
             // A list that leaves the hero out ends his own team; it is not kept as somebody
             // else's.
             TellTeam(Ann, {{Ann}, {Bo}});
         },
         ""},
        {"another one", [] { TellTeam(Hero, {{Hero}}); }, "600*"},
        {"it ends",
         [] {
             // No member is named here and the team id is 0, yet 24 ends the whole team.
             Tell(TeamMemberLeft{0, 0, 24});
         },
         ""},
    };
    for (const auto& [name, tell, expected] : cases)
    {
        tell();
        EXPECT_EQ(Describe(), expected) << name;
    }
    // Describe shows nothing once the members are gone, so a leader left behind would only be seen
    // here.
    EXPECT_EQ(Logic.GetTeamInfo().Leader, 0u);
}

// Each of these may reach him while he walks behind somebody, or is followed.
TEST_F(TeamLogicTest, WhoFollowsIsFreeAgainHoweverItEnds)
{
    // Some of these end the team and some only the following. The loop below therefore tells the
    // team anew before each one, and runs through them once for a hero who follows and once for
    // one who leads.
    const std::function<void()> ends[] = {
        [] { TellFollow(FollowNotice::State::Fails); },
        [] { TellFollow(FollowNotice::State::TooFar); },
        [] { TellFollow(FollowNotice::State::Ends); },
        [this] { Logic.StopFollow(); },
        [] {
            Tell(TeamMemberLeft{Team, Hero, 21});
        },
        [] {
            Tell(TeamMemberLeft{Team, Hero, 22});
        },
        [] {
            Tell(TeamMemberLeft{Team, 0, 24});
        },
        [] {
            Tell(TeamMemberKicked{Team, Hero});
        },
        [] { Tell(TeamPickModeChanged{.Given = 93}); },
        [] { TellTeam(Bo, {{Bo}}); },
        [this] { static_cast<IMapEvent&>(Logic).OnLineChanged(2); },
        [this]
        {
            // He is dead just long enough for the tick to notice; the rounds that come after need
            // him alive.
            GetMainPlayer().Set(ObjectProperty::HP, 0);
            Logic.SlowTick();
            GetMainPlayer().Set(ObjectProperty::HP, 1);
        },
        [this] { Logic.Release(); },
    };
    // Without a team the notice must take no lock, as there would be no following to end.
    TellFollow(FollowNotice::State::Begins);
    EXPECT_EQ(CountBlocked(), 0u) << "without a team";
    for (const uint32_t leader : {Ann, Hero})
    {
        for (const auto& end : ends)
        {
            TellTeam(leader, {{Ann}, {Hero}});
            TellFollow(FollowNotice::State::Begins);
            // A leader who is followed has 8 lists blocked. One who walks behind somebody has
            // three more.
            EXPECT_EQ(CountBlocked(), leader == Hero ? 8u : 11u);
            end();
            // Taking the loop variable by reference makes this difference the index of the end
            // that failed.
            EXPECT_EQ(CountBlocked(), 0u) << &end - ends;
            EXPECT_FALSE(Logic.IsFollowing());
        }
    }
    // A member who leads from now on keeps his own way.
    TellTeam(Ann, {{Ann}, {Hero}});
    TellFollow(FollowNotice::State::Begins);
    // The count falls from 11 to 8: the three locks of a follower go, while those he shares with a
    // leader stay.
    Tell(TeamLeaderChanged{Hero});
    EXPECT_EQ(CountBlocked(), 8u);
}

TEST_F(TeamLogicTest, OnlyTheLeaderDecidesAndOnlyAboutOthersOfHisTeam)
{
    // Tries each request of a leader, the first three on the hero himself, on Ann and on Bo, and
    // returns the identifiers of what was really sent. An empty text means that all were held
    // back.
    const auto askForAll = [this]
    {
        for (const uint32_t role : {Hero, Ann, Bo})
        {
            Logic.KickMember(role);
            Logic.TransferLeader(role);
            Logic.AcceptApplicant(role);
        }
        Logic.RenameTeam(std::u16string(40, u'x'));
        Logic.SetPickMode(TeamPick::Random);
        Logic.RequestFollow();
        Logic.ClearApplicants();
        std::string sent;
        for (const std::vector<std::byte>& record : Server.TakeSent())
        {
            const NetMessage message(record);
            sent += std::to_string(message.GetIdentifier()) + " ";
            // The hero's role stands right behind the four bytes of the head, but four bytes later
            // in 24413; 24427 has the team in that place.
            EXPECT_EQ(message.GetReader(message.GetIdentifier() == 24413 ? 8 : 4).Read<uint32_t>(),
                      message.GetIdentifier() == 24427 ? Team : Hero);
        }
        return sent;
    };
    EXPECT_EQ(askForAll(), "");
    TellTeam(Ann, {{Ann}, {Hero}});
    EXPECT_EQ(askForAll(), "");
    TellTeam(Hero, {{Ann}, {Hero}});
    Tell(TeamApplication{MakeApplicant(Bo), {}});
    // The same role applying again must not make a second entry.
    Tell(TeamApplication{MakeApplicant(Bo), {}});
    EXPECT_EQ(Logic.GetApplicants().size(), 1u);
    // Ann is the only other member, so she alone gives 24419 and 24417, and Bo as applicant gives
    // 24413. The four requests without a role follow in the order of the calls.
    EXPECT_EQ(askForAll(), "24419 24417 24413 24407 24423 24431 24427 ");
    EXPECT_TRUE(Logic.GetApplicants().empty());
    // The list was emptied above, so Bo has to apply again before his joining can remove him from
    // it.
    Tell(TeamApplication{MakeApplicant(Bo), {}});
    TellTeam(Hero, {{Ann}, {Hero}, {Bo}}); // the leader has invited him
    EXPECT_TRUE(Logic.GetApplicants().empty());
}

TEST_F(TeamLogicTest, WhoIsAskedToFollowAnswersWhoLeadsStill)
{
    // Byte 12 carries the answer, 1 or 0, and 'x' stands for nothing sent. The hero agrees each
    // time, so a 0 comes from TeamLogic itself.
    const auto answer = [this]
    {
        Logic.AnswerFollow(Ann, true);
        const auto sent = Server.TakeSent();
        return sent.empty() ? 'x' : char('0' + int(sent[0][12]));
    };
    TellTeam(Ann, {{Ann}, {Hero}});
    EXPECT_EQ(answer(), '1');
    const BehaviorMutexKey stall; // he has opened one meanwhile
    BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).Add(stall);
    EXPECT_EQ(answer(), '0');
    // The lock must be gone before the last question, so that the silence there comes from his
    // leading alone.
    BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).Remove(stall);
    Tell(TeamLeaderChanged{Hero});
    EXPECT_EQ(answer(), 'x');
}

TEST_F(TeamLogicTest, NobodyIsInvitedTwiceOrIntoAFullTeam)
{
    Logic.InvitePlayer(u"Hero");
    EXPECT_TRUE(Server.TakeSent().empty());
    Logic.InvitePlayer(u"A");
    const auto sent = Server.TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    ASSERT_EQ(sent[0].size(), 208u);
    const NetMessage message(sent[0]);
    const auto* invitation = message.As<TeamInvitation>();
    ASSERT_TRUE(invitation);
    EXPECT_EQ(invitation->Inviter, Hero);
    // He has no team yet, so the invitation carries the name made from the template.
    EXPECT_EQ(invitation->InviterName + u" " + invitation->InvitedName + u" " + invitation->TeamName, u"Hero A Heros");

    Logic.AnswerInvite(*invitation, false);
    const auto answer = Server.TakeSent();
    ASSERT_EQ(answer.size(), 1u);
    EXPECT_EQ(answer[0][4], std::byte(2));
    // The answer is the invitation sent back. Only the head and byte 4 may differ, and byte 4 is 2
    // for a refusal.
    EXPECT_TRUE(std::equal(answer[0].begin() + 5, answer[0].end(), sent[0].begin() + 5));

    TellTeam(Hero, {{Ann}, {Hero}});
    Logic.InvitePlayer(u"A");
    // Five members fill the team, so this invitation is held back for want of room.
    TellTeam(Hero, {{Ann}, {Hero}, {Bo}, {Cy}, {Di}});
    Logic.InvitePlayer(u"E");
    EXPECT_TRUE(Server.TakeSent().empty());
    EXPECT_EQ(Told, 2);
}

TEST_F(TeamLogicTest, WhoAppliesSaysWhoHeIs)
{
    // The four numbers all differ, so two fields that changed places would be noticed.
    Objects.GetMainPlayer().SetRole({.Name = u"Hero", .Level = 5, .Look = {.Sex = 1, .Race = 2, .Job = 4}});
    Logic.ApplyToJoin(u"Ann");
    const auto sent = Server.TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    const NetMessage message(sent[0]);
    const auto* application = message.As<TeamApplication>();
    ASSERT_TRUE(application);
    const TeamApplicant& who = application->Applicant;
    EXPECT_EQ(who.Role, Hero);
    EXPECT_EQ((std::array{who.Look.Sex, who.Look.Race, who.Look.Job, who.Level}), (std::array<uint8_t, 4>{1, 2, 4, 5}));
    // The name of the one he applies to lies outside the applicant, so it is read straight from
    // offset 88.
    EXPECT_EQ(who.Name + u" " + message.GetReader(88).ReadText16(32), u"Hero Ann");
}

// The names over the heads and the list of who is near say the same.
TEST_F(TeamLogicTest, PlayersInViewShowTheirTeams)
{
    const auto announce = [](uint32_t role, uint32_t leader) { Tell(NearbyTeam{leader, role, u"Cranes"}); };
    const auto getName = [this](uint32_t object)
    {
        // The clock moves on by the pause between two refreshes, so that the tick renews the names
        // before one is read.
        Clock::Advance(PlayerObject::GroupNamesPause);
        Logic.SlowTick();
        return WideToUtf8(Objects.FindProxyPlayer(object)->TeamName);
    };
    // The notice goes by role id and has to be kept until an object with that role appears.
    announce(Ann, Bo); // before he comes into view
    BringPlayer(Lin, Ann);
    BringPlayer(Han, Bo);
    announce(Bo, Bo);
    EXPECT_EQ(getName(Lin) + getName(Han), "CranesCranes");
    EXPECT_FALSE(Logic.FindTeamOf(Ann)->IsLeader);
    EXPECT_TRUE(Logic.FindTeamOf(Bo)->IsLeader);
    // Though this is not the hero's team, the record still takes Ann off the list of those near.
    Tell(TeamMemberLeft{OtherTeam, Ann, 21});
    EXPECT_EQ(getName(Lin), "");
    TellTeam(Hero, {{Hero}, {Ann}});
    Tell(TeamRenamed{.Name = u"O"});
    // Ann is now in the hero's team and shows its new name, while Bo keeps the one announced for
    // him.
    EXPECT_EQ(getName(Lin) + getName(Han), "OCranes");
    EXPECT_EQ(WideToUtf8(GetMainPlayer().TeamName), "O");
    // The hero himself is not counted. Ann stays a member after she is taken away, but she is no
    // longer near.
    EXPECT_EQ(Logic.CountNearMembers(), 1u);
    TakeAway(Lin);
    EXPECT_EQ(Logic.CountNearMembers(), 0u);
}

// Listeners ask and leave in the middle of it.
TEST_F(TeamLogicTest, NoServerLeavesThePlayerInATeamOrALockThatHeCannotLeave)
{
    // The seed comes from GoogleTest, so a run that fails can be repeated with the same seed.
    std::mt19937 random(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
    const auto any = [&](std::initializer_list<uint32_t> values) { return values.begin()[random() % values.size()]; };
    struct Listener final : ITeamUI
    {
        void OnTeamChanged() override
        {
            // Each seventh call goes back into TeamLogic while it is still telling its listeners.
            // StopFollow may lead here again, so Depth keeps the nesting to three.
            if (Depth < 3 && ++Calls % 7 == 0)
            {
                ++Depth;
                TeamLogic::Instance().StopFollow();
                --Depth;
            }
        }
        int Calls = 0, Depth = 0;
    } listener;
    Logic.AddListener(&listener);
    int followed = 0;
    for (int i = 0; i < 20'000; ++i)
    {
        // Half of the picks are 140 bytes. The last choice gives 4 to 143, which includes records
        // cut short and lengths that are no multiple of four.
        const size_t size = any({140, 140, 140, 208, 700, 4 + uint32_t(random() % 140)});
        std::vector<std::byte> bytes(size);
        for (size_t start = 4; start + 4 <= size; start += 4)
        {
            // Ids the team knows and numbers from 21 to 95 fill the fields, so that many records
            // get past the first checks. Pure noise would seldom change anything.
            const uint32_t value = any({0, 1, 2, Team, Hero, Hero, Ann, Bo, Cy, 21 + uint32_t(random() % 75)});
            std::memcpy(&bytes[start], &value, sizeof value);
        }
        // The head holds the size and then the identifier, here from 24400 to 24434.
        const uint16_t head[] = {uint16_t(size), uint16_t(24400 + random() % 35)};
        std::memcpy(bytes.data(), head, sizeof head);
        // About two rounds in ten bring a proper team or the start of following, without which the
        // random records would rarely meet a state worth breaking.
        switch (random() % 10)
        {
        case 0: TellTeam(any({Hero, Ann, Bo}), {{Hero}, {Ann}}); break;
        case 1: TellFollow(FollowNotice::State::Begins); break;
        default: Send(bytes); break;
        }
        Logic.SlowTick();

        const std::vector<TeamMember>& members = Logic.GetTeamInfo().Members;
        // Having a team and being in its list must be the same thing, or the hero would be held in
        // a team he is no part of.
        ASSERT_EQ(Logic.HasTeam(), Logic.FindMember(Hero) != nullptr) << head[1];
        ASSERT_LE(members.size(), TeamInfo::MostMembers);
        for (const TeamMember& member : members)
        {
            ASSERT_EQ(std::ranges::count(members, member.Role, &TeamMember::Role), 1);
        }
        // Locks exist exactly while he follows or is followed: one left over would bar him for
        // good, one too few would let him act.
        ASSERT_EQ(CountBlocked() != 0, Logic.IsFollowing());
        ASSERT_TRUE(Logic.HasTeam() || !Logic.IsFollowing()) << head[1];
        followed += Logic.IsFollowing();
    }
    // Shows that the checks above met real following, in more than 1000 of the 20,000 rounds.
    EXPECT_GT(followed, 1000);
    // The listener lives on this function's stack and TeamLogic outlives it, so the pointer must
    // be taken back here.
    Logic.RemoveListener(&listener);
}
