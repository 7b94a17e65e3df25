/*
 * Drives the game from the login through the choice of a role into the world and on to another
 * line, against a practice server. A typical test sets the server's handlers, logs in, plays
 * frames until a state or a condition is reached, and then takes the records that the server got.
 * These come in the order of sending, so an earlier one has to be taken before a later one can be
 * checked. Where the server would not send what is needed, a record is built by hand and given
 * straight to the current state.
 */
#include "core/config/ClientConfig.h"
#include "core/message/GameSession.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/net/Host.h"
#include "practice/server/World.h"
#include "records/ActivityRecords.h"
#include "session/AdapterStateLogic.h"
#include "session/ChangeLineLogic.h"
#include "session/LoginServerManage.h"
#include "session/LogoLogic.h"
#include "Show/GraphicsManager.h"
#include "tests/GlWindow.h"
#include "tests/records/RawRecord.h"
#include "tests/session/PracticeGame.h"

#include <algorithm>
#include <atomic>

namespace
{
using LoginRoadTest = PracticeGame;

// What the practice server names as the player in the world, and the third role that it ever had for good.
constexpr uint32_t PlayerId = 1001, RoleId = 500'003;

// Keeps what it is told in order, so that a test can wait for an event and compare the refusals as
// a whole.
struct LineListener : IChangeLineEvent
{
    void OnChangeLineEvent(Event event) override { Events.push_back(event); }
    void OnChangeLineError(Refusal reason) override { Refusals.push_back(reason); }
    bool Has(Event event) const { return std::ranges::find(Events, event) != Events.end(); }

    std::vector<Event> Events;
    std::vector<Refusal> Refusals;
};

// Goes to the first line of the first server, whoever plays there with the same account.
struct Visitor : ILoginServerEvent
{
    Visitor() { Login.AddListener(this); }
    ~Visitor() { Login.RemoveListener(this); }
    void ServerListChanged(uint8_t group) override { group == 1 && Login.SelectLine(group, 1); }
    // Insists at once, where a player would be asked first.
    void KickGamePlayer() override { Login.ForceLogin(); }
    LoginServerManage& Login = LoginServerManage::Instance();
};

struct TitledWindow : GlWindow
{
    void SetTitle(const std::u16string& title) override { Title = title; }
    std::u16string Title;
};
}

