/*
 * Plays a random game with teams, guilds, buildings and journeys, then checks that the player can
 * still go on normally. DoAnything calls Act twice a frame, and Act picks a key, a click, a window
 * or a wish to one of the managers. The fixture also listens to those managers and acts again
 * inside their calls, and as an observer of records it can repeat or garble what arrives. Play
 * then lets the last answers come in and goes through moving, walking, leaving the team and
 * inviting Lin. IsLying decides whether the records are tampered with.
 */
#include "core/message/MessageBox.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/chat/ChatLogic.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/People.h"
#include "practice/server/things/Things.h"
#include "session/ChangeLineLogic.h"
#include "tests/EmptyOpenGl.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/RandomGame.h"
#include "UILogic/guild/BuildingWindowRegistry.h"
#include "UILogic/guild/ConsortiaBuildUp.h"
#include "UILogic/guild/ConsortiaMainUI.h"
#include "UILogic/team/TeamMainUI.h"

namespace
{
constexpr uint32_t LinRole = 604'001;

// A player who joins, leads, leaves and builds whatever he can and travels meanwhile, others who ask him and vanish, a
// server that may say everything twice and lie, and listeners that go on in each of their calls.
class FellowsAtRandomTest : public Screen,
                            public RandomGame,
                            public MessageObserver,
                            public ITeamUI,
                            public IConsortiaNoticeEvent,
                            public IMapEvent
{
protected:
    FellowsAtRandomTest()
    {
        Screen::Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        EXPECT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
        EnterWorld();
        PlayUntil([] { return GameObjectManager::Instance().FindProxyPlayerByName(u"Lin"); });
        // Name and look are kept and only the level is raised, so that founding a guild is not
        // refused because he is too young.
        GetHero().SetRole({.Name = GetHero().GetName(), .Level = 60, .Look = GetHero().GetLook()});
        for (const int32_t item : ConsortiaConfig::Instance().GetSpeedItems())
        {
            World->Get<PracticeThings>().Give(World->Get<PracticeThings>().GetTable().Make(uint32_t(item), 9));
        }
        // Both ends belong to the range: 35 identifiers in the first and 40 in the second.
        // OnRecord is called for these and no others.
        for (const auto& [first, last] : {std::pair(24400, 24434), {24600, 24639}})
        {
            for (int identifier = first; identifier <= last; ++identifier)
            {
                MessageSubject::Instance().Attach(uint16_t(identifier), this);
            }
        }
        TeamLogic::Instance().AddListener(this);
        ConsortiaNoticeRegister::Instance().AddListener(this);
        MapManager::Instance().AddListener(this);
    }

    static Player& GetHero() { return GetMainPlayer(); }

    uint32_t AnyRole()
    {
        return AnyOf({GetHero().GetRoleId(), LinRole, LinRole, LinRole + 1, LinRole + 2, 0u, Any(9)});
    }
    // Ids of guilds and alliances are mixed here, and the result is used for both. A wish may
    // therefore name an alliance where a guild is meant, or nothing at all with 0.
    uint32_t AnyGuild() { return AnyOf({501u, 502u, 503u, GetGuild().GetId(), GetGuild().GetUnion(), 801u, 0u}); }
    std::u16string AnyName()
    {
        return AnyOf<const char16_t*>({u"Lin", u"Lin", u"Mei", u"Bao", u"", u"|c1", u"{%name}", u"\n", u"中文"});
    }
    // The kinds are drawn from 1 to 6, 30 to 33 and 101 to 109, and the second part from 0 to 2,
    // whether or not the guild has such a building.
    BuildingId AnyBuilding() { return {BuildingKind(AnyOf({1 + Any(6), 30 + Any(4), 101 + Any(9)})), uint8_t(Any(3))}; }

    void OnRecord(const NetMessage& message) override
    {
        // SetMessage brings the record back to this observer, so without the flag a repeated
        // record could be repeated again without end. The outermost call alone clears it. Any is
        // not asked unless IsLying is set, so an honest game draws no numbers here.
        if (!std::exchange(IsRepeating, true))
        {
            IsLying&& Any(3) == 0 ? MessageSubject::Instance().SetMessage(message) : void();
            IsLying&& Any(3) == 0 ? MessageSubject::Instance().SetMessage(Garble(message)) : void();
            IsRepeating = false;
        }
    }
    // Says something else, of others, and may end anywhere.
    NetMessage Garble(const NetMessage& message)
    {
        std::vector<std::byte> record(message.GetData().begin(), message.GetData().end());
        const auto body = uint32_t(record.size() - NetMessage::HeaderSize);
        // Only the body is changed, the header stays. With a body of 40 bytes up to five are
        // overwritten, at an offset below 40 or below 20, so the beginning is hit more often. An
        // empty body is left alone, as there is no offset to draw from.
        for (uint32_t changes = body != 0 ? Any(6) : 0; changes > 0; --changes)
        {
            const uint32_t offset = Any(AnyOf({body, std::min(body, 20u)}));
            record[NetMessage::HeaderSize + offset] = std::byte(AnyOf({0u, 1u, 2u, 3u, 61u, Any(128), 255u}));
        }
        // One record in four loses bytes at its end. The number drawn is smaller than the body, so
        // of 40 bytes at least one remains.
        record.resize(record.size() - (body != 0 && Any(4) == 0 ? Any(body) : 0));
        return NetMessage(record);
    }

    void WishForTeam()
    {
        TeamLogic& team = TeamLogic::Instance();
        // The numbers 10 and 11 both fall to the default, so inviting somebody is twice as likely
        // as any other single wish.
        switch (Any(12))
        {
        case 0: return team.CreateTeam();
        case 1: return team.RenameTeam(AnyName());
        case 2: return team.LeaveTeam();
        case 3: return team.TransferLeader(AnyRole());
        case 4: return team.KickMember(AnyRole());
        case 5: return team.SetPickMode(TeamPick(Any(3)));
        case 6: return team.ApplyToJoin(AnyName());
        case 7: return team.AcceptApplicant(AnyRole());
        case 8: return team.RequestFollow();
        case 9: return team.IsFollowing() ? team.StopFollow() : void();
        default: return team.InvitePlayer(AnyName());
        }
    }
    void WishForGuild()
    {
        const ConsortiaManager& guilds = ConsortiaManager::Instance();
        const UnionManager& unions = UnionManager::Instance();
        switch (Any(14))
        {
        case 0: return void(guilds.CreateConsortia(AnyName(), AnyRole()));
        case 1:
        case 2: return void(guilds.InviteMember(AnyName()));
        case 3: return void(guilds.ApplyToJoin(AnyGuild()));
        case 4: return GetGuild().KickMember(AnyRole());
        case 5: return GetGuild().QuitConsortia();
        case 6: return GetGuild().SetDuty(AnyRole(), ConsortiaDuty(1 + Any(3)));
        case 7: return GetGuild().ChangeChairman(AnyRole());
        case 8: return GetGuild().SetNotice(AnyName(), ConsortiaWords::Kind(Any(2)));
        case 9: return void(unions.CreateUnion(AnyName(), AnyRole()));
        case 10: return void(unions.InviteConsortia(AnyGuild()));
        case 11: return void(unions.ApplyToUnion(AnyGuild()));
        case 12: return unions.KickConsortia(AnyGuild());
        default: return unions.QuitUnion();
        }
    }
    void WishForBuildings()
    {
        BuildingManager& buildings = GetGuild().GetBuildingManager();
        // Five of the nine numbers have a case and the other four advance a building, so that
        // there are orders for the rest to cancel or hurry.
        switch (Any(9))
        {
        case 0: return buildings.CancelOrder(AnyBuilding());
        case 1: return buildings.UseSpeedItems(uint32_t(ConsortiaConfig::Instance().GetSpeedItems()[0]), Any(4));
        case 2: return buildings.RequestCandidates(AnyBuilding());
        case 3: return buildings.AssignOwner(AnyBuilding(), AnyRole());
        case 4: return buildings.StepDown(AnyBuilding());
        default: return buildings.Advance(AnyBuilding());
        }
    }
    void OpenAnyWindow()
    {
        switch (Any(4))
        {
        case 0: return TeamMainUI::Instance().Toggle();
        case 1: return ConsortiaMainUI::Instance().Toggle();
        case 2: return ConsortiaBuildUp::Instance().Toggle();
        default: return BuildingWindowRegistry::Instance().OpenFor(AnyBuilding());
        }
    }
    void Travel()
    {
        if (Any(2) == 0)
        {
            ChangeLineLogic::Instance().RequestChangeLine(uint8_t(1 + Any(2)));
        }
        else // after all that he has asked for in this frame, or no game would be the same twice
        {
            // The map is drawn now, in the order of the game's other draws, and copied into the
            // lambda with the world, because the lambda runs after this function has returned.
            Server.After(1, [world = World, map = uint16_t(1 + Any(2))]
                         { world->MovePlayer(map, MeadowPlaces::Arrival); });
        }
    }

    void Act() override
    {
        Stay();
        switch (Any(16))
        {
        case 0: return PressAnyKey();
        case 1: return PressKey(VK_RETURN);
        // One act in 16 comes here and one in ten of those travels, about one in 160, so most of
        // the game is played between journeys.
        case 2: return Any(10) == 0 ? Travel() : void();
        case 3: return void(GameObjectManager::Instance().RemoveObject(AnyOf({MeadowPeople::Lin, MeadowPeople::Mei})));
        case 4:
        case 5:
            return void(ChatLogic::Instance().Send(
                {.Channel = ChatChannel::Local, .Text = AnyOf<const char16_t*>({u"team", u"guild", u"follow"})}));
        case 6: return OpenAnyWindow();
        case 7:
        case 8:
        case 9: return WishForTeam();
        case 10:
        case 11:
        case 12: return WishForGuild();
        case 13: return WishForBuildings();
        default: return ClickAt(AnyPointOnScreen());
        }
    }

    // These calls come while a manager is still telling its listeners. Acting here can change the
    // team, the guild or the map under it, and it has to finish its round nevertheless.
    void OnTeamChanged() override { ActInside(); }
    void OnConsortiaDataChanged() override { ActInside(); }
    void OnConsortiaResult(ConsortiaResult, const std::u16string&) override { ActInside(); }
    void OnMapUnloading() override { ActInside(); }
    void OnMapLoaded(const glm::vec3&) override { ActInside(); }

    // To whom he belongs, as the game knows it.
    static std::string Describe()
    {
        // The text holds ids, members and ranks, for example "team 5 of 7: 7 8, guild 501 in 0: 7
        // as 1". Resources and buildings are left out, so work going on in the guild makes no
        // difference to the comparison.
        const TeamInfo& team = TeamLogic::Instance().GetTeamInfo();
        std::string text = Format("team %u of %u:", team.Id, team.Leader);
        for (const TeamMember& member : team.Members)
        {
            text += Format(" %u", member.Role);
        }
        text += Format(", guild %u in %u:", GetGuild().GetId(), GetGuild().GetUnion());
        for (const auto& [role, member] : GetGuild().GetMemberTable())
        {
            text += Format(" %u as %u", role, uint32_t(member.Duty));
        }
        return text;
    }
    // Tells the client alone. After lies it may believe in a team that the server does not know,
    // and then leaving it would bring no answer to remove it.
    static void TellThatTeamIsGone()
    {
        constexpr TeamResult isGone = 24;
        TellGame(TeamMemberLeft{.Given = isGone});
    }
    static bool HasLockedThing()
    {
        bool isLocked = false;
        ThingContainers::Instance()
            .Get(ContainerType::NormalBag)
            .ForEachThing([&](const ThingPlace&, const Thing& thing) { isLocked = isLocked || thing.IsLocked(); });
        return isLocked;
    }

    void DoAnything()
    {
        // The loop ends at the first failure, so the state that caused it is not played over.
        // Boxes are closed in one frame out of ten, which leaves questions open while the world
        // changes beneath them.
        for (int frame = 0; frame < 300 && !HasFailure(); ++frame)
        {
            Act();
            Act();
            Any(10) == 0 ? GetMessageBox().Close() : void();
            PlayFor(AnyOf({20, 20, 100}));
        }
        // From here on nothing acts at random any more, so what Play does next is not disturbed
        // from inside a callback.
        StopListening();
    }

    void Play();

    bool IsRepeating = false;
    bool IsLying = false;
};

// After all that his fellows have done, the player can leave them, go his own way, and find others.
void FellowsAtRandomTest::Play()
{
    const EmptyOpenGl empty;
    DoAnything();
    TeamLogic& team = TeamLogic::Instance();
    GetMessageBox().Close();
    PlayFor(15'000); // until the last answer has come, and nobody waits for others
    // Answers that came during the long wait may have opened another box, so it is closed a second
    // time.
    GetMessageBox().Close();
    EXPECT_FALSE(HasLockedThing());

    team.IsFollowing() ? team.StopFollow() : void();
    const std::string before = Describe();
    // He is put beside the arrival place, not on it, so that the walk below has some way to go.
    World->MovePlayer(1, MeadowPlaces::Arrival + glm::vec2(1, -1)); // where he hears of everything anew
    PlayFor(2000);
    // An honest game must tell him on the new map what he knew before. After lies the server's
    // account may rightly differ from his, so the two are not compared.
    EXPECT_TRUE(IsLying || Describe() == before) << before << "\n" << Describe();
    bool hasArrived = false;
    EXPECT_TRUE(ObjectWalk::Instance().WalkTo(MeadowPlaces::Arrival, ObjectWalk::ThisMap,
                                              [&](bool arrived) { hasArrived = arrived; }));
    PlayFor(2000);
    EXPECT_TRUE(hasArrived);
    team.LeaveTeam();
    PlayFor(1000);
    IsLying ? TellThatTeamIsGone() : void(); // which may never have been there
    EXPECT_FALSE(team.HasTeam());
    team.InvitePlayer(u"Lin");
    PlayFor(1000);
    EXPECT_TRUE(team.FindMember(LinRole));
}
}

TEST_F(FellowsAtRandomTest, HeIsFreeAfterAll)
{
    Play();
}

TEST_F(FellowsAtRandomTest, HeIsFreeAfterAllLies)
{
    // Set after the fixture is built, so the world is entered with true records and the lies begin
    // with the game.
    IsLying = true;
    Play();
}

TEST_F(FellowsAtRandomTest, TheGameMayEndAtAnyTime)
{
    const EmptyOpenGl empty;
    DoAnything();
    // Takes the running state away without the long wait that Play has, so orders, questions and
    // journeys may still be open. There is nothing to compare: the test holds if all of it can be
    // torn down and no late answer meets something that is gone.
    Machine.SetState(nullptr);
}
