#include "platform/Clock.h"
#include "platform/crash/writer/Dump.h"
#include "platform/crash/writer/Report.h"
#include "platform/Files.h"
#include "platform/Program.h"

#include <cstdlib>
#include <fstream>
#include <memory>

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

void StartReporter(const std::string& dump)
{
    if (auto program = Files::Find("CrashReporter"))
    {
        StartProgram(*program, {"CrashReporter", dump, "Error.log", "-NORESTART"});
    }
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