TEST_F(LoginRoadTest, EveryRecordOfTheWayIntoTheWorldAndToAnotherLine)
{
    ClientConfig& config = ClientConfig::Instance();
    config.SetParameter(u"userid", u"Somebody-42");
    config.SetParameter(u"key", u"secret");
    config.SetParameter(u"from", u"here");
    TitledWindow window;
    std::atomic<int> maps = 0;
    Server.On(10051, [&](const NetMessage&) { ++maps; });
    EnterWorld();
    PlayUntil([&] { return maps == 1; });
    EXPECT_EQ(window.Title, u"Game Client (Willow Bay : Line 1)");
    EXPECT_EQ(LoginServerManage::Instance().GetLastLoginServer(), std::nullopt);
    EXPECT_EQ(LoginServerManage::Instance().GetPreferredServer(), 1);

    const std::u16string account = u"Somebody-42";
    // S goes round past Z to Q, 4 goes round to 0 and 2 becomes 8, while the hyphen stays. The
    // password is the MD5 digest of the key parameter, in hexadecimal.
    ExpectSent(WriteRecord(LoginRequest{.Account = u"Qmkczmbw-08", // moved on by 24 letters or 6 digits
                                        .Password = "5eb65d433a752f20d1da4eb86c784c8a",
                                        .Adapter = GetMacAddressText(),
                                        .Origin = "here",
                                        .Patch = 100}));
    ExpectSent(WriteRecord(
        LineChoice{.Account = account, .Adapter = GetMacAddressText(), .Field = 101, .Group = 1, .Line = 1}));
    ExpectSent(WriteRecord(GameServerLogin{.Account = account, .Ticket = PracticeTicket}));
    ExpectSent(WriteRecord(EnterWorldRequest{.Name = u"Old Reed", .Ticket = PracticeTicket}));

    // What the game sends around a change of map, in this order. Without activities no
    // ActivityRequest is expected at all, so the ready record has to follow the begun one
    // directly.
    auto expectMap = [this](uint32_t player, const std::vector<uint32_t>& activities = {})
    {
        ExpectSent(WriteRecord(MapChangeBegun()));
        if (!activities.empty())
        {
            ExpectSent(WriteRecord(ActivityRequest{activities}));
        }
        // The record has only 16 bits for the player; 1001 and 1002 fit.
        ExpectSent(WriteRecord(MapReadyRequest{uint16_t(player)}));
        ExpectSent(WriteRecord(MapChangeEnded()));
    };
    expectMap(PlayerId);

    LineListener listener;
    auto& lines = ChangeLineLogic::Instance();
    lines.AddListener(&listener);
    // Takes the request off the server's queue at once, or the next ExpectSent would meet it
    // instead of its own record.
    const auto expectListRequest = [&]
    {
        lines.RequestLineList();
        ExpectSent(WriteRecord(LineListRequest{RoleId}));
    };
    expectListRequest();
    PlayUntil([&] { return listener.Has(IChangeLineEvent::Event::ListReceived); });

    EXPECT_FALSE(lines.RequestChangeLine(1)); // here already
    EXPECT_FALSE(lines.RequestChangeLine(3)); // full
    EXPECT_TRUE(lines.RequestChangeLine(4));  // closed, which only the server may say
    // Two refusals are there already; the third comes from the server and needs frames to arrive.
    PlayUntil([&] { return listener.Refusals.size() == 3; });
    using enum IChangeLineEvent::Refusal;
    EXPECT_EQ(listener.Refusals, std::vector({SameLine, Full, Other}));
    EXPECT_TRUE(lines.RequestChangeLine(2));
    // Both are needed: the line may be entered before the second map has been reported to the
    // server.
    PlayUntil([&] { return listener.Has(IChangeLineEvent::Event::LineEntered) && maps == 2; });
    // Only 4 and 2 were sent; the requests for 1 and 3 never left the game.
    for (uint8_t line : {4, 2})
    {
        ExpectSent(WriteRecord(LineChangeRequest{RoleId, line}));
    }
    ExpectSent(WriteRecord(LineLogin{account, PracticeTicket}));
    ExpectSent(WriteRecord(LineEntryAnswer{PracticeTicket}));
    // On the new line the player has the next number, 1002, and this time activities are asked for
    // between the begin and the ready record.
    expectMap(PlayerId + 1, {1, 2, 3}); // he reads what is on there
    expectListRequest();
    EXPECT_EQ(window.Title, u"Game Client (Willow Bay : Line 2)");

    // The slow ticks are called directly, without frames between them, and the next record the
    // server gets must be the sign of life.
    for (int tick = 0; tick < 250; ++tick)
    {
        Machine.GetCurrentState()->SlowTick();
    }
    ExpectSent(WriteRecord(KeepAlive()));

    EXPECT_TRUE(Machine.RequestExit());
    Machine.SetState(nullptr);
}

