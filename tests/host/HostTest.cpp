#include "tests/GameFolder.h"
#include "tests/Picture.h"

#include <cstdlib>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace
{
int Play(const std::string& options, const std::string& environment = "")
{
    std::string command =
        environment + "'" BINARY_FOLDER "/host' --offscreen --module '" BINARY_FOLDER "/libfakegame.so' " + options;
    int status = system(command.c_str());
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}
}

TEST(Host, ShowsAndSavesTheFramesThatWereAskedFor)
{
    GameFolder folder;
    folder.Write("config.ini", "[SYSTEM]\nSCREENWIDTH=31\nSCREENHEIGHT=20\n");
    ASSERT_EQ(Play("--frames 3 --screenshot last.png key=secret"), 0);

    Picture picture = ReadPicture("last.png");
    EXPECT_EQ(picture.Width, 31);
    ASSERT_EQ(picture.Pixels.size(), 31u * 20u);
    EXPECT_EQ(picture.Pixels.front(), 0xFF00FF00);
    EXPECT_EQ(picture.Pixels.back(), 0xFF0000FF);
}

TEST(Host, ReadsParametersFromAFile)
{
    GameFolder folder;
    folder.Write("parameters", "key=secret\nhangs=\n");
    EXPECT_EQ(Play("--frames 1 --patience 0 --parameters parameters"), 3);
    EXPECT_EQ(Play("--frames 1 --patience 0 --parameters -", "echo hangs= | "), 3);
    EXPECT_EQ(Play("--frames 1 --parameters missing"), 2);
}

TEST(Host, NeedsNoStandardStreams)
{
    GameFolder folder;
    EXPECT_EQ(Play("--frames 1 <&- >&- 2>&-"), 0);
}

TEST(Host, NeedsNoDesktopBehindItsDisplay)
{
    GameFolder folder;
    EXPECT_EQ(Play("--frames 1", "env -u DBUS_SESSION_BUS_ADDRESS DISPLAY=:77 "), 0);
}

TEST(Host, FailsWithoutThem)
{
    GameFolder folder;
    EXPECT_EQ(Play("--frames 1 --screenshot missing/last.png"), 1);
    EXPECT_EQ(Play("--frames 1 flawed="), 1);
    EXPECT_EQ(Play("--frames 1 --patience 0 hangs="), 3);
    EXPECT_EQ(Play("--frames none"), 2);
    EXPECT_EQ(Play("--frames 1 --screenshot ''"), 2);
    EXPECT_EQ(Play("--folder missing"), 2);
    EXPECT_EQ(Play("--frames 1 --module missing.so"), 1);
}

TEST(Host, GivesUpThoughNobodyReadsWhy)
{
    GameFolder folder;
    int ends[2];
    ASSERT_EQ(pipe2(ends, O_NONBLOCK), 0);
    while (write(ends[1], "full", 4) > 0)
    {
    }
    std::string full = "/proc/self/fd/" + std::to_string(ends[1]);
    EXPECT_EQ(Play("--frames 1 --patience 0 hangs= 2>" + full, "timeout -s KILL 30 "), 3);
    close(ends[0]);
    close(ends[1]);
}

TEST(Host, EndsInGoodOrderWithItsTerminal)
{
    GameFolder folder;
    EXPECT_EQ(Play("alone="), 0);
}
