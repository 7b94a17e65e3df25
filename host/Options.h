#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>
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
    std::vector<std::pair<std::u16string, std::u16string>> Parameters;
};

// Nothing when they make no sense; a line says why.
std::optional<Options> ParseOptions(int argc, char** argv);
