/*
 * Runs the real host as a separate process with the fake game as its module, and judges it by its
 * exit code and the files it leaves behind. In these tests 0 is a good end, 1 a failure while
 * running, 2 options or input that make no sense, and 3 a game that hangs. The host and the game
 * work in the folder that GameFolder provides, so a test writes their input there before Play and
 * reads pictures and the game's notes from it afterwards.
 */
#include "platform/Files.h"
#include "tests/GameFolder.h"
#include "tests/Picture.h"

#include <cstdlib>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace
{
// The shell runs the line, so the options may hold redirections and the text in front may be a
// pipe or another command. Gives -1 when the shell did not exit by itself.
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
    // The fake game refuses to start if it finds "secret" in the command line of its process, so
    // the host must have taken the parameter out of there.
    ASSERT_EQ(Play("--frames 3 --screenshot last.png key=secret"), 0);

    Picture picture = ReadPicture("last.png");
    EXPECT_EQ(picture.Width, 31);
    ASSERT_EQ(picture.Pixels.size(), 31u * 20u);
    EXPECT_EQ(picture.Pixels.front(), 0xFF00FF00);
    EXPECT_EQ(picture.Pixels.back(), 0xFF0000FF);
}

TEST(Host, MakesTheWindowAsLargeAsWished)
{
    GameFolder folder;
    folder.Write("config.ini", "[SYSTEM]\nSCREENWIDTH=31\nSCREENHEIGHT=20\n");
    EXPECT_EQ(Play("--size 9x7 --frames 1 --screenshot nine.png"), 0);
    EXPECT_EQ(ReadPicture("nine.png").Pixels.size(), 9u * 7u);
    for (const char* size : {"9", "9x", "0x7", "9x7x", "70000x7"})
    {
        EXPECT_EQ(Play(std::string("--frames 1 --size ") + size), 2) << size;
    }
    folder.Write("config.ini", "[SYSTEM]\n");
    EXPECT_EQ(Play("--frames 1 --screenshot all.png"), 0);
    EXPECT_EQ(ReadPicture("all.png").Pixels.size(), 1024u * 768u);
}

TEST(Host, ReadsParametersFromAFile)
{
    GameFolder folder;
    folder.Write("parameters", "key=secret\nhangs=\n");
    // The code 3 shows that hangs was read from the file.
    EXPECT_EQ(Play("--frames 1 --patience 0 --parameters parameters"), 3);
    EXPECT_EQ(Play("--frames 1 --patience 0 --parameters -", "echo hangs= | "), 3);
    EXPECT_EQ(Play("--frames 1 --parameters missing"), 2);
}

TEST(Host, PlaysTheMouseAndTheKeyboardAsAFileSays)
{
    GameFolder folder;
    folder.Write("input", "# what a player does\n"
                          "\n"
                          "2 click right 7 9 # there\n"
                          "3 type a 中#       # here\n"
                          "3 down Shift\r\n"
                          "3 key Tab\n"
                          "5 move 1 2\n"
                          "5 wheel -1\n"
                          "6 picture six.png\n");
    ASSERT_EQ(Play("--input input listens="), 0);
    // Each line holds the frame, the message and its two parameters. A position has y in the upper
    // 16 bits, so 7 9 becomes 90007. The # that touches the text is typed, while the one after
    // spaces begins a comment. The wheel keeps the position of the last move, and one step back is
    // -120, or ff88, in the upper half.
    EXPECT_EQ(Files::ReadText("heard"), "somebody\n"
                                        "2 200 0 90007\n" // moves, presses and releases
                                        "2 204 0 90007\n"
                                        "2 205 0 90007\n"
                                        "3 102 61 10000\n" // text
                                        "3 102 20 10000\n"
                                        "3 286 4e2d 10000\n"
                                        "3 102 23 10000\n"
                                        "3 100 10 0\n" // keys
                                        "3 100 9 0\n"
                                        "3 102 9 10000\n"
                                        "3 101 9 0\n"
                                        "5 200 0 20001\n"
                                        "5 20a ff880000 20001\n");
    EXPECT_EQ(ReadPicture("six.png").Pixels.front(), 0xFF00FF00);
}

