/*
 * Locks one action with two keys. Adding a key twice or removing it twice answers false, the list
 * is empty after both have gone, and the list of another action stays empty throughout.
 */
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"

#include <gtest/gtest.h>

TEST(BehaviorMutexRegistry, AnActionWaitsUntilTheLastKeyHasGone)
{
    BehaviorMutexList& stall = BehaviorMutexRegistry::Instance().GetList(GuardedAction::OpenStall);
    const BehaviorMutexKey follow, fight;
    EXPECT_TRUE(stall.Add(follow));
    EXPECT_FALSE(stall.Add(follow));
    EXPECT_TRUE(stall.Add(fight));
    EXPECT_TRUE(BehaviorMutexRegistry::Instance().GetList(GuardedAction::Walk).IsEmpty());
    EXPECT_TRUE(stall.Remove(follow));
    EXPECT_FALSE(stall.Remove(follow));
    EXPECT_FALSE(stall.IsEmpty());
    EXPECT_TRUE(stall.Remove(fight));
    EXPECT_TRUE(stall.IsEmpty());
}
