/*
 * Turns the arguments of the host into one Options. getopt_long finds the options and Take stores
 * each of them, through a Read that fits its type; what remains has to be KEY=VALUE and goes to
 * the parameters, as do the lines of a parameter file. FindEnd comes last, since it needs the
 * frame limit, the input and the screenshot together, and adds the end of the game to the input as
 * one more step. A false from any of them goes up to ParseOptions, which then returns nothing.
 */
#include "host/Options.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <getopt.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
// An option stands in three places that have to agree: here for the reader, in Names for
// getopt_long, and in Take, which acts on it.
constexpr char Usage[] =
    "usage: host [OPTION]... [KEY=VALUE]...\n"
    "  --folder FOLDER     the game folder; the working folder without it\n"
    "  --account NAME      logs in with it and enters the world with its first role\n"
    "  --parameters FILE   reads KEY=VALUE from its lines; - is the standard input\n"
    "  --offscreen         needs no display; each frame moves the clock by 20 ms\n"
    "  --size WIDTHxHEIGHT of the window. Without it, SCREENWIDTH and SCREENHEIGHT in config.ini hold, and without\n"
    "                      them it fills the desktop; offscreen it is 1024x768 then\n"
    "  --frames N          ends the game after N frames\n"
    "  --screenshot FILE   saves the last of them as PNG\n"
    "  --input FILE        plays the mouse and the keyboard, as told below; offscreen, the game ends with\n"
    "                      the last line unless --frames says when\n"
    "  --patience SECONDS  for a game that was asked to end; 5 without it, 60 offscreen\n"
    "  --module FILE       plays another module than the one beside the host\n"
    "KEY=VALUE is a start-up parameter of the game. The password is one, \"key\": hand it over with\n"
    "--parameters, since others may see an argument before the host has wiped it.\n"
    "\n"
    "Each line of an input file is a frame, from 1 on, and what happens once it is shown:\n"
    "  40 click 554 543    moves the mouse there and clicks; \"click right\" does so with the right button\n"
    "  41 press 554 543    the same in steps: move, press, release\n"
    "  42 wheel -1         turns the wheel towards the player\n"
    "  43 type new_cloud   writes the rest of the line where the player can write\n"
    "  44 key Tab          presses a key and lets it go; \"down Shift\" and \"up Shift\" do one of it. SDL\n"
    "                      names the keys: Return, Escape, F12, A, Left, Keypad 5\n"
    "  60 picture a.png    saves that frame\n"
    "  70 await 312 208 712 560 a.png\n"
    "                      waits until the screen looks like the picture between these edges: left, top,\n"
    "                      right and bottom. It has a quarter of their size. Meanwhile no frame counts. After\n"
    "                      a minute the game ends, and saves what it shows in place of it\n"
    "  80 page click 40 9  the same on the page beside the game; all others can do so, too\n"
    "The lines are in the order of their frames; +5 is five frames after the line before. A word that\n"
    "begins with # begins a comment. Offscreen, only frames with a line are drawn, and the last one.\n"
    "\n"
    "The status is 0 when all went well, 1 when the game failed, 2 for wrong arguments, and 3 when\n"
    "the game hung.\n";

// The letter at the end is what getopt_long returns and Take switches on, so each has to be
// unique. The empty entry ends the list; without it getopt_long would read past the array.
constexpr option Names[] = {{"folder", required_argument, nullptr, 'd'},
                            {"account", required_argument, nullptr, 'a'},
                            {"parameters", required_argument, nullptr, 'k'},
                            {"offscreen", no_argument, nullptr, 'o'},
                            {"size", required_argument, nullptr, 'z'},
                            {"frames", required_argument, nullptr, 'n'},
                            {"screenshot", required_argument, nullptr, 's'},
                            {"input", required_argument, nullptr, 'i'},
                            {"patience", required_argument, nullptr, 'p'},
                            {"module", required_argument, nullptr, 'm'},
                            {"help", no_argument, nullptr, 'h'},
                            {}};

// Takes the text as a whole or fails: for a uint16_t "80" gives 80, while "80x", "-1" and an empty
// text give false. "70000" is read to its end, too, and fails by the error alone, so both checks
// are needed. The number keeps its old value then.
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
    // With an error code a failure comes back as false, and not as an exception.
    std::error_code error;
    path = fs::absolute(text, error);
    return !error;
}

bool Read(const char* text, std::optional<Window::Point>& size)
{
    // "1024x768" is parted at the first x into "1024" and "768"; "1024x768x2" fails, as the second
    // number would be "768x2". Without an x the && stops before cross + 1 is used.
    const char* cross = strchr(text, 'x');
    uint16_t width = 0, height = 0;
    const bool isGood = cross && Read(std::string(text, cross).c_str(), width) && Read(cross + 1, height);
    // Set for a bad text, too. The false that follows makes ParseOptions drop all the options, so
    // nobody sees it.
    size = {width, height};
    return isGood && width != 0 && height != 0;
}

// Parts the text at its first =, so that a value may contain others: "key=a=b" gives "key" and
// "a=b". The value may be empty, the name may not.
bool TakeParameter(Options& options, char* text)
{
    char* equals = strchr(text, '=');
    if (!equals || equals == text)
    {
        return false;
    }
    char* value = equals + 1;
    options.Parameters.emplace_back(std::string(text, equals), value);
    // This wipes the caller's own memory, an argument or the buffer of TakeParameters, so it has
    // to come after the copy into the list. The name stays.
    explicit_bzero(value, strlen(value));
    return true;
}

