/*
 * Drives the game from one state to the next and runs its frames. StartUp builds graphics, scripts
 * and interface before the first state, and Shutdown leaves the last state before it takes them
 * down. A frame reads mouse and network, makes up the fixed steps that are due, runs the slow tick
 * and then updates and draws. Switches go through Next and Held, so a state is never replaced in
 * the middle of its own Enter or Exit.
 */
#include "game/StateMachineManager.h"

#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "core/script/LuaSystem.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "platform/Clock.h"
#include "platform/Text.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"
#include "Show/sound/BGMPlayer.h"
#include "UILogic/UIModule.h"

#include <algorithm>
#include <cstdlib>

namespace
{
constexpr uint32_t SlowTickTime = 50;

// A game that stood still for longer, like a computer that slept, does not make up for the rest: that would hold it up
// again.
constexpr uint64_t LongestCatchUp = 60 * 1000;

// Their position counts from the window's corner.
constexpr uint32_t ScaledMessages[] = {WM_MOVE,          WM_MOUSEMOVE,   WM_LBUTTONDOWN,   WM_LBUTTONUP,
                                       WM_LBUTTONDBLCLK, WM_RBUTTONDOWN, WM_RBUTTONUP,     WM_RBUTTONDBLCLK,
                                       WM_MBUTTONDOWN,   WM_MBUTTONUP,   WM_MBUTTONDBLCLK, WM_MOUSEWHEEL};

[[noreturn]] void EndWithoutDevice(Window& window)
{
    LogSys("no device for the window");
    window.ShowError(u"Fatal Error", u"Direct3D device creation failed!");
    // _Exit does not write out buffers, so this has to be done by hand.
    FlushOutput();
    _Exit(EXIT_FAILURE); // the host's thread goes on until here, so no destructor may run
}

// Before anything is shown: some of it may have come in the last game.
void StartDownloads()
{
    const auto get = [](const char16_t* name) { return WideToUtf8(ClientConfig::Instance().GetParameter(name)); };
    ResourceDownloadManager& downloads = ResourceDownloadManager::Instance();
    downloads.SetUp(get(u"resourceurl"), get(u"localversion"), get(u"resourceversion"));
    downloads.Start();
}

// The view turns before anybody asks where things stand in the picture. Its hidden cursor stays where it was.
void ReadMouse()
{
    if (const Window* window = GameWindow::Get())
    {
        const Window::Point mouse = CurrentFrame.Place.ToPicture(window->CursorPosition());
        WorldCamera& view = GraphicsManager::Instance().GetCamera();
        view.FollowMouse(mouse.X);
        CurrentFrame.CursorPos = view.IsDragged() ? CurrentFrame.CursorPos : mouse;
    }
}
}

// The three times start equal, so the first frame counts from here and includes what StartUp took.
StateMachineManager::StateMachineManager()
    : LastFrameTime(Clock::Milliseconds()), LastStepTime(LastFrameTime), LastSlowTickTime(LastFrameTime)
{
    GameStates = this;
}

StateMachineManager::~StateMachineManager()
{
    GameStates = nullptr;
}

void StateMachineManager::StartUp()
{
    StartDownloads();
    Window& window = *GameWindow::Get();
    if (!GraphicsManager::Instance().Init(window))
    {
        EndWithoutDevice(window);
    }
    CurrentFrame.Place.SetWindowSize(window.ClientSize());
    PrintLine("create and initialize script module ...");
    LuaSystem::Instance();
    InitUI();
    SetState(&Logo);
}

void StateMachineManager::Shutdown()
{
    // First of all, as the state's Exit may still need scripts, interface and graphics.
    SetState(nullptr);
    ResourceDownloadManager::Destroy();
    NetClient::Destroy(); // the process may go on
    TimerManager::Destroy();
    ReleaseUI();
    LuaSystem::Destroy();
    GraphicsManager::Destroy();
    BGMPlayer::Destroy();
    GameWindow::Get()->ReleaseContext();
    FlushOutput();
}

// Null is a real target and means no state; an empty Next means that no switch is wanted. While
// Held is set the wish is only noted, and a later one replaces it.
void StateMachineManager::SetState(MainStateBase* state)
{
    Next = state;
    SwitchToNext();
}

void StateMachineManager::SwitchToNext()
{
    // A loop, because Enter or Exit may ask for a further state. If A's Enter asks for B, the
    // inner call finds Held set and returns; A's Enter finishes, then the next round leaves A and
    // enters B.
    while (Next && !Held)
    {
        Held = true;
        // Next is emptied before Exit and Enter run. Emptied afterwards, it would lose a wish made
        // in them.
        MainStateBase* next = *std::exchange(Next, std::nullopt);
        if (Current)
        {
            Current->Exit();
        }
        Current = next;
        if (Current)
        {
            Current->Enter();
        }
        Held = false;
    }
}