// Records as the server sends them, cut short at every length, or before the list at their end. The log counts them,
// and nothing else changes.
TEST_F(LoginRoadTest, DamagedRecordsChangeNothing)
{
    // A record, the state that has to be current when it comes, and the offset at which its
    // closing list begins. The default SIZE_MAX stands for a record without such a list, which is
    // then cut at all lengths up to its own.
    struct Case
    {
        uint16_t Identifier;
        MainStateBase& State;
        size_t ListStart = SIZE_MAX;
    };
    const Case cases[] = {
        {LoginAnswer::Identifier, Machine.GetLogoState()},
        {ServerGroupRecord::Identifier, Machine.GetLoginState(), 0x4C},
        {GameServerAnswer::Identifier, Machine.GetLoginState()},
        {RoleList::Identifier, Machine.GetLoginState(), 6},
        {WorldEntry::Identifier, Machine.GetAdapterState()},
        {TimeAnnouncement::Identifier, Machine.GetMainState()},
        {LineList::Identifier, Machine.GetMainState(), 12},
        {LineChangeAnswer::Identifier, Machine.GetMainState()},
        {ReconnectOrder::Identifier, Machine.GetMainState()},
    };

    // Keeps a copy of the bytes under the record's identifier. If a record comes more than once,
    // the last one stays.
    struct Collector : MessageObserver
    {
        void OnRecord(const NetMessage& message) override
        {
            Records[message.GetIdentifier()].assign(message.GetData().begin(), message.GetData().end());
        }
        std::map<uint16_t, std::vector<std::byte>> Records;
    };
    Collector collector;
    // Must come before EnterWorld, since the answers to the login are sent on the way there and
    // would be missed later.
    for (const Case& c : cases)
    {
        MessageSubject::Instance().Attach(c.Identifier, &collector);
    }
    EnterWorld();
    // The list and the answer to a change of line are sent only on request, so both are asked for
    // here.
    ChangeLineLogic::Instance().RequestLineList();
    ChangeLineLogic::Instance().RequestChangeLine(2);
    // The identifiers in the table differ, so as many entries as cases means that one of each has
    // come.
    PlayUntil([&] { return collector.Records.size() == std::size(cases); });
    // From here on damaged copies go through the game, and they must not replace the whole records
    // that they are cut from.
    collector.StopListening();

    // A picture of what these records could change, as one tuple that can be compared.
    // ChangeLineLogic is asked whether it exists first, so that looking does not call for an
    // instance in states that have none.
    auto getModel = [&]
    {
        auto& login = LoginServerManage::Instance();
        return std::tuple(Machine.GetCurrentState(), NetClient::Instance().GetState(), login.GetServerMap().size(),
                          login.GetLineState(1, 1), CurrentSession.Ticket[0], TimeTools::GetServerTime(),
                          ChangeLineLogic::Exists() ? ChangeLineLogic::Instance().GetLines().size() : 0,
                          CurrentSession.Line);
    };
    for (const Case& c : cases)
    {
        Machine.SetState(&c.State);
        // Taken after the change of state, which may alter these values by itself.
        auto before = getModel();
        const std::vector<std::byte>& whole = collector.Records[c.Identifier];
        testing::internal::CaptureStderr();
        // Counts the cuts, because the number of log lines follows from it: after 72 damaged
        // records there are lines for the first and the tenth, two in all, as many as 72 has
        // digits.
        size_t sent = 0;
        // Stops one byte short of the whole record or of its list, whichever comes first. With a
        // list at 0x4C the longest cut has 75 bytes.
        for (size_t size = NetMessage::HeaderSize; size < std::min(whole.size(), c.ListStart); ++size, ++sent)
        {
            Machine.GetCurrentState()->OnNetMessage(NetMessage(std::span(whole).first(size)));
        }
        std::string log = testing::internal::GetCapturedStderr();
        // A line for the first, the tenth, the hundredth …
        EXPECT_EQ(size_t(std::ranges::count(log, '\n')), std::to_string(sent).size()) << c.Identifier << log;
        EXPECT_EQ(getModel(), before) << c.Identifier;
    }
}

// The server says that the account is in a game, the visitor insists, and the game sends the same
// kind of record back with Insist in it.
TEST_F(LoginRoadTest, TheAccountMayBeTakenOutOfAnotherGame)
{
    GameServerAnswer answer{.Given = LoginAnswers::Handover::AccountInGame};
    Visitor visitor;
    ServeWorld(Server);
    // Answers whatever line is chosen with AccountInGame, in place of the usual consent.
    Server.On<LineChoice>([&](const LineChoice&) { Server.Send(answer); });
    LogIn();
    PlayUntilIn(Machine.GetAdapterState());
    // These two are taken unread, so that the record checked below is the third.
    Server.WaitForRecord(); // the login
    Server.WaitForRecord(); // the choice of a line
    answer.Given = LoginAnswers::Handover::Insist;
    ExpectSent(WriteRecord(answer));
}

