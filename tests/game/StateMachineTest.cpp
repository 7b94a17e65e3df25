/*
 * Runs the state machine with a state that writes down its calls, and compares the resulting text
 * with the expected order. The clock is set by hand, so a test decides how much time a frame sees
 * and thereby how many steps and slow ticks come. Other tests switch states from inside calls,
 * send window messages, or connect to a practice server and follow the records through the real
 * states. The machine and many of its partners are singletons, so the fixture puts clock and state
 * back at the start of each test.
 */
#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "game/Q4LogicThread.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "practice/server/Server.h"
#include "Show/GraphicsManager.h"
#include "tests/core/message/Records.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <functional>
#include <gtest/gtest.h>

namespace
{
// Notes what it is asked to do.
class TestState : public MainStateBase
{
public:
    TestState() : MainStateBase(StateMachineManager::Instance(), "Test State") {}

    void Enter() override { Call("enter "); }
    void Exit() override { Call("exit "); }
    void Update() override { Call("frame "); }
    void SlowTick() override { Call("slow "); }
    void Step() override { Call("step "); }
    void OnNetMessage(const NetMessage& message) override { Call(std::to_string(message.GetIdentifier()) + " "); }
    bool OnWindowMessage(uint32_t message, uintptr_t, intptr_t lParam) override
    {
        LastMessage = message;
        // Kept with their signs, as positions left of or above the picture are negative.
        Position = {LowWord(lParam), HighWord(lParam)};
        Call("message ");
        return true;
    }

    // Empties the text as well, so each check sees the calls since the one before.
    std::string TakeCalls() { return std::exchange(Calls, ""); }

    // Does nothing until a test replaces it; calling an empty std::function would throw.
    std::function<void(const std::string&)> OnCall = [](const std::string&) {};
    uint32_t LastMessage = 0;
    Window::Point Position{};

private:
    void Call(const std::string& name)
    {
        // Noted before OnCall runs, so calls that OnCall brings about come after this one in the
        // text.
        Calls += name;
        OnCall(name);
    }

    std::string Calls;
};

class StateMachineTest : public testing::Test
{
protected:
    StateMachineTest()
    {
        Clock::SetByHand(1000, 0);
        Machine.SetState(&State);
        // Drops the calls made while entering, so that a test begins with an empty text.
        State.TakeCalls();
    }

    std::string FrameAfter(uint64_t milliseconds)
    {
        Clock::Advance(milliseconds);
        Machine.Frame();
        return State.TakeCalls();
    }

    GameFolder Folder; // managers that end store the player's settings there
    // The clock is set before Instance, which may create the machine, so that nothing begins with
    // the real time.
    StateMachineManager& Machine = (Clock::SetByHand(1000, 0), StateMachineManager::Instance());
    TestState State;
};
}

