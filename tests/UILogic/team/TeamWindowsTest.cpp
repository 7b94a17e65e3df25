/*
 * Plays the team windows as a user would, with chat, keys and clicks, and checks the widgets,
 * TeamLogic and what reaches the test server. FollowLin goes through chat with another character,
 * while other tests hand finished messages straight to the game with TellGame or TellTeam and so
 * can set up teams and requests at will. Results take a few frames to show, so most steps are
 * followed by PlayFor or PlayUntil before anything is read.
 */
#include "core/message/MessageBox.h"
#include "core/message/MessageSubject.h"
#include "gui/widget/GUITabBar.h"
#include "logic/chat/ChatLogic.h"
#include "logic/social/RelationManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/status/PreattackModeManager.h"
#include "platform/VirtualKeys.h"
#include "practice/server/People.h"
#include "tests/logic/team/TellTeam.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/ServiceGame.h"

#include <glm/geometric.hpp>

namespace
{
constexpr int32_t TeamButton = 442054, Tabs = 510002, KickButton = 510021, LeaveButton = 510023, TeamName = 510026,
                  RenameButton = 510027, FollowButton = 510036, AloneButton = 510037, AcceptButton = 510060,
                  ApplicantList = 510062, FirstName = 512010, NewName = 512051;
// FirstFrame, FrameName, FrameMark and FrameFace belong to the first frame; the test adds 0 to 3
// to reach the others.
constexpr int32_t FirstFrame = 520001, FrameLife = 520020, FrameMana = 520040, FrameName = 520050, FrameMark = 520060,
                  FrameFace = 520100, OwnMark = 430011;
constexpr uint32_t Lin = 604'001, Mei = 604'002;

class TeamWindowsTest : public SteppingScreen, public ServiceGame
{
protected:
    static const TeamLogic& GetTeam() { return TeamLogic::Instance(); }
    static bool IsAsked() { return GetMessageBox().IsVisible(); }

    // Waits for a message box to be up, so no earlier box may still be open, or the wait would end
    // before her reply.
    void SayToLin(const std::u16string& text)
    {
        ChatLogic::Instance().Send({.Channel = ChatChannel::Local, .Text = text});
        PlayUntil(IsAsked);
    }
    // Joins the team first and follows second, both times by accepting a question with Return.
    // Afterwards the hero is a member and IsFollowing holds.
    void FollowLin()
    {
        SayToLin(u"team");
        PressKey(VK_RETURN);
        PlayUntil([] { return GetTeam().HasTeam(); });
        PlayFor(1000);
        SayToLin(u"follow");
        PressKey(VK_RETURN);
        PlayUntil([] { return GetTeam().IsFollowing(); });
    }

    static void Invite(uint32_t role, const std::u16string& name)
    {
        TellGame(TeamInvitation{.Inviter = role, .InviterName = name, .TeamName = u"Owls"});
    }
    // What those have heard who invited the player, as "role answer;". They live in this game alone.
    void ListenToAnswers()
    {
        Server.SetKnownIds({});
        Server.On(TeamInvitation::Identifier,
                  [this](const NetMessage& message)
                  {
                      const auto* answer = message.As<TeamInvitation>();
                      // Inviter 2 with the answer 2 becomes "2 2;". The tests get 1 after Return
                      // and 2 after Escape or a refusal without a question.
                      Answers += Format("%u %u;", answer->Inviter, unsigned(answer->Given));
                  });
    }
    // Gives the answers time to arrive and then empties the string, so that a check sees just what
    // came since the last one. The pause lasts until the result is made, because the server's
    // handler appends to the same string.
    std::string TakeAnswers()
    {
        PlayFor(200);
        const auto pause = Server.Pause();
        return std::exchange(Answers, {});
    }

    static void Apply(uint32_t role, const std::u16string& name)
    {
        TeamApplicant applicant;
        applicant.Role = role;
        applicant.Name = name;
        TellGame(TeamApplication{applicant, {}});
    }

    std::string Answers;
};
}

