#pragma once

#include "core/message/NetMessage.h"
#include "Lib_Base/Inc/GameManager.h"

#include <span>
#include <vector>

class StateMachineManager;

// A place in the list of a state.
struct StateManager
{
    GameManager& (*Begin)();
    void (*Release)();
    void (*Destroy)();
};

void ReleaseManager(GameManager& manager);

// Begins and ends with the state.
template <typename T>
constexpr StateManager Manager = {[]() -> GameManager& { return T::BeginAnew(); },
                                  [] { ReleaseManager(T::Instance()); }, T::Destroy};

// Rests when the state ends, and keeps what it knows for the next one that lists it.
template <typename T>
constexpr StateManager Resting = {Manager<T>.Begin, Manager<T>.Release, [] {}};

// Begins with the state and serves the whole game from then on.
template <typename T>
constexpr StateManager Lasting = {Manager<T>.Begin, [] {}, [] {}};

// One of the game's states. The managers and windows in its list begin and run in that order. They end in reverse: all
// are released before the first is gone.
class MainStateBase
{
public:
    // The title stands in the lines that the state prints.
    MainStateBase(StateMachineManager& owner, const char* title, std::span<const StateManager> list = {})
        : Owner(owner), Title(title), List(list)
    {
    }
    MainStateBase(const MainStateBase&) = delete;
    MainStateBase& operator=(const MainStateBase&) = delete;

    virtual void Enter();
    virtual void Exit();

    virtual void Update();   // every frame
    virtual void SlowTick(); // more than 50 ms apart
    virtual void Step();     // every 20 ms

    // Both go to the current data-stream control.
    virtual bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);
    virtual void OnNetMessage(const NetMessage& message);

    // Nothing happens, and false, when this state is not the current one or one of both does not allow the switch.
    bool SwitchTo(MainStateBase& target);
    void SetCanSwitch(bool allowed) { SwitchAllowed = allowed; }

protected:
    ~MainStateBase() = default;

    StateMachineManager& Owner;

private:
    void CallAll(void (GameManager::*function)());

    const char* const Title;
    const std::span<const StateManager> List;
    std::vector<GameManager*> Running; // the same, while the state is the current one
    bool SwitchAllowed = true;
};