TEST_F(LoginRoadTest, ANewRoleTakesThePlaceOfTheOthersAndEntersTheWorld)
{
    // Subscribes on construction and keeps the outcomes in order, for requests to create and to
    // delete alike.
    struct Results : RecordReceiver
    {
        Results() { Receive(&Results::OnAnswer); }
        void OnAnswer(const RoleAnswer& answer) { All.push_back(answer.Given); }
        std::vector<RoleAnswer::Result> All;
    };
    Results results;
    ClientConfig::Instance().SetParameter(u"userid", u"Somebody");
    Visitor visitor;
    ServeWorld(Server);
    LogIn();
    PlayUntilIn(Machine.GetAdapterState());
    // Clears the way in the queue for the requests about roles, which are checked at the end.
    for (uint16_t identifier : {LoginRequest::Identifier, LineChoice::Identifier, GameServerLogin::Identifier})
    {
        EXPECT_EQ(NetMessage(Server.WaitForRecord()).GetIdentifier(), identifier);
    }

    RoleRecord role{.Name = u"Archer", .Level = 99, .Look = {2, 4, 8, 6}, .Parts = {}};
    role.Parts[AvatarPart::Head].Id = 0x1234;
    role.Parts[AvatarPart::Top].Id = 0x5678;
    auto& logic = AdapterStateLogic::Instance();
    // The same role is asked for twice: it is refused while the others are there, and accepted
    // after both have been deleted.
    logic.CreateRole(role);
    logic.DeleteRole({.Name = u"Old Reed"});
    logic.DeleteRole({.Name = u"Yun 云"});
    logic.CreateRole(role);
    PlayUntil([&] { return results.All.size() == 4; });
    using enum RoleAnswer::Result;
    EXPECT_EQ(results.All, std::vector({HasRole, Deleted, Deleted, Created}));
    // The level of 99 given above does not count: a new role begins at 1.
    EXPECT_EQ(logic.GetPendingRole().Level, 1);
    logic.SetSelectedRole(logic.GetPendingRole());
    logic.EnterGame();
    PlayUntilIn(Machine.GetMainState());

    // The server got the first request to create before the first to delete, so they are taken in
    // that order. The level is not part of the request.
    ExpectSent(WriteRecord(CreateRoleRequest{.Name = u"Archer", .Look = role.Look, .Head = 0x1234, .Top = 0x5678}));
    ExpectSent(WriteRecord(DeleteRoleRequest{.Account = u"Somebody", .Name = u"Old Reed"}));
}

// The record claims five roles at offset 4, and the reader has to stop at four, with the shorter
// as well as with the longer record.
TEST_F(LoginRoadTest, AnAccountHasFourRolesAtMost)
{
    RawRecord list(10002);
    list.At(4).Write(uint8_t(5));
    for (const size_t size : {462, 1000})
    {
        EXPECT_EQ(NetMessage(list.Finish(size)).As<RoleList>()->Roles.size(), 4u);
    }
}

TEST_F(LoginRoadTest, ThePlayerMayLogInAgain)
{
    Visitor visitor;
    ServeWorld(Server);
    LogIn();
    WorldCamera& view = GraphicsManager::Instance().GetCamera();
    // Taken before any frame has been played, as the view that the return to the server list must
    // bring back.
    const glm::vec3 loginView = view.GetCamera().GetPosition();
    PlayUntilIn(Machine.GetAdapterState());

    // Moves the camera away first; otherwise the comparison below would hold even if nothing were
    // restored.
    view.SetCameraDistance(30);
    // The state changes within the call, so it can be checked without playing a frame.
    AdapterStateLogic::Instance().ReturnToServerList();
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetLoginState());
    EXPECT_EQ(view.GetCamera().GetPosition(), loginView);

    AdapterStateLogic::Instance().ReturnToLogo();
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetLogoState());
    PlayUntilIn(Machine.GetAdapterState());

    Machine.SetState(nullptr); // the next game of the same process
    LogIn();
    PlayUntilIn(Machine.GetAdapterState());
}

