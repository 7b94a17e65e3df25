#include "core/config/ClientConfig.h"
#include "core/message/GameSession.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/net/Host.h"
#include "practice/server/Record.h"
#include "practice/server/World.h"
#include "session/AdapterStateLogic.h"
#include "session/ChangeLineLogic.h"
#include "session/LoginServerManage.h"
#include "session/LogoLogic.h"
#include "Show/GraphicsManager.h"
#include "tests/GlWindow.h"
#include "tests/session/PracticeGame.h"

#include <algorithm>
#include <atomic>

namespace
{
using LoginRoadTest = PracticeGame;

// What the practice server names as the player in the world, and the third role that it ever had for good.
constexpr uint32_t PlayerId = 1001, RoleId = 500'003;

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

    PracticeRecord login(1);
    login.At(4).WriteText16(u"Qmkczmbw-08", 64); // moved on by 24 letters or 6 digits
    login.At(132).WriteText8("5ebe2294ecd0e0f08eab7690d2a6ee69", 512);
    login.At(644).WriteText8(GetMacAddressText(), 64);
    login.At(708).WriteText8("here", 32);
    login.At(740).Write(uint32_t(100));
    ExpectSent(login.Finish(744));

    PracticeRecord choice(5);
    choice.At(4).WriteText16(u"Somebody-42", 64);
    choice.At(132).WriteText8(GetMacAddressText(), 48);
    choice.At(180).Write(uint16_t(101));
    choice.At(182).Write(uint8_t(1));
    choice.At(183).Write(uint8_t(1));
    ExpectSent(choice.Finish(184));

    PracticeRecord arrival(10000);
    arrival.At(4).WriteText16(u"Somebody-42", 64);
    arrival.At(132).WriteText8(PracticeTicket, 25);
    arrival.At(157).Write(uint8_t(1));
    ExpectSent(arrival.Finish(158));

    PracticeRecord entry(10005);
    entry.At(4).WriteText16(u"Old Reed", 32);
    entry.At(68).WriteText8(PracticeTicket, 26);
    ExpectSent(entry.Finish(94));

    auto expectMap = [this](uint32_t player, const std::vector<uint32_t>& activities = {})
    {
        ExpectSent(PracticeRecord(10050).Finish());
        if (!activities.empty())
        {
            PracticeRecord question(28800);
            question.At(4).Write(uint32_t(activities.size()));
            ByteWriter& fields = question.At(8);
            std::ranges::for_each(activities, [&](uint32_t each) { fields.Write(each); });
            ExpectSent(question.Finish());
        }
        PracticeRecord ready(10009);
        ready.At(4).Write(uint16_t(player));
        ExpectSent(ready.Finish());
        ExpectSent(PracticeRecord(10051).Finish());
    };
    expectMap(PlayerId);

    LineListener listener;
    auto& lines = ChangeLineLogic::Instance();
    lines.AddListener(&listener);
    const auto expectListRequest = [&]
    {
        lines.RequestLineList();
        PracticeRecord request(10500);
        request.At(8).Write(RoleId);
        ExpectSent(request.Finish(12));
    };
    expectListRequest();
    PlayUntil([&] { return listener.Has(IChangeLineEvent::Event::ListReceived); });

    EXPECT_FALSE(lines.RequestChangeLine(1)); // here already
    EXPECT_FALSE(lines.RequestChangeLine(3)); // full
    EXPECT_TRUE(lines.RequestChangeLine(4));  // closed, which only the server may say
    PlayUntil([&] { return listener.Refusals.size() == 3; });
    using enum IChangeLineEvent::Refusal;
    EXPECT_EQ(listener.Refusals, std::vector({SameLine, Full, Other}));
    EXPECT_TRUE(lines.RequestChangeLine(2));
    PlayUntil([&] { return listener.Has(IChangeLineEvent::Event::LineEntered) && maps == 2; });
    for (uint8_t line : {4, 2})
    {
        PracticeRecord change(10502);
        change.At(8).Write(RoleId);
        change.At(12).Write(line);
        ExpectSent(change.Finish(16));
    }
    PracticeRecord again(10507);
    again.At(4).WriteText16(u"Somebody-42", 64);
    again.At(132).WriteText8(PracticeTicket, 25);
    ExpectSent(again.Finish(158));
    PracticeRecord welcomed(10008);
    welcomed.At(6).WriteText8(PracticeTicket, 25);
    ExpectSent(welcomed.Finish(32));
    expectMap(PlayerId + 1, {1, 2, 3}); // he reads what is on there
    expectListRequest();
    EXPECT_EQ(window.Title, u"Game Client (Willow Bay : Line 2)");

