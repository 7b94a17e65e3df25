#pragma once

#include "host/Input.h"

#include <chrono>
#include <filesystem>
#include <list>
#include <optional>
#include <string>
#include <utility>

struct Options
{
    std::filesystem::path Folder = ".";
    std::filesystem::path Module;     // as a rule the one beside the host
    std::filesystem::path Screenshot; // empty for none
    std::vector<InputStep> Input;     // with the screenshot
    bool Offscreen = false;
    std::optional<Window::Point> Size; // of the window, whatever the settings say
    uint64_t Frames = 0;               // 0 plays until somebody ends the game
    std::optional<std::chrono::seconds> Patience;
    // Names and values. One of them is the password: a list leaves no copies behind when it grows or moves.
    std::list<std::pair<std::string, std::string>> Parameters;

    // With a game that was asked to end. Offscreen nobody waits for it, and the machine may be busy with others.
    std::chrono::seconds GetPatience() const { return Patience.value_or(std::chrono::seconds(Offscreen ? 60 : 5)); }
};

// Nothing when they make no sense; a line names the wrong one. Afterwards the values of parameters stand no longer in
// the arguments, which everybody can read in the system's list of processes. With --help the process ends here.
std::optional<Options> ParseOptions(int argc, char** argv);
