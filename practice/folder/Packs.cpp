/*
 * Describes the files below a served folder in version lists and packs two groups of them into
 * archives. PackServed gives each file to FindPlace, which chooses its list and pack, and
 * AddToList enters it there with its MD5 digest. The files are listed before anything is written,
 * so what this run makes does not get into its own lists. WritePackVersion writes the counterpart
 * for the game folder, an empty list with a lower version.
 */
#include "practice/folder/Packs.h"

#include "Lib_Base/Inc/MD5.h"
#include "Lib_Base/Inc/Strings.h"
#include "MapLoader/VnFileMng.h"
#include "platform/Text.h"
#include "practice/folder/Content.h"

#include <algorithm>
#include <archive.h>
#include <archive_entry.h>
#include <fstream>
#include <optional>
#include <sstream>

namespace fs = std::filesystem;

namespace
{
// One step above the 1.0.0 that WritePackVersion writes, and it has to stay above it.
constexpr std::array<int32_t, 3> Version{1, 0, 1};

// An empty file and one that cannot be opened both give an empty string; nothing is thrown.
std::string ReadFile(const fs::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream content;
    content << stream.rdbuf();
    return content.str();
}

// The files below the folder, by their paths from there.
std::vector<std::string> ListFiles(const fs::path& folder)
{
    std::vector<std::string> files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
    {
        if (entry.is_regular_file())
        {
            files.push_back(entry.path().lexically_relative(folder));
        }
    }
    // Directories are walked in no fixed order; sorting gives the archives the same order each
    // time.
    std::ranges::sort(files);
    return files;
}

// List is the path of the list file below the served folder, Pack the name of the topmost entry
// within it.
struct Place
{
    const char* List;
    std::string Pack;
};

// The scene, the animal with all that begins with its name, or one of those that come as archives.
std::optional<Place> FindPlace(const std::string& file)
{
    const std::vector<std::string_view> parts = SplitString(file, "/");
    const std::string name(parts.back());
    // A name without a dot gives npos, which min turns into the whole length.
    const size_t end = std::min(name.rfind('.'), name.size());
    if (file.starts_with("Mod/Scene/"))
    {
        return Place{"Maps/Maps.vn", std::string(parts[2])};
    }
    // Has to come before the test for "Mod/Object/", which these paths would pass as well.
    if (file.starts_with("Mod/Object/Avatar/"))
    {
        return Place{"Packed/RVN.txt", "Avatar"};
    }
    if (file.starts_with("Mod/Object/"))
    {
        // The length is 20, so "monster_boar_0001_00_body.dds" goes to "monster_boar_0001_00.idx",
        // while a shorter "horse.dds" goes to "horse.idx".
        constexpr size_t length = std::string_view("monster_boar_0001_00").size();
        return Place{"Objects/Objects.vn", name.substr(0, std::min(end, length)) + ".idx"};
    }
    if (file.starts_with("Mod/BGM/") || file.starts_with("Mod/Sound/"))
    {
        return Place{"Sound/sndvn.xml", "Sound"};
    }
    return {};
}

void AddToList(VnDirInfo& top, const std::string& pack, const std::string& file, const std::string& digest)
{
    // Keys are in lower case while Name keeps the spelling, so paths that differ only in case
    // share one entry, and the later one wins.
    VnDirInfo* folder = &top.Dirs[ToLower(pack)];
    folder->Name = pack;
    const std::vector<std::string_view> parts = SplitString(file, "/");
    for (size_t i = 0; i + 1 < parts.size(); ++i)
    {
        const std::string name(parts[i]);
        folder = &folder->Dirs[ToLower(name)];
        folder->Name = name;
    }
    const std::string name(parts.back());
    folder->m_FileVnList[ToLower(name)] = {.MD5 = digest, .Name = name, .NameWithPath = {}, .Mark = {}};
}

std::string Pack(const fs::path& folder, const std::vector<std::string>& files)
{
    std::string packed;
    archive* writer = archive_write_new();
    archive_write_set_format_7zip(writer);
    archive_write_set_options(writer, "compression=lzma1,compression-level=1");
    // libarchive hands over its output here piece by piece; returning the full size tells it that
    // all was taken.
    const auto write = [](archive*, void* target, const void* bytes, size_t size)
    {
        static_cast<std::string*>(target)->append(static_cast<const char*>(bytes), size);
        return la_ssize_t(size);
    };
    archive_write_open(writer, &packed, nullptr, write, nullptr);
    for (const std::string& file : files)
    {
        const std::string content = ReadFile(folder / file);
        archive_entry* entry = archive_entry_new();
        archive_entry_set_pathname(entry, file.c_str());
        archive_entry_set_filetype(entry, AE_IFREG);
        archive_entry_set_perm(entry, 0644);
        archive_entry_set_size(entry, la_int64_t(content.size()));
        archive_write_header(writer, entry);
        archive_write_data(writer, content.data(), content.size());
        archive_entry_free(entry);
    }
    // Closing writes out what libarchive still holds, so the string is complete only after this.
    archive_write_close(writer);
    archive_write_free(writer);
    return packed;
}
}

void PackServed(const fs::path& folder)
{
    std::map<std::string, VnFileList> lists;
    std::map<std::string, std::vector<std::string>> files;
    for (const std::string& file : ListFiles(folder))
    {
        if (const std::optional<Place> place = FindPlace(file))
        {
            AddToList(lists[place->List].vnInfoList, place->Pack, file, MD5String(ReadFile(folder / file)));
            files[place->List].push_back(file);
        }
    }
    for (auto& [path, list] : lists)
    {
        list.Version = Version;
        WriteContent(folder / path, VnFileMng::Write(list));
    }
    // Without files of its kind, the [] makes an empty group, and the archive is written all the
    // same, with no entries.
    WriteContent(folder / "Packed/RPatch.7z", Pack(folder, files["Packed/RVN.txt"]));
    WriteContent(folder / "Sound/Sound.7z", Pack(folder, files["Sound/sndvn.xml"]));
}

void WritePackVersion(const fs::path& gameFolder)
{
    WriteContent(gameFolder / "Packed/RVN.txt", VnFileMng::Write({.Version = {1, 0, 0}, .vnInfoList = {}}));
}