    for (int tick = 0; tick < 250; ++tick)
    {
        Machine.GetCurrentState()->SlowTick();
    }
    ExpectSent(PracticeRecord(10201).Finish(8));

    EXPECT_TRUE(Machine.RequestExit());
    Machine.SetState(nullptr);
}

// Records as the server sends them, cut short at every length, or before the list at their end. The log counts them,
// and nothing else changes.
TEST_F(LoginRoadTest, DamagedRecordsChangeNothing)
{
    struct Case
    {
        uint16_t Identifier;
        MainStateBase& State;
        size_t ListStart = SIZE_MAX;
    };
    const Case cases[] = {
        {3, Machine.GetLogoState()},         {7, Machine.GetLoginState(), 0x4C}, {6, Machine.GetLoginState()},
        {10002, Machine.GetLoginState(), 6}, {10006, Machine.GetAdapterState()}, {10102, Machine.GetMainState()},
        {10501, Machine.GetMainState(), 12}, {10503, Machine.GetMainState()},    {10506, Machine.GetMainState()},
    };

    struct Collector : MessageObserver
    {
        void OnRecord(const NetMessage& message) override
        {
            Records[message.GetIdentifier()].assign(message.GetData().begin(), message.GetData().end());
        }
        std::map<uint16_t, std::vector<std::byte>> Records;
    };
    Collector collector;
    for (const Case& c : cases)
    {
        MessageSubject::Instance().Attach(c.Identifier, &collector);
    }
    EnterWorld();
    ChangeLineLogic::Instance().RequestLineList();
    ChangeLineLogic::Instance().RequestChangeLine(2);
    PlayUntil([&] { return collector.Records.size() == std::size(cases); });
    collector.StopListening();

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
        auto before = getModel();
        const std::vector<std::byte>& whole = collector.Records[c.Identifier];
        testing::internal::CaptureStderr();
        size_t sent = 0;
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

TEST_F(LoginRoadTest, TheAccountMayBeTakenOutOfAnotherGame)
{
    PracticeRecord refusal(6), insisting(6);
    refusal.At(69).Write(LoginAnswers::Handover::AccountInGame);
    insisting.At(69).Write(uint8_t(4));
    Visitor visitor;
    ServeWorld(Server);
    Server.On(5, [&](const NetMessage&) { Server.Send(refusal.Finish(300)); }); // longer than the client needs
    LogIn();
    PlayUntilIn(Machine.GetAdapterState());
    Server.WaitForRecord(); // the login
    Server.WaitForRecord(); // the choice of a line
    ExpectSent(insisting.Finish(200));
}

TEST_F(LoginRoadTest, ANewRoleTakesThePlaceOfTheOthersAndEntersTheWorld)
{
    struct Results : MessageObserver
    {
        void OnRecord(const NetMessage& message) override { Codes.push_back(message.GetReader(8).Read<uint32_t>()); }
        std::vector<uint32_t> Codes;
    };
    Results results;
    MessageSubject::Instance().Attach(10106, &results);
    ClientConfig::Instance().SetParameter(u"userid", u"Somebody");
    Visitor visitor;
    ServeWorld(Server);
    LogIn();
    PlayUntilIn(Machine.GetAdapterState());
    for (uint16_t identifier : {1, 5, 10000})
    {
        EXPECT_EQ(NetMessage(Server.WaitForRecord()).GetIdentifier(), identifier);
    }

    RoleRecord role{.Name = u"Archer", .Level = 99, .Look = {2, 4, 8, 6}, .Parts = {}};
    role.Parts[AvatarPart::Head].Id = 0x1234;
    role.Parts[AvatarPart::Top].Id = 0x5678;
    auto& logic = AdapterStateLogic::Instance();
    logic.CreateRole(role);
    logic.DeleteRole({.Name = u"Old Reed"});
    logic.DeleteRole({.Name = u"Yun 云"});
    logic.CreateRole(role);
    PlayUntil([&] { return results.Codes.size() == 4; });
    EXPECT_EQ(results.Codes, std::vector<uint32_t>({4, 8, 8, 1})); // refused, deleted, deleted, created
    EXPECT_EQ(logic.GetPendingRole().Level, 1);
    logic.SetSelectedRole(logic.GetPendingRole());
    logic.EnterGame();
    PlayUntilIn(Machine.GetMainState());

    PracticeRecord creation(10003);
    creation.At(4).WriteText16(u"Archer", 32);
    creation.At(68).Write(uint8_t(2));
    creation.At(69).Write(uint8_t(4));
    creation.At(70).Write(uint8_t(8));
    creation.At(72).Write(uint32_t(0x1234));
    creation.At(76).Write(uint32_t(0x5678));
    creation.At(80).Write(uint8_t(6));
    ExpectSent(creation.Finish(84));
    PracticeRecord deletion(10004);
    deletion.At(4).WriteText16(u"Somebody", 64);
    deletion.At(132).WriteText16(u"Old Reed", 32);
    ExpectSent(deletion.Finish(196));
}

TEST_F(LoginRoadTest, AnAccountHasFourRolesAtMost)
{
    PracticeRecord list(10002);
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
    const glm::vec3 loginView = view.GetCamera().GetPosition();
    PlayUntilIn(Machine.GetAdapterState());

    view.SetCameraDistance(30);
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
    const auto answer = [this](uint32_t code)
    {
        PracticeRecord record(10106);
        record.At(4).Write(RoleAnswer::Enter);
        record.At(8).Write(code);
        Machine.GetCurrentState()->OnNetMessage(NetMessage(record.Finish()));
    };
    ServeWorld(Server);
    Server.On(10005, [](const NetMessage&) {});
    ClientConfig::Instance().SetParameter(u"autoenter", u"1");
    LogIn();
    PlayUntilIn(Machine.GetAdapterState());
    for (const uint32_t code : {0, 1, 8, 99}) // which refuse nothing
    {
        answer(code);
        EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetAdapterState()) << code;
    }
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
        const int64_t later = TimeTools::GetServerTime() + 1000;
        PracticeRecord time(10102);
        time.At(8).Write(uint32_t(later));
        Machine.GetCurrentState()->OnNetMessage(NetMessage(time.Finish()));
        EXPECT_EQ(TimeTools::GetServerTime(), later);
    }
}

