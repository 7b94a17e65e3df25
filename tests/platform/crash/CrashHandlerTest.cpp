/*
 * Lets child processes crash on purpose and checks what they leave behind: the report, the dump
 * and the start of the reporter. RunCrash runs inside death tests, so the handler is installed and
 * the crash happens in the child, while the parent reads the files afterwards. The fixture sets
 * the time zone and the clock first, which makes the times in the report and the dump's file name
 * predictable.
 */
#include "platform/Clock.h"
#include "platform/crash/CrashHandler.h"
#include "platform/Files.h"
#include "tests/GameFolder.h"

#include <fstream>
#include <gtest/gtest.h>
#include <stdexcept>
#include <sys/stat.h>
#include <thread>

namespace
{
#ifdef __SANITIZE_ADDRESS__
constexpr bool IsSanitized = true;
#else
constexpr bool IsSanitized = false;
#endif

[[gnu::noinline]] void UseBadAddress()
{
    volatile char password[] = "a secret on the stack";
    *reinterpret_cast<volatile char*>(8) = password[0];
}

[[gnu::noinline]] void CallNothing()
{
    void (*volatile nothing)() = nullptr;
    nothing();
    asm(""); // the call is not the last thing, or it would leave no trace
}

// Each level takes at least 400 bytes, and the count would need 2^31 levels to turn negative, so
// the stack ends first. Adding own[0] after the call keeps it from becoming a loop that needs no
// stack.
[[gnu::noinline]] int UseUpStack(volatile int* before)
{
    volatile int own[100];
    own[0] = *before + 1;
    return *before < 0 ? 0 : UseUpStack(own) + own[0];
}

void Overflow()
{
    volatile int start = 0;
    UseUpStack(&start);
}

[[gnu::noinline, gnu::no_sanitize("undefined")]] void DivideByZero()
{
    volatile int zero = 0;
    volatile int number = 5;
    number = number / zero;
}

[[gnu::noinline]] void Throw()
{
    throw std::runtime_error("nobody catches it");
}

struct Crash
{
    void (*Run)();
    bool OnOwnThread;
    int Signal;
    const char* Kind;
    const char* Function;
};

// Throw runs on its own thread because the death test would catch the exception on the main one.
// UseUpStack has a parameter, so its name is matched only up to the bracket.
constexpr Crash Crashes[] = {
    {UseBadAddress, false, SIGSEGV, "C0000005 ACCESS_VIOLATION", "UseBadAddress()"},
    {UseBadAddress, true, SIGSEGV, "C0000005 ACCESS_VIOLATION", "UseBadAddress()"},
    {CallNothing, false, SIGSEGV, "C0000005 ACCESS_VIOLATION", "CallNothing()"},
    {Overflow, false, SIGSEGV, "C00000FD STACK_OVERFLOW", "UseUpStack("},
    {Overflow, true, SIGSEGV, "C00000FD STACK_OVERFLOW", "UseUpStack("},
    {Throw, true, SIGABRT, "00000006 Aborted", "Throw()"},
    {DivideByZero, false, SIGFPE, "C0000094 INT_DIVIDE_BY_ZERO", "DivideByZero()"},
};

void RunCrash(const Crash& crash)
{
    InstallCrashHandler();
    if (!crash.OnOwnThread)
    {
        crash.Run();
    }
    std::thread(
        [&]
        {
            // Must live while the crash runs: after Overflow the thread's own stack has no room
            // left for a handler.
            CrashStack stack;
            crash.Run();
        })
        .join();
}

std::string Output(const char* command)
{
    FILE* pipe = popen(command, "r");
    std::string text;
    for (int character; (character = fgetc(pipe)) != EOF;)
    {
        text += char(character);
    }
    pclose(pipe);
    return text;
}

class CrashHandlerTest : public testing::Test
{
protected:
    CrashHandlerTest()
    {
        setenv("TZ", "UTC", 1);
        Clock::SetByHand(1, 1704186303); // 2024-01-02 09:05:03
    }

    GameFolder Folder;
};
}

TEST_F(CrashHandlerTest, ReportsEachKindOfCrashAndLetsTheProcessDieOfIt)
{
    for (const Crash& crash : Crashes)
    {
        SCOPED_TRACE(crash.Function);
        // AddressSanitizer handles these signals itself and exits with status 1, but leaves abort
        // alone. The report is expected in both cases.
        bool sanitizerReports = IsSanitized && crash.Signal != SIGABRT;
        auto endsAsBefore = [&](int status)
        {
            return sanitizerReports ? WIFEXITED(status) && WEXITSTATUS(status) == 1
                                    : WIFSIGNALED(status) && WTERMSIG(status) == crash.Signal;
        };
        EXPECT_EXIT(RunCrash(crash), endsAsBefore, sanitizerReports ? "ERROR: AddressSanitizer" : "");

        std::string report = Files::ReadText("Dump/Error.log").value_or("");
        EXPECT_NE(report.find("\nException Time: 9:5:3 (2024-1-2)\n\nProcess ID="), report.npos) << report;
        EXPECT_NE(report.find(std::string("\nException code: ") + crash.Kind), report.npos) << report;
        // Searching from the heading on makes sure that the name stands in the call stack. Without
        // the heading, nothing is found and the assertion fails.
        size_t function = report.find(crash.Function, report.find("\nCall stack:"));
        ASSERT_NE(function, report.npos) << report;
        std::string line = report.substr(function, report.find('\r', function) - function);
        EXPECT_NE(line.find("CrashHandlerTest.cpp line "), line.npos) << report;
        // Otherwise the next crash could pass with the report of this one.
        std::filesystem::remove_all("Dump");
    }
}

TEST_F(CrashHandlerTest, TheDumpHoldsAllThreadsButNoTexts)
{
    // The crash on a second thread leaves the main thread waiting in join, so the dump needs two
    // NT_PRSTATUS notes. The text searched for below is on the crashed thread's stack at that
    // moment.
    EXPECT_DEATH(RunCrash({UseBadAddress, true, 0, "", ""}), "");

    std::string content = Output("readelf --segments --notes Dump/20240102090503.dmp 2>&1");
    size_t first = content.find("NT_PRSTATUS");
    EXPECT_NE(content.find("NT_PRSTATUS", first + 1), content.npos) << content;
    EXPECT_EQ(content.find("readelf:"), content.npos) << content;
    EXPECT_EQ(Files::ReadText("Dump/20240102090503.dmp")->find("secret on the"), std::string::npos);
}

TEST_F(CrashHandlerTest, StartsTheReporter)
{
    Folder.Write("CrashReporter", "#!/bin/sh\necho \"$@\" > started\n");
    chmod("CrashReporter", 0700);
    // Opening a pipe for reading blocks until the script opens it for writing, so the test needs
    // no polling for a reporter that may start late.
    mkfifo("started", 0600);
    EXPECT_DEATH(RunCrash({abort, false, 0, "", ""}), "");

    std::string arguments;
    std::getline(std::ifstream("started"), arguments);
    EXPECT_EQ(arguments, "20240102090503.dmp Error.log -NORESTART");
}
