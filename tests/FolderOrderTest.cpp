/*
 * Checks the order of the folders against the table in docs/architecture.md. ReadFolders takes the
 * folders from the table from top to bottom, and FindPlace turns a path into its position there. A
 * source may include files from its own position or from one further up.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

namespace fs = std::filesystem;

namespace
{
const fs::path Project = fs::path(TEST_FOLDER).parent_path();

// As the table of the architecture lists them.
std::vector<std::string> ReadFolders()
{
    std::vector<std::string> folders;
    std::ifstream table(Project / "docs/architecture.md");
    for (std::string line; std::getline(table, line);)
    {
        // Keeps the first cell of a row. Any other line becomes empty and yields no names.
        std::istringstream cell(line.starts_with("| `") ? line.substr(0, line.find(" |", 1)) : "");
        // Splitting at the backticks turns "| `a/`, `b/`" into "| ", "a/", ", " and "b/"; the
        // slash at the end tells the folders from the rest.
        for (std::string name; std::getline(cell, name, '`');)
        {
            if (name.ends_with('/'))
            {
                folders.push_back(name);
            }
        }
    }
    return folders;
}

// Of the innermost folder that holds the file; behind all of them when none does.
size_t FindPlace(const std::vector<std::string>& folders, const std::string& file)
{
    // The length of the match decides, so "a/b/" wins over "a/" for "a/b/c.h".
    auto holds = [&](const std::string& folder) { return file.starts_with(folder) ? folder.size() : 0; };
    auto found = std::ranges::max_element(folders, {}, holds);
    return found != folders.end() && holds(*found) != 0 ? size_t(found - folders.begin()) : folders.size();
}

std::vector<fs::path> FindSources()
{
    std::vector<fs::path> sources;
    for (auto entry = fs::recursive_directory_iterator(Project); entry != fs::recursive_directory_iterator(); ++entry)
    {
        std::string name = entry->path().filename();
        if (entry->is_directory() && (name == "build" || name.starts_with('.')))
        {
            // Has to happen before the iterator moves on, which would otherwise enter the folder.
            entry.disable_recursion_pending();
        }
        else if (name.ends_with(".h") || name.ends_with(".cpp"))
        {
            sources.push_back(entry->path());
        }
    }
    return sources;
}
}

TEST(FolderOrder, NobodyIncludesFromBelow)
{
    const std::vector<std::string> folders = ReadFolders();
    for (const fs::path& source : FindSources())
    {
        std::string name = source.lexically_relative(Project);
        size_t place = FindPlace(folders, name);
        EXPECT_LT(place, folders.size()) << name << " lies in no folder of that table";
        std::ifstream text(source);
        for (std::string line; std::getline(text, line);)
        {
            constexpr std::string_view include = "#include \"";
            if (line.starts_with(include))
            {
                // An include that no listed folder holds gets folders.size(), which is behind
                // every valid place, and fails as well.
                EXPECT_LE(FindPlace(folders, line.substr(include.size())), place) << name << ": " << line;
            }
        }
    }
}
