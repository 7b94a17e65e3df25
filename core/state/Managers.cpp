/*
 * Maps the manager names in the state orders to functions that operate on those singletons.
 * FindCalls() looks a name up in the table, and FindCall() picks the function for a phase, or null
 * where the class lacks the operation. Nulls are left out, so the lists can be run without a test.
 * The functions look for the manager when they run, not when the lists are made.
 */
#include "core/message/DataStreamControlManager.h"
#include "core/session/AccountLogin.h"
#include "core/session/AdapterStateLogic.h"
#include "core/session/AutomaticEntry.h"
#include "core/session/ChangeLineLogic.h"
#include "core/session/KeepLiveManager.h"
#include "core/session/LoginServerManage.h"
#include "core/session/LogoLogic.h"
#include "core/session/ServerTime.h"
#include "core/session/WindowsCaptionManager.h"
#include "core/state/ManagerOrder.h"
#include "Show/view/QZ3DAlphaBlendOutput.h"

#include <algorithm>

namespace
{
// Null when T lacks the operation.
template <typename T, typename Operation>
ManagerCall IfPresent(Operation)
{
    // The operations below name the member in their return type, so for a class without it they
    // are not invocable, and no call is compiled.
    if constexpr (std::is_invocable_v<Operation, T&>)
    {
        return [](uint32_t)
        {
            // A manager that was not set up, or is destroyed already, is passed over.
            if (T::Exists())
            {
                Operation()(T::Instance());
            }
        };
    }
    return nullptr;
}

// Only this brings a manager to life.
template <typename T>
void SetUp(uint32_t enterCount)
{
    // Has to be tested first: the test below would also match a SetUp that takes the count, and
    // then call it without one.
    if constexpr (requires { T::Instance().SetUp(enterCount); })
    {
        T::BeginAnew().SetUp(enterCount);
    }
    else if constexpr (requires { &T::SetUp; })
    {
        T::BeginAnew().SetUp();
    }
    else
    {
        T::BeginAnew();
    }
}

template <typename T>
ManagerCall FindCall(Phase phase)
{
    switch (phase)
    {
    case Phase::SetUp: return SetUp<T>;
    case Phase::Update: return IfPresent<T>([](auto& manager) -> decltype(manager.Update()) { manager.Update(); });
    case Phase::EndUpdate:
        return IfPresent<T>([](auto& manager) -> decltype(manager.EndUpdate()) { manager.EndUpdate(); });
    case Phase::SlowTick:
        return IfPresent<T>([](auto& manager) -> decltype(manager.SlowTick()) { manager.SlowTick(); });
    case Phase::Step: return IfPresent<T>([](auto& manager) -> decltype(manager.Step()) { manager.Step(); });
    case Phase::Release: return IfPresent<T>([](auto& manager) -> decltype(manager.Release()) { manager.Release(); });
    case Phase::Destroy: return [](uint32_t) { T::Destroy(); };
    }
    return nullptr;
}

struct Manager
{
    // It may differ from the name of the class: TimeTools stands for ServerTime.
    std::string_view Name; // in the orders
    ManagerCall (*Find)(Phase);
};

// The classes that have landed, by area. One line brings a class into every order that names it; it is a singleton and
// has those of SetUp() or SetUp(enterCount), Update(), EndUpdate(), SlowTick(), Step() and Release() that it needs.
constexpr Manager Managers[] = {
    // Messages
    {"DataStreamControlManager", FindCall<DataStreamControlManager>},

    // Display
    {"AlphaBlendOutputRegistry", FindCall<AlphaBlendOutputRegistry>},

    // Session
    {"AccountLogin", FindCall<AccountLogin>},
    {"AdapterStateLogic", FindCall<AdapterStateLogic>},
    {"AutomaticEntry", FindCall<AutomaticEntry>},
    {"ChangeLineLogic", FindCall<ChangeLineLogic>},
    {"KeepLiveManager", FindCall<KeepLiveManager>},
    {"LoginServerManage", FindCall<LoginServerManage>},
    {"LogoLogic", FindCall<LogoLogic>},
    {"TimeTools", FindCall<ServerTime>},
    {"WindowsCaptionManager", FindCall<WindowsCaptionManager>},
};
}

std::vector<ManagerCall> FindCalls(ManagerOrder order, std::initializer_list<Phase> phases)
{
    std::vector<ManagerCall> calls;
    for (const OrderEntry& entry : order)
    {
        auto manager = std::ranges::find(Managers, entry.Manager, &Manager::Name);
        // Names that the table lacks are skipped without a word.
        if (manager == std::end(Managers))
        {
            continue;
        }
        // An entry's own phase replaces those of the caller. Otherwise one manager gets all phases
        // before the next: A and B with Release and Destroy give A.Release, A.Destroy, B.Release,
        // B.Destroy.
        for (Phase phase : entry.Only ? std::vector{*entry.Only} : std::vector(phases))
        {
            if (ManagerCall call = manager->Find(phase))
            {
                calls.push_back(call);
            }
        }
    }
    return calls;
}