TEST_F(TeamWindowsTest, EachInvitationHasItsOwnAnswer)
{
    ListenToAnswers();
    Invite(1, u"Ann");
    Invite(2, u"Bo"); // while the player reads the first one
    Invite(1, u"Ann");
    // Bo is turned down at once because a question is open. Ann's second invitation adds no answer
    // of its own; her single answer comes with Return.
    EXPECT_EQ(TakeAnswers(), "2 2;");
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeAnswers(), "1 1;");

    // Bo's first refusal came without a question, so now the player is asked. Escape is
    // remembered: the next invitation is refused unasked, and the changed name shows that the role
    // is what counts.
    Invite(2, u"Bo");
    PressKey(VK_ESCAPE);
    EXPECT_EQ(TakeAnswers(), "2 2;");
    Invite(2, u"Bob"); // he does not give up, whatever he calls himself
    EXPECT_FALSE(IsAsked());
    EXPECT_EQ(TakeAnswers(), "2 2;");

    PreattackModeManager::Instance().Begin(GetHero().GetId());
    Invite(3, u"Cy");
    EXPECT_FALSE(IsAsked());
    EXPECT_EQ(TakeAnswers(), "3 2;");
    // Cy is asked about after this wait, so a refusal given in that mode is not remembered as one
    // by Escape is.
    PlayFor(7000);
    // Drops the earlier texts, so that the check below reads the new question.
    TakeTold();
    Invite(3, u"{%TeamName}");
    EXPECT_TRUE(IsAsked());
    EXPECT_TRUE(TakeTold().starts_with(u"{%TeamName} ")) << "a name is no placeholder";
}

TEST_F(TeamWindowsTest, ThePlayerWalksBehindTheLeaderUntilHeWalksAlone)
{
    FollowLin();
    const PlayerObject& lin = *GetTeam().FindMemberObject(Lin);
    const auto isNear = [&] { return GetGroundDistance(GetHero(), lin) < 5; };
    PlayUntil(isNear);
    const glm::vec2 start = GetHero().GetGroundPosition();
    float farthest = 0;
    int stood = 0;
    for (int frame = 0; frame < 1000; ++frame)
    {
        const glm::vec2 place = GetHero().GetGroundPosition();
        PlayFor(FrameTime);
        IsAsked() ? PressKey(VK_ESCAPE) : void(); // she would like to trade with whoever comes near
        // Counts the frames in which he has not moved at all; fewer than 60 of the 1000 may be
        // such.
        stood += GetHero().GetGroundPosition() == place;
        farthest = std::max(farthest, glm::distance(start, place));
        // One more than the distance at which the loop starts, which leaves some slack while Lin
        // moves on.
        ASSERT_LT(GetGroundDistance(GetHero(), lin), 6) << frame;
    }
    // Without this, two who stand still side by side would pass the check of the distance.
    EXPECT_GT(farthest, 10);
    EXPECT_LT(stood, 60) << "he stops and goes";
    // While he follows, his own walk is refused. The same call succeeds after the click on
    // AloneButton.
    EXPECT_FALSE(ObjectWalk::Instance().WalkTo(start));

    Click(Widget(TeamButton));
    PlayFor(100);
    Click(Widget(AloneButton));
    EXPECT_TRUE(ObjectWalk::Instance().WalkTo(start));
    PlayFor(100);
    EXPECT_TRUE(Widget(FollowButton).IsOnScreen());
    EXPECT_FALSE(Widget(FollowButton).IsEnable()); // she leads
}

TEST_F(TeamWindowsTest, WhoComesBackHasHisTeamAndIsFree)
{
    FollowLin();
    ReturnToWorld();
    // Membership outlasts the return but following does not, so both the arrival and the team are
    // awaited before the state is checked.
    PlayUntil([] { return HasArrived() && GetTeam().HasTeam(); });
    EXPECT_FALSE(GetTeam().IsFollowing());
    EXPECT_TRUE(ObjectWalk::Instance().WalkTo(GetHero().GetGroundPosition() + glm::vec2(3, 0)));
}

