#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

// What a state asks of its managers and windows, as GameManager describes it. Each begins to live before the first is
// set up, as they may need each other there.
enum class Phase
{
    Begin,
    SetUp,
    Update,
    EndUpdate,
    SlowTick,
    Step,
    Release,
    Destroy
};

// One place in an order. A manager that does not exist yet has its place all the same and is left out.
struct OrderEntry
{
    constexpr OrderEntry(const char* manager) : Manager(manager) {}
    constexpr OrderEntry(const char* manager, Phase only) : Manager(manager), Only(only) {}

    std::string_view Manager;
    std::optional<Phase> Only; // without it, all that the list is about
};
using ManagerOrder = std::span<const OrderEntry>;

// Each list in its order; the lists for windows follow those for the logic when a state begins, and come first when it
// ends.
struct StateOrder
{
    ManagerOrder SetUpLogic = {};
    ManagerOrder SetUpWindows = {};
    ManagerOrder Update = {};
    ManagerOrder SlowTick = {};
    ManagerOrder Step = {};
    ManagerOrder TearDownWindows = {};
    ManagerOrder TearDownLogic = {};
};

// A class that the orders can call, under its name in them.
struct Manager
{
    std::string_view Name;
    void (*Run)(Phase);
    bool (*Overrides)(Phase); // whether it does something then
};
std::span<const Manager> GetManagers();

struct ManagerCall
{
    const Manager* Who;
    Phase What;
};
using ManagerCalls = std::vector<ManagerCall>;

// What an order comes to with the classes that there are.
struct StateCalls
{
    explicit StateCalls(const StateOrder& order);

    ManagerCalls Enter, Update, SlowTick, Step, Exit;
};
