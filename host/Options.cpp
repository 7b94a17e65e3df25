#include "host/Options.h"

#include <charconv>
#include <cstdio>
#include <cstring>
#include <getopt.h>

namespace fs = std::filesystem;

namespace
{
constexpr char Usage[] = "usage: host [OPTION]... [KEY=VALUE]...\n"
                         "  --folder FOLDER     the game folder; the working folder without it\n"
                         "  --account NAME      logs in with it and enters the world with its first role\n"
                         "  --offscreen         needs no display; each frame moves the clock by 20 ms\n"
                         "  --frames N          ends the game after N frames\n"
                         "  --screenshot FILE   saves the last of them as PNG\n"
                         "  --patience SECONDS  for a game that was asked to end; 5 without it\n"
                         "  --module FILE       plays another module than the one beside the host\n"
                         "KEY=VALUE is a start-up parameter of the game.\n";

constexpr option Names[] = {
    {"folder", required_argument, nullptr, 'd'},     {"account", required_argument, nullptr, 'a'},
    {"offscreen", no_argument, nullptr, 'o'},        {"frames", required_argument, nullptr, 'n'},
    {"screenshot", required_argument, nullptr, 's'}, {"patience", required_argument, nullptr, 'p'},
    {"module", required_argument, nullptr, 'm'},     {}};

template <typename Number>
bool Read(const char* text, Number& number)
{
    const char* end = text + strlen(text);
    auto [rest, error] = std::from_chars(text, end, number);
    return rest == end && error == std::errc();
}

// Made whole while the working folder is still that of the caller.
bool Read(const char* text, fs::path& path)
{
    std::error_code error;
    path = fs::absolute(text, error);
    return !error;
}

bool Take(Options& options, int option, char* value)
{
    static char yes[] = "1";
    switch (option)
    {
    case 'd': options.Folder = value; return true;
    case 'a':
        options.Parameters.emplace_back("userid", value);
        options.Parameters.emplace_back("autoenter", yes);
        return true;
    case 'o': options.Offscreen = true; return true;
    case 'n': return Read(value, options.Frames) && options.Frames > 0;
    case 's': return Read(value, options.Screenshot);
    case 'm': return Read(value, options.Module);
    case 'p':
    {
        uint16_t seconds;
        bool good = Read(value, seconds);
        options.Patience = std::chrono::seconds(good ? seconds : 0);
        return good;
    }
    }
    return false;
}

bool TakeParameter(Options& options, char* text)
{
    char* equals = strchr(text, '=');
    if (!equals || equals == text)
    {
        return false;
    }
    options.Parameters.emplace_back(std::string_view(text, equals), equals + 1);
    return true;
}
}

std::optional<Options> ParseOptions(int argc, char** argv)
{
    Options options;
    options.Module = fs::read_symlink("/proc/self/exe").parent_path() / "libgame.so";
    bool good = true;
    for (int option; good && (option = getopt_long(argc, argv, "", Names, nullptr)) != -1;)
    {
        good = Take(options, option, optarg);
    }
    for (; good && optind < argc; ++optind)
    {
        good = TakeParameter(options, argv[optind]);
    }
    if (!good || (!options.Screenshot.empty() && options.Frames == 0))
    {
        fputs(Usage, stderr);
        return std::nullopt;
    }
    return options;
}
