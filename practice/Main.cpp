/*
 * Runs a practice world from the command line: reads the options, starts the server and its field,
 * writes the game folder, then offers downloads until standard input ends. The order in Run
 * matters, because the folder is written with the server's port, and "ready" is printed only after
 * the downloads have an address. Run holds the server and its helpers as locals, so they last
 * until it returns.
 */
#include "practice/folder/World.h"
#include "practice/server/Downloads.h"
#include "practice/server/HeroFile.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/World.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <getopt.h>
#include <optional>

namespace
{
constexpr char Usage[] =
    "usage: practice-world FOLDER [OPTION]...\n"
    "Writes a game folder and plays its servers, says \"ready\" and where to download, and ends with its standard "
    "input.\n"
    "  --renew            takes all else out of the folder but heroes, the player's settings and the reports of "
    "earlier "
    "games\n"
    "  --keep-heroes      the heroes of the folder are there again, and what becomes of them is kept there; else all "
    "begin anew\n"
    "  --refuse           nobody can connect\n"
    "  --login CODE       answers logins with that code; 1 accepts\n"
    "  --handover CODE    answers the choice of a line: 0 accepts, 1 full, 2 in the game already, 3 repeated login\n"
    "  --hang-up-on ID    ends the connection when the client sends that record\n"
    "  --crowd COUNT      so many more players stand and walk on the square\n"
    "  --speed KILOBYTES  in a second, for what the game downloads\n";

struct Options
{
    const char* Folder = nullptr;
    LoginAnswers Answers;
    bool Renew = false;
    bool KeepHeroes = false;
    bool Refuse = false;
    uint16_t HangUpOn = 0;
    size_t Crowd = 0;
    uint32_t Speed = 0;
};

// False for arguments that make no sense.
bool Parse(int argc, char** argv, Options& options)
{
    // The last field is what getopt_long returns for that name, and the empty entry ends the
    // table.
    constexpr option names[] = {
        {"renew", no_argument, nullptr, 'n'},
        {"keep-heroes", no_argument, nullptr, 'k'},
        {"refuse", no_argument, nullptr, 'r'},
        {"login", required_argument, nullptr, 'l'},
        {"handover", required_argument, nullptr, 'h'},
        {"hang-up-on", required_argument, nullptr, 'u'},
        {"crowd", required_argument, nullptr, 'c'},
        {"speed", required_argument, nullptr, 's'},
        {},
    };
    for (int option; (option = getopt_long(argc, argv, "", names, nullptr)) != -1;)
    {
        switch (option)
        {
        case 'n': options.Renew = true; break;
        case 'k': options.KeepHeroes = true; break;
        case 'r': options.Refuse = true; break;
        case 'l': options.Answers.ToLogin = LoginAnswers::Login(atoi(optarg)); break;
        case 'h': options.Answers.ToChoice = LoginAnswers::Handover(atoi(optarg)); break;
        case 'u': options.HangUpOn = uint16_t(atoi(optarg)); break;
        // A negative number becomes 0 before the cast; -1 would otherwise turn into a huge count.
        case 'c': options.Crowd = size_t(std::max(atoi(optarg), 0)); break;
        case 's': options.Speed = uint32_t(std::max(atoi(optarg), 0)); break;
        // An unknown option or a missing value ends up here, and main then prints the usage.
        default: return false;
        }
    }
    // Null when no argument is left after the options. Exactly one must remain: with two folders
    // and no options, optind + 1 is 2 but argc is 3.
    options.Folder = argv[optind];
    return options.Folder && optind + 1 == argc;
}

void Run(const Options& options)
{
    // Declared first and so destroyed last, after the downloads and the hero file.
    PracticeServer server;
    const std::shared_ptr<PracticeField> field = ServeWorld(server, options.Answers);
    field->Get<PracticeNeighbours>().Add(MakeCrowd(options.Crowd));
    // 0 means that the option was left out, and no handler is added.
    if (options.HangUpOn != 0)
    {
        server.On(options.HangUpOn, [&](const NetMessage&) { server.HangUp(); });
    }
    if (options.Refuse)
    {
        server.Refuse();
    }
    (options.Renew ? RenewWorld : WriteWorld)(options.Folder, server.GetPort());
    std::optional<PracticeHeroFile> heroes;
    if (options.KeepHeroes)
    {
        heroes.emplace(field, std::filesystem::path(options.Folder) / "Heroes" / "Heroes");
    }
    PracticeDownloads downloads(options.Speed);
    downloads.Serve(PRACTICE_SERVED);
    printf("ready resourceurl=%s\n", downloads.GetAddress().c_str());
    // Output to a pipe is held back in a buffer, so without this a waiting program would not see
    // the line while the loop below blocks.
    fflush(stdout);
    while (getchar() != EOF)
    {
    }
}
}

int main(int argc, char** argv)
{
    Options options;
    // The exit code tells wrong arguments, 2, from a failure while running, 1.
    if (!Parse(argc, argv, options))
    {
        fputs(Usage, stderr);
        return 2;
    }
    try
    {
        Run(options);
    }
    catch (const std::exception& failure)
    {
        fprintf(stderr, "practice-world: %s\n", failure.what());
        return 1;
    }
    return 0;
}
