#include "platform/Files.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <fstream>
#include <map>
#include <mutex>
#include <unordered_map>

namespace fs = std::filesystem;

namespace
{
// Nothing that the game reads is nearly as large; a damaged disk or archive may claim any size.
constexpr uintmax_t LargestFile = 256 << 20;

// Nothing when the path leads out of the game folder.
std::optional<std::vector<std::string>> Split(std::string_view path)
{
    std::vector<std::string> parts;
    while (!path.empty())
    {
        size_t end = std::min(path.find_first_of("/\\"), path.size());
        std::string part(path.substr(0, end));
        path.remove_prefix(std::min(end + 1, path.size()));
        part.resize(part.find_last_not_of(' ') + 1);
        if (part == ".." || part.find('\0') != part.npos)
        {
            return std::nullopt;
        }
        if (!part.empty() && part != ".")
        {
            parts.push_back(std::move(part));
        }
    }
    return parts;
}

// Sorted, so that of two names that differ in letter case alone the same one is found on every machine.
std::vector<fs::path> Entries(const fs::path& folder)
{
    std::vector<fs::path> entries;
    std::error_code error;
    for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
    {
        entries.push_back(at->path());
    }
    std::ranges::sort(entries);
    return entries;
}

std::string ToLower(std::string name)
{
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return name;
}

// What a folder holds, by lower-case name. A folder of the game has thousands of files, and some are looked for in the
// middle of a frame.
struct Listing
{
    fs::file_time_type Changed = fs::file_time_type::min();
    std::unordered_map<std::string, fs::path> Entries;
};

Listing ReadListing(const fs::path& folder, fs::file_time_type changed)
{
    Listing listing;
    // The next change may bear the same time as one that has just happened: such a folder is read again. The time may
    // also lie ahead, as another machine's clock has set it.
    if (std::chrono::abs(fs::file_time_type::clock::now() - changed) > std::chrono::seconds(1))
    {
        listing.Changed = changed;
    }
    for (fs::path& entry : Entries(folder))
    {
        std::string name = ToLower(entry.filename());
        listing.Entries.try_emplace(std::move(name), std::move(entry));
    }
    return listing;
}

fs::path Spelled(const fs::path& folder, const std::string& name)
{
    std::error_code error;
    fs::file_time_type changed = fs::last_write_time(folder, error);
    if (error || fs::exists(folder / name, error))
    {
        return folder / name;
    }
    static std::mutex lock;
    static std::map<fs::path, Listing> listings;
    std::scoped_lock guard(lock);
    Listing& listing = listings[folder];
    if (listing.Changed != changed)
    {
        listing = ReadListing(folder, changed);
    }
    auto found = listing.Entries.find(ToLower(name));
    return found == listing.Entries.end() ? folder / name : found->second;
}

std::optional<fs::path> Resolve(std::string_view path)
{
    auto parts = Split(path);
    if (!parts)
    {
        return std::nullopt;
    }
    fs::path at = ".";
    for (const auto& part : *parts)
    {
        at = Spelled(at, part);
    }
    return at;
}

template <typename Content>
std::optional<Content> ReadAs(std::string_view path)
{
    auto found = Files::Find(path);
    if (!found)
    {
        return std::nullopt;
    }
    std::error_code error;
    uintmax_t size = fs::file_size(*found, error);
    std::ifstream file(*found, std::ios::binary);
    if (error || size > LargestFile || !file)
    {
        return std::nullopt;
    }
    Content content;
    content.resize(size);
    file.read(reinterpret_cast<char*>(content.data()), std::streamsize(size));
    return file ? std::optional(std::move(content)) : std::nullopt;
}
}

std::optional<fs::path> Files::Find(std::string_view path)
{
    std::error_code error;
    auto found = Resolve(path);
    return found && fs::is_regular_file(*found, error) ? found : std::nullopt;
}

std::optional<std::vector<std::byte>> Files::Read(std::string_view path)
{
    return ReadAs<std::vector<std::byte>>(path);
}

std::optional<std::string> Files::ReadText(std::string_view path)
{
    return ReadAs<std::string>(path);
}

std::vector<std::string> Files::ListFolders(std::string_view path)
{
    std::vector<std::string> names;
    auto folder = Resolve(path);
    for (const fs::path& entry : folder ? Entries(*folder) : std::vector<fs::path>())
    {
        std::error_code error;
        if (fs::is_directory(entry, error))
        {
            names.push_back(entry.filename());
        }
    }
    return names;
}

std::optional<fs::path> Files::PlaceFor(std::string_view path)
{
    std::error_code error;
    auto place = Resolve(path);
    if (!place || fs::is_directory(*place, error))
    {
        return std::nullopt;
    }
    fs::create_directories(place->parent_path(), error);
    return error ? std::nullopt : place;
}
