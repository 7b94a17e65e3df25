/*
 * Compares digests of texts of 0, 14, 80 and 56 bytes. With 56, the end mark and the 8 bytes of
 * length make 65, which needs a second block of 64.
 */
#include "Lib_Base/Inc/MD5.h"

#include <gtest/gtest.h>

TEST(MD5, GivesTheDigestsOfTheStandard)
{
    EXPECT_EQ(MD5String(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(MD5String("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(MD5String("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");
    // The length no longer fits behind the text.
    EXPECT_EQ(MD5String(std::string(56, 'a')), "3b0c8ac703f828b04c6c197006d17218");
}
