#pragma once

#include "game/AdapterState.h"
#include "game/ExitState.h"
#include "game/LoadingState.h"
#include "game/LoginState.h"
#include "game/LogoState.h"
#include "game/MainState.h"
#include "Lib_Base/Inc/Singleton.h"
#include "session/GameStates.h"

#include <optional>

// Owns the states of the game and runs the current one: logo, login, adapter, main, exit. Logic thread only.
class StateMachineManager final : public IGameStates, public Singleton<StateMachineManager>
{
public:
    StateMachineManager();
    ~StateMachineManager();

    // The first and the last step of the game. The thread owns the window's OpenGL context in between.
    void StartUp();
    void Shutdown();

    // Leaves the current state and enters the new one, also when both are the same; null leaves only. It waits for the
    // end of a HoldState() and of a switch before it.
    void SetState(MainStateBase* state);
    MainStateBase* GetCurrentState() const { return Current; }

    // False when the current state or the target does not allow the switch. Out of the world only the exit leads.
    bool RequestLogo() override { return Current && Current != &Main && Current->SwitchTo(Logo); }
    bool RequestLogin() override { return Current && Current != &Main && Current->SwitchTo(Login); }
    bool RequestExit() override { return Current && Current->SwitchTo(Exit); }

    LogoState& GetLogoState() { return Logo; }
    LoginState& GetLoginState() { return Login; }
    AdapterState& GetAdapterState() { return Adapter; }
    LoadingState& GetLoadingState() { return Loading; }
    MainState& GetMainState() { return Main; }
    ExitState& GetExitState() { return Exit; }

    // A window message; mouse positions are scaled on the way.
    void OnMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);

    // Whatever calls managers and windows does so in here: if they ask for another state, it begins after the call, so
    // that nobody ends inside his own.
    template <typename Call>
    void HoldState(Call call)
    {
        bool held = std::exchange(Held, true);
        call();
        Held = held;
        SwitchToNext();
    }

    // The state may change after every step of the frame.
    void Frame();

private:
    void SwitchToNext();
    void PumpNetwork();
    void OnConnectionLost();
    void TakeTime(uint64_t now);
    void RunSteps(uint64_t now);
    void RunSlowTick(uint64_t now);
    intptr_t PreprocessWindowMessage(uint32_t message, intptr_t lParam);

    LogoState Logo{*this};
    LoginState Login{*this};
    AdapterState Adapter{*this};
    LoadingState Loading{*this};
    MainState Main{*this};
    ExitState Exit{*this};
    MainStateBase* Current = nullptr;
    std::optional<MainStateBase*> Next; // asked for
    bool Held = false;                  // it has to wait

    uint64_t LastFrameTime;
    uint64_t LastStepTime; // up to which the fixed steps have run
    uint64_t LastSlowTickTime;
};