TEST(Host, PlaysThePageBesideTheGameToo)
{
    GameFolder folder;
    folder.AddFont("Fonts/MainFont.ttf");
    folder.Write("config.ini", "[SYSTEM]\nSCREENWIDTH=32\nSCREENHEIGHT=16\n");
    folder.Write("page.html", "<body style='background:#FF0000'><p onclick='external.switchUI()'>Close</p>");
    folder.Write("input", "2 page click 5 5\n3 page picture page.png\n");
    ASSERT_EQ(Play("--input input listens= page="), 0);
    // The click itself is missing here: it went to the page, and the game hears only of the call.
    EXPECT_EQ(Files::ReadText("heard"), "somebody\nswitchUI\n");
    EXPECT_EQ(ReadPicture("page.png").Pixels.back(), 0xFFFF0000);
}

TEST(Host, WaitsForAPicture)
{
    GameFolder folder;
    folder.Write("config.ini", "[SYSTEM]\nSCREENWIDTH=32\nSCREENHEIGHT=16\n"); // the upper half is green
    // The part is shrunk to the size of this picture before they are compared, and small
    // differences such as 10F000 for 00FF00 pass.
    WritePicture("green.png", {2, 1, {0xFF10F000, 0xFF00FF00}});
    // A + counts from the line before, so Tab comes in frame 2 + 3 = 5. The second part lies in
    // the blue half and never matches, so the A is not played.
    folder.Write("input",
                 "2 await 8 4 16 8 green.png\n+3 key Tab\n+0 await 8 12 16 16 green.png # the grass\n9 key A\n");
    EXPECT_EQ(Play("--input input listens= 2>told"), 1);
    EXPECT_EQ(Files::ReadText("heard"), "somebody\n5 100 9 0\n5 102 9 10000\n5 101 9 0\n");
    EXPECT_NE(Files::ReadText("told")->find("input, line 3: +0 await 8 12 16 16 green.png # the grass\n"),
              std::string::npos);
    EXPECT_EQ(ReadPicture("part.png").Pixels, std::vector<uint32_t>(2, 0xFF0000FF));
    EXPECT_EQ(ReadPicture("screen.png").Width, 32);
}

TEST(Host, NamesALineOfInputThatMakesNoSense)
{
    GameFolder folder;
    // Going back before frame 3 of the line above is as wrong as a misspelt word or a missing
    // number.
    for (const char* line : {"4 clik 5 5", "click 5 5", "0 click 5 5", "2 click 5 5", "4 click 5", "4 click 5 5 5",
                             "4 click 5 70000", "4 wheel down", "4 key Tabb", "4 type # nothing", "+ key A",
                             "4 await 1 2 3 a.png", "4 page", "4 page clik 5 5"})
    {
        folder.Write("input", std::string("3 key Tab\n") + line + "\n4 key Tab\n");
        EXPECT_EQ(Play("--input input 2>told"), 2) << line;
        EXPECT_NE(Files::ReadText("told")->find(std::string("line 2 makes no sense: ") + line), std::string::npos);
    }
    EXPECT_EQ(Play("--input missing"), 2);
}

TEST(Host, NeedsNoStandardStreams)
{
    GameFolder folder;
    // The fake game does not start unless it can write to both outputs, so the host has to put
    // something in place of the closed ones.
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
    // Opening the pipe by this path gives the host an end without O_NONBLOCK, so a plain write to
    // it would wait forever. The reading end stays open until the host is done, as writing would
    // otherwise fail instead of waiting.
    std::string full = "/proc/self/fd/" + std::to_string(ends[1]);
    EXPECT_EQ(Play("--frames 1 --patience 0 hangs= 2>" + full, "timeout -s KILL 30 "), 3);
    close(ends[0]);
    close(ends[1]);
}

TEST(Host, EndsInGoodOrderWithItsTerminal)
{
    GameFolder folder;
    // The game raises SIGHUP after its first picture, and no number of frames is given, so the
    // signal is what ends the run.
    EXPECT_EQ(Play("alone="), 0);
}
