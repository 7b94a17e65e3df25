#include "practice/folder/Content.h"

#include <fstream>

namespace fs = std::filesystem;

void WriteContent(const fs::path& file, std::string_view content)
{
    fs::create_directories(file.parent_path());
    std::ofstream stream;
    stream.exceptions(std::ios::failbit | std::ios::badbit);
    stream.open(file, std::ios::binary);
    stream << content;
}

// Takes away what is there but of another kind. Of a link only itself: it leads to what is somebody else's.
static void MakeWay(const fs::path& place, fs::file_type kind)
{
    const fs::file_type found = fs::symlink_status(place).type();
    if (found != kind && found != fs::file_type::not_found)
    {
        fs::remove_all(place);
    }
}

// A copy has the time of its original. Whoever writes into one of them gives it another.
static void CopyFile(const fs::directory_entry& original, const fs::path& place)
{
    std::error_code missing;
    const fs::directory_entry copy(place, missing);
    const fs::file_time_type time = original.last_write_time();
    if (!copy.is_regular_file() || copy.last_write_time() != time || copy.file_size() != original.file_size())
    {
        fs::copy_file(original, place, fs::copy_options::overwrite_existing);
        fs::last_write_time(place, time);
    }
}

ContentPaths CopyContent(const fs::path& from, const fs::path& folder)
{
    ContentPaths content;
    fs::create_directories(folder);
    for (const fs::directory_entry& entry : fs::directory_iterator(from))
    {
        const fs::path place = folder / entry.path().filename();
        MakeWay(place, entry.status().type());
        if (entry.is_directory())
        {
            content.merge(CopyContent(entry, place));
            continue;
        }
        CopyFile(entry, place);
        content.insert(place);
    }
    return content;
}

void RemoveOthers(const fs::path& folder, const ContentPaths& content)
{
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
    {
        if (entry.is_symlink() || content.contains(entry.path())) // a link leads to what is somebody else's
        {
            continue;
        }
        if (entry.is_directory())
        {
            RemoveOthers(entry, content);
        }
        std::error_code hasContent;
        fs::remove(entry, hasContent);
    }
}
