/*
 * Waits for each lookup: localhost becomes numeric, while empty, numeric and unresolvable names
 * come back unchanged.
 */
#include "platform/net/Host.h"

#include <gtest/gtest.h>

TEST(HostAddress, NamesGiveAddresses)
{
    EXPECT_EQ(ResolveHostAddress("localhost").get(), "127.0.0.1");
    for (const char* host : {"", "10.0.0.7", "nobody.invalid"})
    {
        EXPECT_EQ(ResolveHostAddress(host).get(), host);
    }
}
