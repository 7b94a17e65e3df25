#include "platform/Clock.h"
#include "platform/net/Host.h"

#include <gtest/gtest.h>

TEST(HostAddress, NamesGiveAddressesWithinTwoSeconds)
{
    EXPECT_EQ(ResolveHostAddress("localhost"), "127.0.0.1");
    Clock::SetByHand(1, 0);
    for (const char* host : {"", "10.0.0.7", "nobody.invalid"})
    {
        EXPECT_EQ(ResolveHostAddress(host), host);
    }
    EXPECT_LE(Clock::Milliseconds(), 2010u);
}