TEST_F(TeamWindowsTest, TheLeaderDecidesAboutWhomHeHasChosen)
{
    TeamLogic::Instance().CreateTeam();
    PlayUntil([] { return GetTeam().IsLeader(); });
    Click(Widget(TeamButton));
    PlayFor(100);
    Click(*UI::As<UI::GUITabBar>(&Widget(Tabs))->GetTabButton(2));
    // Mei applies first, so Lin gets row 1 of the list.
    Apply(Mei, u"Mei");
    Apply(Lin, u"Lin");
    PlayFor(100);
    auto& list = *UI::As<UI::GUIListBox>(&Widget(ApplicantList));
    EXPECT_FALSE(Widget(AcceptButton).IsEnable()); // nobody is chosen
    Click(*list.GetListItem(1));
    TeamMember mei;
    mei.Role = Mei;
    // Takes Mei's row away, which moves Lin from row 1 to row 0. The choice has to stay with Lin
    // and not with the row, or the click below would not accept her.
    TellGame(TeamApplicationAnswer{.Given = 44, .Applicant = mei}); // she has found another team
    Click(Widget(AcceptButton));
    PlayUntil([] { return GetTeam().FindMember(Lin); });
    PlayFor(100);
    EXPECT_FALSE(GetTeam().FindMember(Mei));
    EXPECT_EQ(list.GetListItem(0), nullptr);

    Click(*UI::As<UI::GUITabBar>(&Widget(Tabs))->GetTabButton(0));
    PlayFor(100);
    Click(Widget(RenameButton));
    PlayFor(100);
    Widget(NewName).SetText(u"Owls");
    PressKey(VK_RETURN);
    PlayUntil([this] { return Read(TeamName) == u"Owls"; });

    EXPECT_FALSE(Widget(KickButton).IsEnable()); // himself
    // Kicking acts on the chosen member: for the leader himself the button is off, and after this
    // click it removes Lin.
    Click(Widget(510030));
    PlayFor(100);
    Click(Widget(KickButton));
    PlayUntil([] { return !GetTeam().FindMember(Lin); });
    Click(Widget(LeaveButton));
    PlayUntil([] { return !GetTeam().HasTeam(); });
    PlayFor(100);
    EXPECT_EQ(Read(FirstName), u"");
}

TEST_F(TeamWindowsTest, ANewNameIsForTheTeamThatHeHasSeen)
{
    bool isSent = false;
    Server.On(24407, [&](const NetMessage&) { isSent = true; });
    const uint32_t self = GetHero().GetRoleId();
    // The name is typed while team 1 is shown, and team 2 takes its place before Return. A name
    // meant for the old team must not be sent for the new one.
    TellTeam(1, self, {{self}});
    Click(Widget(TeamButton));
    PlayFor(100);
    Click(Widget(RenameButton));
    Widget(NewName).SetText(u"Owls");
    TellTeam(2, self, {{self}});
    PressKey(VK_RETURN);
    PlayFor(200);
    // Holds the server while isSent is read, since its handler writes it.
    const auto pause = Server.Pause();
    EXPECT_FALSE(isSent);
}

// One of them on this line, one on another, one in a place of his own, one away.
TEST_F(TeamWindowsTest, FramesTellWhereTheOthersAre)
{
    // Writes a frame as its name, a * for the leader and what it says of the place, and stops at
    // the first hidden frame.
    const auto read = [this]
    {
        PlayFor(100);
        std::u16string all;
        for (int32_t i = 0; i < 4 && Widget(FirstFrame + i).IsVisible(); ++i)
        {
            all +=
                Read(FrameName + i) + (Widget(FrameMark + i).IsVisible() ? u"* " : u" ") + Read(FrameFace + i) + u";";
        }
        return all;
    };
    const uint32_t self = GetHero().GetRoleId();
    TellTeam(1, 12, {{11, 0}, {Lin, 1}, {self, 1}, {12, 3}, {13, 50}});
    EXPECT_EQ(read(), u"B* Line 3;A ;C Far away;A Not here;");
    EXPECT_FALSE(Widget(OwnMark).IsVisible());
    TellTeam(1, self, {{Lin, 1}, {self, 1}});
    EXPECT_EQ(read(), u"A ;");
    EXPECT_TRUE(Widget(OwnMark).IsVisible());

    Click(Widget(FirstFrame));
    GameObject* chosen = TargetGameObjectManager::Instance().GetTargetObject();
    ASSERT_TRUE(chosen);
    EXPECT_EQ(chosen->GetName(), u"Lin");
    // The cast relies on the target being Lin, who is a player. Her frame follows the life of this
    // object, so 0 is enough to show her as dead.
    static_cast<PlayerObject*>(chosen)->Change(ObjectProperty::HP, 0);
    EXPECT_EQ(read(), u"A Dead;");
    EXPECT_FALSE(Widget(FrameLife).IsVisible());
    EXPECT_TRUE(Widget(FrameMana).IsVisible());
}