void StateMachineManager::OnMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if (message == WM_CONNECTION_LOST && NetClient::Instance().GetState() != NetClient::State::Lost)
    {
        return; // the player has begun another one, while this was on its way through the host
    }
    if (message == WM_RBUTTONUP || message == WM_KILLFOCUS)
    {
        GraphicsManager::Instance().GetCamera().StopCameraDrag(); // whoever gets the message
    }
    const Window* window = GameWindow::Get();
    // Only the main state with a player, or without a window, gets to handle the closing itself.
    // Otherwise the game goes straight to the exit state.
    bool asksFirst = Current == &Main && (!window || window->HasPlayer());
    if (message == WM_CLOSE && !asksFirst)
    {
        SetState(&Exit);
    }
    if (Current)
    {
        HoldState([&] { Current->OnWindowMessage(message, wParam, PreprocessWindowMessage(message, lParam)); });
    }
}

intptr_t StateMachineManager::PreprocessWindowMessage(uint32_t message, intptr_t lParam)
{
    Window::Point point{LowWord(lParam), HighWord(lParam)};
    if (message == WM_SIZE)
    {
        CurrentFrame.Place.SetWindowSize(point);
    }
    if (std::ranges::find(ScaledMessages, message) == std::end(ScaledMessages))
    {
        return lParam;
    }
    Window::Point scaled = CurrentFrame.Place.ToPicture(point);
    return PackWords(scaled.X, scaled.Y);
}

void StateMachineManager::Frame()
{
    ReadMouse();
    PumpNetwork();
    uint64_t now = Clock::Milliseconds();
    TakeTime(now);
    RunSteps(now);
    RunSlowTick(now);
    HoldState(
        [this]
        {
            if (Current)
            {
                Current->Update();
            }
            GraphicsManager::Instance().FrameUpdate();
            if (UI::GUIManager::Exists())
            {
                UI::GUIManager::Instance().Render();
            }
            GraphicsManager::Instance().Render(CurrentFrame.Elapsed);
        });
    MessageSubject::Instance().EndFrame();
    FlushOutput();
}

void StateMachineManager::PumpNetwork()
{
    if (!NetClient::Exists())
    {
        return;
    }
    NetClient::Instance().Service();
    // A handler of a record may replace the client.
    while (NetClient::Exists())
    {
        if (NetClient::Instance().GetState() == NetClient::State::Lost)
        {
            OnConnectionLost();
            return;
        }
        // Asked anew for each packet, after the check for a lost connection: once it is lost,
        // packets still waiting are not handed out.
        auto packet = NetClient::Instance().PopPacket();
        if (!packet)
        {
            return;
        }
        if (Current)
        {
            Current->OnNetMessage(*packet);
        }
    }
}

void StateMachineManager::OnConnectionLost()
{
    Window* window = GameWindow::Get();
    if (window && Current != &Exit)
    {
        // Takes the way through the window, so it comes back in OnMessage, which drops it if the
        // client is no longer lost by then.
        window->Send(WM_CONNECTION_LOST, 0, 0);
    }
}

void StateMachineManager::TakeTime(uint64_t now)
{
    // The min keeps the unsigned subtraction from wrapping when the clock is still below a minute:
    // at 1 ms the result is 0.
    const uint64_t earliest = now - std::min(now, LongestCatchUp);
    LastStepTime = std::clamp(LastStepTime, earliest, now);
    CurrentFrame.Elapsed = uint32_t(now - std::clamp(LastFrameTime, earliest, now));
    LastFrameTime = now;
}

void StateMachineManager::RunSteps(uint64_t now)
{
    CurrentFrame.Steps = 0;
    // With steps of 20 ms and 50 ms behind, two steps run and 10 ms stay for the next frame, so
    // StepPart is 0.5. At exactly 20 ms no step runs yet and StepPart is 1. TakeTime must come
    // first, as it limits how far behind this can be.
    while (now - LastStepTime > FrameInfo::StepTime)
    {
        LastStepTime += FrameInfo::StepTime;
        if (Current)
        {
            HoldState([this] { Current->Step(); });
        }
        ++CurrentFrame.Steps;
    }
    CurrentFrame.StepPart = float(now - LastStepTime) / float(FrameInfo::StepTime);
}

void StateMachineManager::RunSlowTick(uint64_t now)
{
    if (now - LastSlowTickTime <= SlowTickTime)
    {
        return;
    }
    // Set to now and not moved on by 50 ms: after a gap of 180 ms there is one tick, and the
    // missed ones are not made up.
    LastSlowTickTime = now;
    if (Current)
    {
        HoldState([this] { Current->SlowTick(); });
    }
    // Timers, downloads and the interface go on even when there is no current state.
    HoldState([] { TimerManager::Instance().Update(); });
    HoldState([] { ResourceDownloadManager::Instance().Update(); });
    HoldState(UITick);
}
