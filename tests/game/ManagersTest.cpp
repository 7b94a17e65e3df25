/*
 * Compares two lists that must fit together: the phases that each manager overrides and the calls
 * that the states make. The calls of six states are gathered into a set of pairs of name and
 * phase, and each phase overridden by a manager must be among them.
 */
#include "game/StateMachineManager.h"

#include <gtest/gtest.h>
#include <set>

// What a manager does in a phase that no state calls would never happen.
TEST(Managers, EachHasItsPlaceInTheOrders)
{
    auto& machine = StateMachineManager::Instance();
    // Written out by hand: a new state has to be added here, or its calls do not count.
    const MainStateBase* states[] = {&machine.GetLogoState(),    &machine.GetLoginState(), &machine.GetAdapterState(),
                                     &machine.GetLoadingState(), &machine.GetMainState(),  &machine.GetExitState()};
    std::set<std::pair<std::string_view, Phase>> called;
    for (const MainStateBase* state : states)
    {
        const StateCalls& calls = state->GetCalls();
        for (const ManagerCalls* each : {&calls.Enter, &calls.Update, &calls.SlowTick, &calls.Step, &calls.Exit})
        {
            for (const ManagerCall& call : *each)
            {
                called.emplace(call.Who->Name, call.What);
            }
        }
    }
    using enum Phase;
    std::set<std::string_view> names;
    for (const Manager& manager : GetManagers())
    {
        // The pairs are told apart by name, so with two managers of one name the calls of one
        // would hide what the other lacks.
        EXPECT_TRUE(names.insert(manager.Name).second) << manager.Name << " names two";
        for (Phase phase : {SetUp, Update, EndUpdate, SlowTick, Step, Release})
        {
            // Checked in one direction: a call for a phase that the manager does not override
            // passes.
            EXPECT_TRUE(!manager.Overrides(phase) || called.contains({manager.Name, phase}))
                << manager.Name << ", phase " << int(phase);
        }
    }
}
