/*
 * Runs the finished program as a process of its own against a practice server in the test, and
 * judges it by its exit status, its output and the pictures it writes. A game folder is made
 * first, then the server, and WriteWorld puts the server's port into the folder before the host
 * starts. The host is run to its end, so the checks see the whole output.
 */
#include "platform/Files.h"
#include "practice/folder/World.h"
#include "practice/server/World.h"
#include "tests/GameFolder.h"

#include <array>
#include <gtest/gtest.h>
#include <thread>

namespace
{
struct Played
{
    int Status;
    std::string Output; // and the log
};

// The host plays the whole game without a display.
Played Play(const std::string& options)
{
    // The log is led into the same pipe, so that Output holds both in the order of writing.
    std::string command = "'" BINARY_FOLDER "/host' --offscreen " + options + " 2>&1";
    FILE* host = popen(command.c_str(), "r");
    Played played;
    std::array<char, 4096> part;
    // Reads until the host closes the pipe; if pclose came first, a host with much to say could
    // find nobody reading.
    while (size_t size = fread(part.data(), 1, part.size(), host))
    {
        played.Output.append(part.data(), size);
    }
    EXPECT_EQ(played.Output.find("called after its end"), std::string::npos) << played.Output;
    int status = pclose(host);
    // The status holds an exit code only if the process ended by itself. After a signal it is -1,
    // which no test here expects.
    played.Status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    return played;
}
}

TEST(Play, AnAccountLeadsIntoTheWorld)
{
    GameFolder folder;
    PracticeServer server;
    ServeWorld(server);
    WriteWorld(".", server.GetPort());
    Played played = Play("--account somebody --frames 10");
    EXPECT_EQ(played.Status, 0);
    EXPECT_EQ(server.Close(), std::vector<std::string>());
    size_t at = 0;
    for (const char* state : {"Enter Logo", "Exit Logo", "Enter Login", "Exit Login", "Enter Adapter", "Exit Adapter",
                              "Enter Main", "Exit Main", "Enter Exit", "Exit Exit"})
    {
        // The search goes on from the last find, so the states must appear in this order and not
        // merely somewhere.
        at = played.Output.find(state, at);
        ASSERT_NE(at, std::string::npos) << state << played.Output;
    }
}

TEST(Play, AGameRepeatsHoweverSlowItsServerIs)
{
    GameFolder folder;
    PracticeServer server;
    WriteWorld(".", server.GetPort());
    folder.Write("input", "1 picture 1.png\n"
                          "2 key F12\n"
                          "3 click 410 238\n"
                          "4 type somebody\n"
                          "5 picture 5.png\n");
    std::string first;
    for (int milliseconds : {0, 500})
    {
        // Set again in each round, with the delay of that round before the answer.
        server.On<LoginRequest>(
            [&](const LoginRequest&)
            {
                std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
                server.Send(LoginAnswer{LoginAnswers::Login::WrongAccount});
            });
        Played played = Play("--input input userid=somebody");
        EXPECT_EQ(played.Status, 0) << played.Output;
        std::string all = played.Output + *Files::ReadText("1.png") + *Files::ReadText("5.png");
        // The first round only sets the measure; the second, 500 milliseconds slower, has to match
        // it in text and in both pictures.
        first = first.empty() ? all : first;
        EXPECT_TRUE(all == first) << milliseconds;
    }
}

TEST(Play, TheGameGoesOnWhenNobodyReadsItsOutput)
{
    GameFolder folder;
    PracticeServer server;
    ServeWorld(server);
    WriteWorld(".", server.GetPort());
    // The reader ends at once, and the host then writes into a pipe without one. The shell reports
    // the status of the last command in the pipe, which is true, so the host's own goes into a
    // file.
    EXPECT_EQ(system("('" BINARY_FOLDER "/host' --offscreen --frames 30; echo $? > status) | true"), 0);
    EXPECT_EQ(Files::ReadText("status"), "0\n");
}

TEST(Play, TheGameEndsWhenTheServerFailsIt)
{
    struct Case
    {
        const char* Name;
        LoginAnswers Answers;
        // 0 means that the server stays to the end and only its answers make the game fail.
        uint16_t HangUpOn; // the record
        const char* LogLine;
    };
    using Login = LoginAnswers::Login;
    using Handover = LoginAnswers::Handover;
    const Case cases[] = {
        {"wrong account", {Login::WrongAccount, {}}, 0, "The account or the password is wrong"},
        {"all lines full", {Login::Accepted, Handover::LineFull}, 0, "all lines are full"},
        {"account in the game", {Login::Accepted, Handover::AccountInGame}, 0, "in the game already"},
        {"vanishes during the login", {}, 1, "is lost"},
        {"vanishes during the choice of a role", {}, 10000, "is lost"},
        {"vanishes in the world", {}, 10005, "The connection to the server was lost"},
    };
    for (const Case& c : cases)
    {
        GameFolder folder;
        PracticeServer server;
        ServeWorld(server, c.Answers);
        WriteWorld(".", server.GetPort());
        if (c.HangUpOn != 0)
        {
            // Set after ServeWorld, so that the server hangs up where it would have answered.
            server.On(c.HangUpOn,
                      [&](const NetMessage&)
                      {
                          server.Send(WorldEntry{.Map = 1}); // for who has chosen a role
                          server.HangUp();
                      });
        }
        // Far more frames than the failure needs, so the game has to end because of it and not
        // because its frames have run out.
        Played played = Play("--account somebody --frames 1000000");
        EXPECT_EQ(played.Status, 1) << c.Name;
        EXPECT_NE(played.Output.find(c.LogLine), std::string::npos) << c.Name << played.Output;
    }
}

TEST(Play, TheGameEndsWithoutAServer)
{
    GameFolder folder;
    PracticeServer server;
    // The server keeps its port number, so the game tries an address where nobody accepts it.
    server.Refuse();
    WriteWorld(".", server.GetPort());
    Played played = Play("--account somebody --frames 1000000");
    EXPECT_EQ(played.Status, 1);
    EXPECT_NE(played.Output.find("No connection to 127.0.0.1"), std::string::npos) << played.Output;
}