TEST_F(StateMachineTest, StepsAndSlowTicksFollowTheClock)
{
    // Steps are 20 ms apart and slow ticks 50 ms, and both wait until more than that has passed.
    // At 20 ms in all no step is due, at 45 those for 20 and 40 are, and at 160 the five for 60 to
    // 140. The one for 160 comes a millisecond later.
    EXPECT_EQ(FrameAfter(20), "frame ");
    EXPECT_EQ(CurrentFrame.Elapsed, 20u);
    EXPECT_EQ(FrameAfter(25), "step step frame ");
    EXPECT_EQ(CurrentFrame.Elapsed, 25u);
    EXPECT_EQ(CurrentFrame.Steps, 2u);
    EXPECT_EQ(FrameAfter(5), "frame "); // 50 ms in all
    EXPECT_EQ(FrameAfter(1), "slow frame ");
    EXPECT_EQ(FrameAfter(109), "step step step step step slow frame "); // one slow tick for all that passed
    EXPECT_EQ(FrameAfter(1), "step frame ");
    FrameAfter(24 * 60 * 60 * 1000);
    EXPECT_EQ(CurrentFrame.Elapsed, 60'000u); // a minute of it
    EXPECT_EQ(CurrentFrame.Steps, 2999u);
}

TEST_F(StateMachineTest, TheLoadingStatePassesRecordsOn)
{
    struct Observer : MessageObserver
    {
        void OnRecord(const NetMessage&) override { ++Count; }
        int Count = 0;
    };
    Observer observer;
    MessageSubject::Instance().Attach(1, &observer);
    testing::internal::CaptureStdout();
    Machine.SetState(&Machine.GetLoadingState());
    Machine.GetCurrentState()->OnNetMessage(NetMessage(MakeRecord(1, 4)));
    // Leaving the loading state writes the last line of the output expected below.
    Machine.SetState(&State);
    // Without this, lines still waiting to be written would be missing from what was captured.
    FlushOutput();
    std::string output = testing::internal::GetCapturedStdout();
    EXPECT_TRUE(output.starts_with("Enter Loading State......\n")) << output;
    EXPECT_TRUE(output.ends_with("Exit Loading State......\n")) << output;
    EXPECT_EQ(observer.Count, 1);
}

TEST_F(StateMachineTest, MessagesTakeATurnEachBeforeTheNextFrame)
{
    GlWindow window;
    auto messages = std::make_shared<WindowMessageQueue>();
    Q4LogicThread thread(messages);
    messages->Push({WM_KEYDOWN, 'A', 0});
    messages->Push({WM_CHAR, 'a', 0});
    // A tick handles one waiting message or, when there is none, runs a frame. The clock stands
    // still, so the frames bring no steps.
    for (const char* turn : {"message ", "message ", "frame ", "frame "})
    {
        thread.LogicTick();
        EXPECT_EQ(State.TakeCalls(), turn);
    }
}

TEST_F(StateMachineTest, MousePositionsFollowThePicture)
{
    ClientConfig::Instance().SetScreenSize(1280, 720);
    // The low word is the width or x, the high word the height or y, as in the messages of
    // Windows.
    auto size = [&](int width, int height) { Machine.OnMessage(WM_SIZE, 0, PackWords(width, height)); };
    auto send = [&](uint32_t message, int x, int y)
    {
        Machine.OnMessage(message, 0, PackWords(x, y));
        return std::pair(State.Position.X, State.Position.Y);
    };
    size(640, 1440); // half as large, with 540 pixels above it
    // Twice 101 is 202 across, and twice 641 - 540 is 202 down. The following lines show that
    // positions outside the picture are not cut off and that double clicks and the wheel are
    // converted in the same way.
    EXPECT_EQ(send(WM_LBUTTONDOWN, 101, 641), std::pair(202, 202));
    EXPECT_EQ(send(WM_MOUSEMOVE, -10, 537), std::pair(-20, -6));
    EXPECT_EQ(send(WM_LBUTTONDBLCLK, 101, 641), std::pair(202, 202));
    EXPECT_EQ(send(WM_MOUSEWHEEL, 101, 641), std::pair(202, 202));
    // An empty window gives no scale, so the one before stays in use: twice 550 - 540 is 20.
    size(0, 0); // minimised
    EXPECT_EQ(send(WM_MOUSEMOVE, 10, 550), std::pair(20, 20));
}

TEST_F(StateMachineTest, TheViewIsLetGoWithTheButtonAndWithTheFocus)
{
    GlWindow window;
    WorldCamera& view = GraphicsManager::Instance().GetCamera();
    for (uint32_t message : {WM_RBUTTONUP, WM_KILLFOCUS})
    {
        window.MoveCursor({30, 40});
        // Lets the frame take note of the cursor, so that the drag begins at 30.
        FrameAfter(1);
        view.StartCameraDrag();
        window.MoveCursor({500, 40});
        FrameAfter(1);
        EXPECT_EQ(CurrentFrame.CursorPos.X, 30) << "what hangs on the cursor stays there";
        Machine.OnMessage(message, 0, 0);
        // Letting go puts the real cursor back to where the drag began.
        EXPECT_EQ(window.CursorPosition().X, 30);
        // Brings the camera up to date first; a drag that still went on would then show in the
        // second call.
        view.FollowMouse(0);
        glm::vec3 before = view.GetCamera().GetPosition();
        view.FollowMouse(100);
        EXPECT_EQ(view.GetCamera().GetPosition(), before) << message;
    }
}

TEST_F(StateMachineTest, AStateMayBeLeftInAnyStepOfTheFrame)
{
    // Call is the one in which the exit is requested, Calls all that the frame should then make.
    struct Case
    {
        const char* Call;
        const char* Calls;
    };
    // 61 ms make three steps and a slow tick due before the frame. Once a call has asked for the
    // exit, the rest is dropped: after the first step neither the other two nor the slow tick
    // come.
    constexpr Case cases[] = {
        {"step ", "step exit "}, {"slow ", "step step step slow exit "}, {"frame ", "step step step slow frame exit "}};
    for (const Case& c : cases)
    {
        Machine.SetState(&State);
        State.TakeCalls();
        State.OnCall = [&](const std::string& call)
        {
            if (call == c.Call)
            {
                // The request is granted at once but carried out after the call has returned.
                EXPECT_TRUE(Machine.RequestExit());
                EXPECT_EQ(Machine.GetCurrentState(), &State); // which must not end in its own call
            }
        };
        EXPECT_EQ(FrameAfter(61), c.Calls);
        EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
        State.OnCall = [](const std::string&) {};
        FrameAfter(100);
    }
}

TEST_F(StateMachineTest, AManagerMayAskForAnotherStateInEachOfItsCalls)
{
    struct Asking : MessageObserver, ITimer
    {
        void OnRecord(const NetMessage&) override { Ask(); }
        void OnTimer(int32_t, uintptr_t) override { Ask(); }
        bool OnWindowMessage(uint32_t, uintptr_t, intptr_t) override
        {
            Ask();
            return true;
        }
        // Asks for the exit and checks that the loading state is still the current one, since its
        // own code is further up the stack.
        void Ask()
        {
            auto& machine = StateMachineManager::Instance();
            EXPECT_TRUE(machine.RequestExit());
            EXPECT_EQ(machine.GetCurrentState(), &machine.GetLoadingState());
        }
    };
    Asking manager;
    MessageSubject::Instance().Attach(1, &manager);
    MessageSubject::Instance().AddWindowReceiver(&manager);
    // Three ways into a manager: by a record, by a window message and by a timer.
    const std::function<void()> calls[] = {
        [&] { Machine.GetCurrentState()->OnNetMessage(NetMessage(MakeRecord(1, 4))); },
        [&] { Machine.OnMessage(WM_CHAR, 'a', 0); },
        [&]
        {
            TimerManager::Instance().AddTimer(&manager, 1, 0, false, 0);
            // 51 ms is just past the slow tick, so the timer gets its turn in this frame.
            FrameAfter(51);
        },
    };
    for (const auto& call : calls)
    {
        Machine.SetState(&Machine.GetLoadingState());
        call();
        EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
    }
}

TEST_F(StateMachineTest, ASwitchInsideASwitchFollowsIt)
{
    TestState next;
    std::string calls;
    // SetState is called again while the old state is being left, thus in the middle of the first
    // switch.
    State.OnCall = [&](const std::string& call)
    {
        calls += "old " + call;
        if (call == "exit ")
        {
            Machine.SetState(&Machine.GetExitState());
        }
    };
    next.OnCall = [&](const std::string& call) { calls += "new " + call; };
    Machine.SetState(&next);
    // The inner switch waits for the outer one: the new state is entered in full and then left, so
    // no state misses its enter or exit.
    EXPECT_EQ(calls, "old exit new enter new exit ");
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
}

TEST_F(StateMachineTest, ALockedStateIsNeitherLeftNorEnteredOnRequest)
{
    // First the present state refuses to be left, then the exit state refuses to be entered. In
    // both cases nothing is called and the state stays.
    State.SetCanSwitch(false);
    EXPECT_FALSE(Machine.RequestExit());
    State.SetCanSwitch(true);
    Machine.GetExitState().SetCanSwitch(false);
    EXPECT_FALSE(Machine.RequestExit());
    EXPECT_EQ(Machine.GetCurrentState(), &State);
    EXPECT_EQ(State.TakeCalls(), "");
}

// The records of a whole session over a real connection; the switch comes before the record is passed on, but for the
// first.
TEST_F(StateMachineTest, TheServerLeadsThroughTheStates)
{
    struct Observer : MessageObserver
    {
        void OnRecord(const NetMessage& message) override
        {
            // Notes the state along with the record, which shows whether a switch came before or
            // after the record was passed on.
            Seen.emplace_back(message.GetIdentifier(), StateMachineManager::Instance().GetCurrentState());
        }
        std::vector<std::pair<uint16_t, MainStateBase*>> Seen;
    };
    Observer observer;
    for (uint16_t identifier : {3, 10002, 10006, 10102})
    {
        MessageSubject::Instance().Attach(identifier, &observer);
    }
    PracticeServer server;
    Machine.SetState(&Machine.GetLogoState());
    NetClient::Instance().Connect("127.0.0.1", server.GetPort());
    Machine.Frame();

    std::vector<std::byte> accepted = MakeRecord(3, 5), roles = MakeRecord(10002, 462), world = MakeRecord(10006, 72);
    accepted[4] = std::byte(1);
    roles[4] = std::byte(2);
    std::fill(world.begin() + NetMessage::HeaderSize, world.end(), std::byte()); // a place that there is
    // 10002 and 10006 are sent twice, because their effect depends on the state: after the first
    // 10002 the logo state is still there when 3 arrives, while the second one is seen in the
    // adapter state.
    for (const auto& record : {roles, accepted, world, roles, world, MakeRecord(10102, 12)})
    {
        server.Send(record);
    }
    // The records come over a connection in their own time, so frames run until five of the six
    // have been seen; the sixth is held back.
    while (observer.Seen.size() < 5)
    {
        Machine.Frame();
        Clock::Sleep(1);
    }
    // The second 10006 waits in the world until its map is there.
    const std::vector<std::pair<uint16_t, MainStateBase*>> expected = {{10002, &Machine.GetLogoState()},
                                                                       {3, &Machine.GetLogoState()},
                                                                       {10006, &Machine.GetLoginState()},
                                                                       {10002, &Machine.GetAdapterState()},
                                                                       {10102, &Machine.GetMainState()}};
    EXPECT_EQ(observer.Seen, expected);
    Machine.SetState(nullptr); // the map is being read
}

TEST_F(StateMachineTest, TheClientMayBeReplacedInsideARecord)
{
    PracticeServer server;
    NetClientCreate().Connect("127.0.0.1", server.GetPort());
    Machine.Frame();
    server.Send(MakeRecord(1, 8));
    server.Send(MakeRecord(2, 8));
    // Replaces the client while the old one is still passing on a record, with the next one
    // perhaps already received.
    State.OnCall = [](const std::string& call)
    {
        if (call == "1 ")
        {
            NetClientCreate();
        }
    };
    std::string calls;
    while (calls.find("1 ") == calls.npos)
    {
        calls += FrameAfter(1);
    }
    // One more frame, in which a record left over from the old client would show up.
    calls += FrameAfter(1);
    EXPECT_EQ(calls.find("2 "), calls.npos);
}

TEST_F(StateMachineTest, WithoutADeviceTheGameEndsAsAFailure)
{
    struct BareWindow : GlWindow
    {
        // Stands for a system on which no graphics can be set up.
        bool MakeContextCurrent() override { return false; }
    };
    auto start = []
    {
        BareWindow window;
        StateMachineManager::Instance().StartUp();
    };
    // The start runs in a process of its own, so that its exit does not end the tests; the text is
    // looked for in its error output.
    EXPECT_EXIT(start(), testing::ExitedWithCode(EXIT_FAILURE), "no device");
}