bool TakeParameters(Options& options, const char* file)
{
    // The standard input is duplicated, so that close below ends the copy and leaves the stream
    // itself open. When open fails, read fails with -1 as well, and the count tells it below.
    int input = strcmp(file, "-") == 0 ? dup(STDIN_FILENO) : open(file, O_RDONLY | O_CLOEXEC);
    std::array<char, 4096> lines{};
    size_t size = 0;
    ssize_t count;
    // A pipe may hand over its content in pieces, so this reads until nothing more comes. The last
    // byte of the buffer is left out and stays zero, which ends the text for strtok.
    while ((count = read(input, &lines[size], lines.size() - 1 - size)) > 0)
    {
        size += size_t(count);
    }
    close(input);
    // A count of 0 means the end of the file or a full buffer, and only the size tells them apart:
    // 4094 bytes are the most that pass, and from 4095 on the file is refused rather than cut.
    bool good = count == 0 && size < lines.size() - 1; // all of it
    // strtok takes several line ends in a row as one, so empty lines and those of Windows do no
    // harm. The first bad line ends the loop.
    for (char* line = strtok(lines.data(), "\r\n"); good && line; line = strtok(nullptr, "\r\n"))
    {
        good = TakeParameter(options, line);
    }
    // Reached after a bad line or a failed read, too. TakeParameter has wiped only the values it
    // accepted; the names and the lines after a bad one are still here.
    explicit_bzero(lines.data(), lines.size());
    return good;
}

// An option given twice replaces its earlier value, but parameters and input add up. The value is
// null for --offscreen, which doesn't look at it.
bool Take(Options& options, int option, const char* value)
{
    switch (option)
    {
    case 'd': options.Folder = value; return true;
    case 'a':
        options.Parameters.emplace_back("userid", value);
        options.Parameters.emplace_back("autoenter", "1");
        return true;
    case 'k': return TakeParameters(options, value);
    case 'o': options.Offscreen = true; return true;
    case 'z': return Read(value, options.Size);
    // 0 is refused because Frames uses it for a game without a limit.
    case 'n': return Read(value, options.Frames) && options.Frames > 0;
    case 's': return Read(value, options.Screenshot);
    case 'i': return ReadInput(value, options.Input);
    case 'm': return Read(value, options.Module);
    case 'p':
    {
        uint16_t seconds;
        bool good = Read(value, seconds);
        // Read leaves the variable without a value when it fails, so it may be used only after a
        // success.
        options.Patience = std::chrono::seconds(good ? seconds : 0);
        return good;
    }
    }
    return false;
}

// False, with a line that says why, for an option that makes no sense.
bool TakeOptions(Options& options, int argc, char** argv)
{
    // The index in Names of the option found. The message below needs it, since the option itself
    // is only a letter; it shows the full name even when the user has shortened it.
    int place = 0;
    for (int option; (option = getopt_long(argc, argv, "", Names, &place)) != -1;)
    {
        if (option == 'h')
        {
            fputs(Usage, stdout);
            exit(EXIT_SUCCESS);
        }
        if (option == '?') // getopt has told
        {
            return false;
        }
        if (!Take(options, option, optarg))
        {
            fprintf(stderr, "--%s can't be \"%s\"\n", Names[place].name, optarg);
            return false;
        }
    }
    return true;
}

// Without a display nobody goes on where the input ends.
bool FindEnd(Options& options)
{
    // Relies on the steps being in the order of their frames: with 40, 60 and 80 the game ends
    // after frame 80. An explicit --frames is kept.
    if (options.Offscreen && options.Frames == 0 && !options.Input.empty())
    {
        options.Frames = options.Input.back().Frame;
    }
    // Still no end: that is fine for a game somebody plays, but a screenshot of the last frame
    // needs to know which one that is.
    if (options.Frames == 0)
    {
        if (!options.Screenshot.empty())
        {
            fputs("--screenshot needs --frames\n", stderr);
        }
        return options.Screenshot.empty();
    }
    // The new step goes behind others of the same frame: with steps at 40, 80 and 90 and a limit
    // of 80 it stands between 80 and 90. It is added without a screenshot, too; its picture is
    // empty then, but the last frame has a step.
    const auto place = std::ranges::upper_bound(options.Input, options.Frames, {}, &InputStep::Frame);
    options.Input.insert(place, InputStep{options.Frames, {}, options.Screenshot, {}, {}});
    return true;
}

bool TakeAll(Options& options, int argc, char** argv)
{
    if (!TakeOptions(options, argc, argv))
    {
        return false;
    }
    // getopt_long has moved what is no option to the end of argv, so parameters may also stand
    // before or between the options.
    for (; optind < argc; ++optind)
    {
        if (!TakeParameter(options, argv[optind]))
        {
            fprintf(stderr, "\"%s\" is neither an option nor KEY=VALUE\n", argv[optind]);
            return false;
        }
    }
    return FindEnd(options);
}
}

std::optional<Options> ParseOptions(int argc, char** argv)
{
    std::optional<Options> options(std::in_place);
    // Set before the options are read, so that --module can replace it. The link leads to the
    // running program whatever the working folder or argv[0] is; if it can't be read, this throws.
    options->Module = fs::read_symlink("/proc/self/exe").parent_path() / "libgame.so";
    if (!TakeAll(*options, argc, argv))
    {
        fputs("--help lists the options\n", stderr);
        return std::nullopt;
    }
    return options;
}
