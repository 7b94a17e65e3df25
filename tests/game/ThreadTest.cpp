/*
 * Starts threads whose Run() spins until asked to stop, or returns at once, and checks what Start,
 * Stop and IsRunning answer before, during and after a run.
 */
#include "Lib_Base/Inc/IQ4Thread.h"

#include <gtest/gtest.h>

TEST(Thread, StopsAndStartsAgain)
{
    struct Counter : IQ4Thread
    {
        void Run() override
        {
            ++Runs;
            while (!IsStopRequested())
            {
                std::this_thread::yield();
            }
        }
        int Runs = 0;
    };
    Counter thread;
    EXPECT_FALSE(thread.Stop());
    for (int run = 0; run < 3; ++run)
    {
        EXPECT_TRUE(thread.Start());
        EXPECT_FALSE(thread.Start());
        EXPECT_TRUE(thread.Stop()); // perhaps before the thread has begun
        while (thread.IsRunning())
        {
            std::this_thread::yield();
        }
        EXPECT_FALSE(thread.Stop());
    }
    // Read only once IsRunning() has turned false. It must be 3: a stop that comes before the
    // thread has begun may not make it skip Run().
    EXPECT_EQ(thread.Runs, 3);
}

TEST(Thread, HasStartedEvenWhenItEndsAtOnce)
{
    struct Short : IQ4Thread
    {
        void Run() override {}
    };
    Short thread;
    for (int run = 0; run < 200; ++run)
    {
        ASSERT_TRUE(thread.Start());
        while (thread.IsRunning())
        {
            std::this_thread::yield();
        }
    }
}