TEST_F(LoginRoadTest, TheListOfServersMayComeBeforeTheAnswer)
{
    ServeWorld(Server);
    Server.On(1,
              [this](const NetMessage&)
              {
                  PracticeRecord group(7), answer(3);
                  group.At(0x48).Write(uint8_t(9));
                  Server.Send(group.Finish(0x4C));
                  answer.At(4).Write(LoginAnswers::Login::Accepted);
                  Server.Send(answer.Finish());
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
    PlayUntil([&] { return objects.GetCount() != 0; });
    Server.On(10507, [](const NetMessage&) {});
    ChangeLineLogic::Instance().RequestChangeLine(2);
    PlayUntil([&] { return objects.GetCount() == 0; });
}

TEST_F(LoginRoadTest, TextsWithoutAnEndStopWithTheirField)
{
    ServeWorld(Server);
    LogIn();
    PlayUntil([] { return LoginServerManage::Instance().GetServerMap().size() == 4; });

    const std::u16string name(32, u'X');
    PracticeRecord group(7);
    group.At(4).WriteText16(name, 33); // the last unit is the count of lines
    group.At(0x48).Write(uint8_t(9));
    Machine.GetCurrentState()->OnNetMessage(NetMessage(group.Finish(0x4C)));
    ASSERT_TRUE(LoginServerManage::Instance().GetGroup(9));
    EXPECT_EQ(LoginServerManage::Instance().GetGroup(9)->Name, name);
}

TEST_F(LoginRoadTest, RemembersTheLastAccount)
{
    EXPECT_EQ(ReadLastAccount(), "");
    WriteLastAccount("somebody");
    EXPECT_EQ(ReadLastAccount(), "somebody");
    Folder.Write("Localization/zh_cn/Settings/User/Last.dat", " \r\nsomebody else");
    EXPECT_EQ(ReadLastAccount(), "somebody");
}
