/*
 * Finds and starts other programs. StartProgram() does the work for any of them: it builds the
 * argument list, replaces the three standard files, closes the rest and spawns. OpenWebPage() uses
 * it to reach the browser through a short-lived starter, which it reaps itself.
 */
#include "platform/Program.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <link.h>
#include <spawn.h>
#include <strings.h>
#include <sys/wait.h>
#include <unistd.h>

std::string FindOwnProgram(const char* name)
{
    Dl_info info;
    void* map = nullptr;
    // Asks the loader which binary holds this very function. The name is empty for the main
    // executable, hence /proc/self/exe below.
    dladdr1(reinterpret_cast<const void*>(&FindOwnProgram), &info, &map, RTLD_DL_LINKMAP);
    const char* library = map ? static_cast<link_map*>(map)->l_name : "";
    std::error_code error;
    // Links are resolved first, so the program is sought beside the real binary and not beside a
    // link to it.
    std::filesystem::path binary = std::filesystem::canonical(*library ? library : "/proc/self/exe", error);
    return error ? std::string() : binary.replace_filename(name).string();
}

pid_t StartProgram(const std::string& program, std::vector<std::string> arguments, int input)
{
    // These point into the strings of arguments, which must stay unchanged until the spawn. The
    // null pointer ends the list.
    std::vector<char*> words;
    for (std::string& argument : arguments)
    {
        words.push_back(argument.data());
    }
    words.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    input < 0 ? posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDWR, 0)
              : posix_spawn_file_actions_adddup2(&files, input, STDIN_FILENO);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_RDWR, 0);
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_RDWR, 0);
    // Comes last, as it also closes input under its old number; by then the child has it as
    // standard input.
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    pid_t process = 0;
    // Gives an error number, not -1. The process number is unspecified after a failure, so it is
    // set back to 0.
    if (posix_spawn(&process, program.c_str(), &files, &attributes, words.data(), environ) != 0)
    {
        process = 0;
    }
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return process;
}

bool IsWebPage(const std::string& address)
{
    return strncasecmp(address.c_str(), "http://", 7) == 0 || strncasecmp(address.c_str(), "https://", 8) == 0;
}

bool OpenWebPage(const std::string& address)
{
    // setsid ends at once, so that nobody has to wait for the browser's end.
    pid_t starter = IsWebPage(address) ? StartProgram("/usr/bin/setsid", {"setsid", "--fork", "xdg-open", address}) : 0;
    // True means that setsid was started and has ended; its exit status is not looked at.
    return starter != 0 && waitpid(starter, nullptr, 0) == starter;
}