TEST_F(LoginRoadTest, NobodyWaitsForAWorldThatIsRefused)
{
    // Gives the answer straight to the current state, with codes such as 99 that need not have a
    // name in the enumeration.
    const auto answer = [this](uint32_t code) {
        Tell(RoleAnswer{EnterWorldRequest::Identifier, RoleAnswer::Result(code)});
    };
    ServeWorld(Server);
    // The server stays silent about the request to enter, so that only the answers given by hand
    // decide what happens.
    Server.On<EnterWorldRequest>([](const auto&) {});
    ClientConfig::Instance().SetParameter(u"autoenter", u"1");
    LogIn();
    PlayUntilIn(Machine.GetAdapterState());
    for (const uint32_t code : {0, 1, 8, 99}) // which refuse nothing
    {
        answer(code);
        EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetAdapterState()) << code;
    }
    // Comes last, because it ends the game and leaves no state that could take another code.
    answer(7);
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
}

TEST_F(LoginRoadTest, TheServerTellsTheTimeWheneverItLikes)
{
    EnterWorld();
    for (MainStateBase* state : std::initializer_list<MainStateBase*>{&Machine.GetMainState(), &Machine.GetLogoState(),
                                                                      &Machine.GetAdapterState()})
    {
        Machine.SetState(state);
        // Lies ahead of the present time, so that the check fails if the state ignores the
        // announcement.
        const int64_t later = TimeTools::GetServerTime() + 1000;
        Tell(TimeAnnouncement{uint32_t(later)});
        EXPECT_EQ(TimeTools::GetServerTime(), later);
    }
}

TEST_F(LoginRoadTest, TheListOfServersMayComeBeforeTheAnswer)
{
    ServeWorld(Server);
    Server.On<LoginRequest>(
        [this](const LoginRequest&)
        {
            // The group goes out before the consent to the login, and must still be known when the
            // login state has begun.
            Server.Send(ServerGroupRecord{.Id = 9});
            Server.Send(LoginAnswer{LoginAnswers::Login::Accepted});
        });
    LogIn();
    PlayUntilIn(Machine.GetLoginState());
    EXPECT_TRUE(LoginServerManage::Instance().GetGroup(9));
}

// The server of the new line cannot tell of those who stay on the old one.
TEST_F(LoginRoadTest, NobodyComesAlongToAnotherLine)
{
    EnterWorld();
    GameObjectManager& objects = GameObjectManager::Instance();
    // Without objects to begin with, the wait for none at the end would prove nothing.
    PlayUntil([&] { return objects.GetCount() != 0; });
    // The new line never answers, so the objects have to go because of the change itself and not
    // because of a record.
    Server.On<LineLogin>([](const auto&) {});
    ChangeLineLogic::Instance().RequestChangeLine(2);
    PlayUntil([&] { return objects.GetCount() == 0; });
}

TEST_F(LoginRoadTest, TextsWithoutAnEndStopWithTheirField)
{
    ServeWorld(Server);
    LogIn();
    // Waits for the server's own groups, so that the one made below comes last and in the login
    // state.
    PlayUntil([] { return LoginServerManage::Instance().GetServerMap().size() == 4; });

    const std::u16string name(32, u'X');
    RawRecord group(7);
    // 32 units from offset 4 take 64 bytes and fill the field up to 0x44, which leaves no zero
    // inside it.
    group.At(4).WriteText16(name, 33); // the last unit is the count of lines
    group.At(0x48).Write(uint8_t(9));
    // Ends exactly where the list of lines would begin, so the record carries none.
    Machine.GetCurrentState()->OnNetMessage(NetMessage(group.Finish(0x4C)));
    ASSERT_TRUE(LoginServerManage::Instance().GetGroup(9));
    EXPECT_EQ(LoginServerManage::Instance().GetGroup(9)->Name, name);
}

TEST_F(LoginRoadTest, RemembersTheLastAccount)
{
    EXPECT_EQ(ReadLastAccount(), "");
    WriteLastAccount("somebody");
    EXPECT_EQ(ReadLastAccount(), "somebody");
    // The space and the line break at the front are skipped, and the name ends at the next space.
    Folder.Write("Localization/zh_cn/Settings/User/Last.dat", " \r\nsomebody else");
    EXPECT_EQ(ReadLastAccount(), "somebody");
}
