/*
 * Makes a temporary folder, enters it, and goes back before removing it. The working folder
 * belongs to the whole process, so objects that overlap have to end in reverse order.
 */
#include "tests/GameFolder.h"

#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

GameFolder::GameFolder() : Before(fs::current_path())
{
    std::string name = (fs::temp_directory_path() / "game-test-XXXXXX").string();
    // mkdtemp writes the final name over the X's, so name must be writable.
    Folder = mkdtemp(name.data());
    fs::current_path(Folder);
}

GameFolder::~GameFolder()
{
    fs::current_path(Before);
    fs::remove_all(Folder);
}

void GameFolder::Write(const fs::path& file, std::string_view content) const
{
    fs::create_directories((Folder / file).parent_path());
    std::ofstream(Folder / file, std::ios::binary) << content;
}

void GameFolder::AddFont(const fs::path& file) const
{
    fs::create_directories((Folder / file).parent_path());
    fs::create_symlink("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", Folder / file);
}
