#pragma once

#include <filesystem>
#include <string_view>

// An empty game folder that is the working folder as long as it lives.
class GameFolder
{
public:
    GameFolder();
    ~GameFolder();
    GameFolder(const GameFolder&) = delete;
    GameFolder& operator=(const GameFolder&) = delete;

    // Makes the folders on the way, too.
    void Write(const std::filesystem::path& file, std::string_view content) const;
    // With Latin and Chinese letters.
    void AddFont(const std::filesystem::path& file = "Font.ttf") const;

private:
    std::filesystem::path Folder;
    std::filesystem::path Before;
};
