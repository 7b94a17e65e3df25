/*
 * Puts single files and whole folders on disk, creating the folders they need and replacing files
 * that are already there.
 */
#include "practice/Content.h"

#include <fstream>

void WriteContent(const std::filesystem::path& file, std::string_view content)
{
    std::filesystem::create_directories(file.parent_path());
    std::ofstream stream;
    // Set before opening, so that a failed open throws too.
    stream.exceptions(std::ios::failbit | std::ios::badbit);
    stream.open(file, std::ios::binary);
    stream << content;
}

void CopyContent(const std::filesystem::path& from, const std::filesystem::path& folder)
{
    using std::filesystem::copy_options;
    std::filesystem::create_directories(folder);
    std::filesystem::copy(from, folder, copy_options::recursive | copy_options::overwrite_existing);
}
