#include "platform/Clock.h"
#include "platform/crash/writer/Dump.h"
#include "platform/crash/writer/Report.h"
#include "platform/Files.h"

#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <memory>
#include <spawn.h>
#include <unistd.h>

// The crash handler starts this program in the game folder, with the memory of the crashed process as standard input
// and the address of the crash record as argument.

namespace
{
std::string DumpName(int64_t time)
{
    tm local = Clock::LocalTime(time).value_or(tm{});
    char name[32];
    strftime(name, sizeof name, "%Y%m%d%H%M%S.dmp", &local);
    return name;
}

void SaveDump(const CrashedProcess& process, const std::string& name)
{
    if (auto place = Files::PlaceFor("Dump/" + name))
    {
        std::ofstream(*place, std::ios::binary) << MakeDump(process);
    }
}

void AppendReport(const CrashedProcess& process)
{
    auto place = Files::PlaceFor("Dump/Error.log");
    std::unique_ptr<FILE, decltype(&fclose)> file(place ? fopen(place->c_str(), "a") : nullptr, fclose);
    if (file)
    {
        WriteReport(process, file.get());
    }
}

// It runs on by itself, so neither the game's terminal nor its standard streams are held up by it.
void StartReporter(std::string dump)
{
    auto program = Files::Find("CrashReporter");
    if (!program)
    {
        return;
    }
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    posix_spawn_file_actions_t streams;
    posix_spawn_file_actions_init(&streams);
    for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
    {
        posix_spawn_file_actions_addopen(&streams, stream, "/dev/null", O_RDWR, 0);
    }
    std::string words[] = {"CrashReporter", std::move(dump), "Error.log", "-NORESTART"};
    char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
    pid_t reporter;
    posix_spawn(&reporter, program->c_str(), &streams, &attributes, arguments, environ);
    posix_spawn_file_actions_destroy(&streams);
    posix_spawnattr_destroy(&attributes);
}
}

int main(int count, char** arguments)
{
    auto process = CrashedProcess::Open(count == 2 ? strtoull(arguments[1], nullptr, 16) : 0);
    if (!process)
    {
        return 1;
    }
    unsetenv("DEBUGINFOD_URLS"); // the report waits for no server
    std::string dump = DumpName(process->Record.Time);
    SaveDump(*process, dump);
    AppendReport(*process);
    StartReporter(dump);
}
