#include "platform/Files.h"

#include "platform/Text.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <map>
#include <mutex>
#include <unordered_map>

namespace fs = std::filesystem;
using namespace std::chrono;

namespace
{
// Nothing that the game reads is nearly as large; a damaged disk or archive may claim any size.
constexpr uintmax_t LargestFile = 256 << 20;

// A foreign file may name one in thousands of folders, and each of them would be looked for.
constexpr size_t DeepestFile = 32;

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
        if (part == ".." || part.find('\0') != part.npos || parts.size() == DeepestFile)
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
std::vector<std::string> ListNames(const fs::path& folder)
{
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
    {
        names.push_back(at->path().filename());
    }
    std::ranges::sort(names);
    return names;
}

// What a folder holds, by lower-case name. A folder of the game has thousands of files, and some are looked for in the
// middle of a frame.
struct Listing
{
    fs::file_time_type Changed = fs::file_time_type::min();
    std::unordered_map<std::string, std::string> Names;
};

Listing ReadListing(const fs::path& folder, fs::file_time_type changed)
{
    Listing listing;
    // The next change may bear the same time as one that has just happened: such a folder is read again. Most disks
    // count in ticks of the system, some in seconds. The time may also lie ahead, as another machine's clock has set
    // it.
    const bool countsSeconds = changed.time_since_epoch() % seconds(1) == seconds(0);
    if (abs(fs::file_time_type::clock::now() - changed) > (countsSeconds ? seconds(2) : milliseconds(20)))
    {
        listing.Changed = changed;
    }
    for (std::string& name : ListNames(folder))
    {
        std::string lower = ToLower(name);
        listing.Names.try_emplace(std::move(lower), std::move(name));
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
    static auto& listings = *new std::map<fs::path, Listing>; // a thread may read until the process ends
    std::scoped_lock guard(lock);
    Listing& listing = listings[folder];
    if (listing.Changed != changed)
    {
        listing = ReadListing(folder, changed);
    }
    auto found = listing.Names.find(ToLower(name));
    return folder / (found == listing.Names.end() ? name : found->second);
}

// Nearly always all of it is there as written, and that is sooner told than the spelling of a folder.
fs::path Respell(const fs::path& path)
{
    std::error_code error;
    const bool isThere = !path.has_parent_path() || fs::exists(path, error);
    return isThere ? path : Spelled(Respell(path.parent_path()), path.filename());
}

std::optional<fs::path> Resolve(std::string_view path)
{
    const auto parts = Split(path);
    if (!parts)
    {
        return std::nullopt;
    }
    std::string written = ".";
    for (const std::string& part : *parts)
    {
        written.append("/").append(part);
    }
    return Respell(written);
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
    auto folder = Resolve(path);
    std::vector<std::string> names = folder ? ListNames(*folder) : std::vector<std::string>();
    std::erase_if(names,
                  [&](const std::string& name)
                  {
                      std::error_code error;
                      return !fs::is_directory(*folder / name, error);
                  });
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

bool Files::Write(std::string_view path, std::span<const std::byte> content)
{
    const std::optional<fs::path> place = PlaceFor(path);
    if (!place)
    {
        return false;
    }
    fs::path part = *place;
    part += ".part";
    std::ofstream stream(part, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(content.data()), std::streamsize(content.size()));
    stream.close();
    std::error_code error;
    if (stream)
    {
        fs::rename(part, *place, error);
    }
    const bool isWritten = stream && !error;
    if (!isWritten)
    {
        fs::remove(part, error);
    }
    return isWritten;
}
