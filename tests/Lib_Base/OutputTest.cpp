/*
 * Sends standard output into a pipe that nobody reads at first. PrintLine has to return all the
 * same, and FlushOutput passes the lines on later, whole and in order.
 */
#include "Lib_Base/Inc/Output.h"

#include <array>
#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

TEST(Output, WaitsForItsReaderWithoutHoldingUpTheGame)
{
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    int usual = dup(STDOUT_FILENO);
    dup2(ends[1], STDOUT_FILENO);
    close(ends[1]);
    std::string printed, read;
    // 800 lines of 504 bytes, 403200 in all.
    for (int i = 100; i < 900; ++i)
    {
        std::string line = std::to_string(i) + std::string(500, '.');
        PrintLine("%s", line.c_str());
        printed += line + '\n';
    }
    while (read.size() < printed.size())
    {
        FlushOutput(); // far more than a pipe holds
        std::array<char, 1 << 16> part;
        read.append(part.data(), size_t(::read(ends[0], part.data(), part.size())));
    }
    // Restored before the check, so that a failure is not printed into the pipe.
    dup2(usual, STDOUT_FILENO);
    EXPECT_EQ(read, printed);
    close(usual);
    close(ends[0]);
}
