#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

struct Options
{
    std::filesystem::path Folder = ".";
    std::filesystem::path Module;     // as a rule the one beside the host
    std::filesystem::path Screenshot; // empty for none
    bool Offscreen = false;
    uint64_t Frames = 0;              // 0 plays until somebody ends the game
    std::chrono::seconds Patience{5}; // with a game that was asked to end
    // Names and values in the arguments themselves: one of them is the password, which must have no copies.
    std::vector<std::pair<std::string_view, char*>> Parameters;
};

// Nothing when they make no sense; a line says why.
std::optional<Options> ParseOptions(int argc, char** argv);
