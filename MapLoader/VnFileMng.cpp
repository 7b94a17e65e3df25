/*
 * Reads version lists from XML into a tree of folders or a flat map, writes both back, and
 * compares them. Load and Parse both end in ReadList, whose ListReader walks the nested rows;
 * LoadFlat takes its rows straight into the map. Names are checked before an entry is stored, and
 * a refused one costs only itself and, for a folder, what lies in it. Keys are in lower case on
 * both sides, which lets Diff and Merge match files by key while the entries keep their spelling.
 */
#include "MapLoader/VnFileMng.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <cstdio>
#include <ranges>

namespace
{
// A list from outside may claim anything.
constexpr size_t MostFiles = 100'000; // and folders
// Counted below the top folder, which has depth 0: folders go down to depth 12, and one inside
// those is refused. This also bounds the recursion of WriteFolder, Flatten and Diff for trees that
// were read here.
constexpr int DeepestFolder = 12;
constexpr size_t LongestName = 200, LongestPath = 250; // short names in long folders fill the memory, too

bool IsSound(std::string_view name)
{
    constexpr std::string_view above = "..", others = "/\\:\x7F";
    // Without the cast, a signed char would make the bytes of UTF-8 letters negative and so
    // smaller than a space, and such names would be refused.
    const auto isBad = [=](char c) { return uint8_t(c) < ' ' || others.find(c) != others.npos; };
    // The test is the wrong way round on purpose: ".." starts with "", with "." and with "..", so
    // one call refuses all three. A name such as "..a" passes.
    return !above.starts_with(name) && name.size() <= LongestName && !name.starts_with(' ') && !name.ends_with(' ') &&
           std::ranges::none_of(name, isBad);
}

bool IsSoundPath(std::string_view path)
{
    const auto isSound = [](const auto& part) { return IsSound({part.begin(), part.end()}); };
    // The split keeps empty parts, so a slash at the start or the end, or two in a row, gives an
    // empty name, which IsSound refuses. The empty path has its own test, because it may give no
    // parts at all.
    return !path.empty() && std::ranges::all_of(path | std::views::split('/'), isSound);
}

void Refuse(std::string_view name)
{
    // The view need not end with a zero, so the length goes along; it is cut to LongestName to
    // keep the log line short.
    WriteLog("ResourceDownload", "A list names %.*s, which no file may be called.",
             int(std::min(name.size(), LongestName)), name.data());
}

class ListReader
{
public:
    // The path is empty or ends with a slash, so that adding a name gives the whole path: "a/" and
    // "b.txt" make "a/b.txt". The top folder's own name is no part of it.
    void Read(const XMLRow& row, VnDirInfo& folder, const std::string& path, int depth = 0)
    {
        for (const XMLRow& child : row.GetRows("File"))
        {
            VnFileInfo file;
            child.Read("Name", file.Name);
            if (!IsSound(file.Name) || path.size() + file.Name.size() > LongestPath)
            {
                Refuse(file.Name);
                continue;
            }
            // One count serves all levels. The 100,000th entry is still taken and the next one
            // ends the reading: the outer levels go over the limit, too, as soon as they come to
            // their next entry. Refused names do not count.
            if (++Count > MostFiles)
            {
                return;
            }
            child.Read("MD5", file.MD5);
            child.Read("Mark", file.Mark);
            file.NameWithPath = path + file.Name;
            // The move happens only in the assignment, after the key has been made from the name.
            // Of two names that differ only in case, the later one stays.
            folder.m_FileVnList[ToLower(file.Name)] = std::move(file);
        }
        for (const XMLRow& child : row.GetRows("Dir"))
        {
            std::string name;
            child.Read("Name", name);
            if (!IsSound(name) || path.size() + name.size() > LongestPath || depth == DeepestFolder)
            {
                Refuse(name);
                continue;
            }
            if (++Count > MostFiles)
            {
                return;
            }
            // A folder that is named twice, perhaps in another case, is not replaced: the second
            // one adds its files to the first.
            VnDirInfo& inner = folder.Dirs[ToLower(name)];
            inner.Name = name;
            child.Read("MD5", inner.MD5);
            Read(child, inner, path + name + "/", depth + 1);
        }
    }

    bool IsTooLong() const { return Count > MostFiles; }

private:
    size_t Count = 0;
};

// The log has its name when it is none.
bool ReadList(const XMLBase& file, const std::string& name, VnFileList& list)
{
    const std::vector<XMLRow> roots = file.GetRoots("vnFileLst");
    if (roots.empty())
    {
        WriteLog("ResourceDownload", "%s is no version list.", name.c_str());
        return false;
    }
    std::string version;
    if (roots[0].Read("Vn", version))
    {
        auto& [major, minor, build] = list.Version;
        // Numbers that the text lacks stay as they were: "1.2" sets the first two and leaves the
        // third alone.
        sscanf(version.c_str(), "%d.%d.%d", &major, &minor, &build);
    }
    // Only the first folder counts, as the top one. A list without any is still a good one, just
    // empty.
    const std::vector<XMLRow> top = roots[0].GetRows("Dir");
    if (!top.empty())
    {
        top[0].Read("Name", list.vnInfoList.Name);
        top[0].Read("MD5", list.vnInfoList.MD5);
        ListReader reader;
        reader.Read(top[0], list.vnInfoList, "");
        // By now the list holds what was read up to the limit, so after false it must not be used.
        if (reader.IsTooLong())
        {
            WriteLog("ResourceDownload", "%s names too many files.", name.c_str());
            return false;
        }
    }
    return true;
}

// Goes over the text once, so the ampersand of a new entity is not escaped again: "a<b&c" becomes
// "a&lt;b&amp;c".
std::string Escape(const std::string& text)
{
    std::string escaped;
    for (char c : text)
    {
        constexpr std::pair<char, std::string_view> entities[] = {
            {'&', "&amp;"}, {'<', "&lt;"}, {'>', "&gt;"}, {'"', "&quot;"}};
        const auto entity = std::ranges::find(entities, c, &std::pair<char, std::string_view>::first);
        escaped += entity == std::end(entities) ? std::string_view(&c, 1) : entity->second;
    }
    return escaped;
}

constexpr char Declaration[] = "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\n";

// Writes the names as they were spelled, not the keys. The whole paths are left out, since
// ListReader makes them again from the nesting.
void WriteFolder(const VnDirInfo& folder, std::string& text)
{
    text += Format("<Dir Name=\"%s\" MD5=\"%s\">\n", Escape(folder.Name), Escape(folder.MD5));
    for (const auto& [name, inner] : folder.Dirs)
    {
        WriteFolder(inner, text);
    }
    for (const auto& [name, file] : folder.m_FileVnList)
    {
        text += Format("<File Name=\"%s\" MD5=\"%s\" Mark=\"%s\"/>\n", Escape(file.Name), Escape(file.MD5),
                       Escape(file.Mark));
    }
    text += "</Dir>\n";
}

bool WriteFile(const std::string& path, const std::string& text)
{
    return Files::Write(path, std::as_bytes(std::span(text)));
}
}

bool VnFileMng::Load(const std::string& path, VnFileList& list)
{
    XMLBase file;
    return file.Load(path) && ReadList(file, path, list);
}

bool VnFileMng::Parse(std::string text, const std::string& name, VnFileList& list)
{
    XMLBase file;
    return file.Parse(std::move(text), name) && ReadList(file, name, list);
}

std::string VnFileMng::Write(const VnFileList& list)
{
    const auto& [major, minor, build] = list.Version;
    std::string text = Declaration + Format("<vnFileLst Vn=\"%d.%d.%d\">\n", major, minor, build);
    WriteFolder(list.vnInfoList, text);
    return text + "</vnFileLst>\n";
}

bool VnFileMng::Save(const VnFileList& list, const std::string& path)
{
    return WriteFile(path, Write(list));
}

// Adds to what the map already holds; a row with the same path in lower case replaces the earlier
// one.
bool VnFileMng::LoadFlat(const std::string& path, VnFlatList& list)
{
    XMLBase file;
    if (!file.Load(path) || file.GetRoots().empty())
    {
        return false;
    }
    for (const XMLRow& row : file.GetRows("File"))
    {
        VnFileInfo info;
        row.Read("NameWithPath", info.NameWithPath);
        row.Read("Name", info.Name);
        row.Read("MD5", info.MD5);
        row.Read("Mark", info.Mark);
        if (IsSoundPath(info.NameWithPath))
        {
            list[ToLower(info.NameWithPath)] = std::move(info);
        }
        else
        {
            Refuse(info.NameWithPath);
        }
    }
    return true;
}

bool VnFileMng::SaveFlat(const VnFlatList& list, const std::string& path)
{
    // One side has to be a std::string, as two character arrays cannot be added.
    std::string text = Declaration + std::string("<vnFileLst>\n");
    for (const auto& [name, file] : list)
    {
        text += Format("<File NameWithPath=\"%s\" Name=\"%s\" MD5=\"%s\" Mark=\"%s\"/>\n", Escape(file.NameWithPath),
                       Escape(file.Name), Escape(file.MD5), Escape(file.Mark));
    }
    return WriteFile(path, text + "</vnFileLst>\n");
}

void VnFileMng::Flatten(const VnDirInfo& folder, VnFlatList& files)
{
    for (const auto& [name, file] : folder.m_FileVnList)
    {
        // The key has to be the whole path here: the folder's own keys are bare names, and equal
        // ones from two folders would replace each other.
        files[ToLower(file.NameWithPath)] = file;
    }
    for (const auto& [name, inner] : folder.Dirs)
    {
        Flatten(inner, files);
    }
}

// Equal digests of a folder spare the walk through all below it; an empty one from the server
// proves nothing, so then the files are compared one by one. Files that only the local side has
// are not reported.
void VnFileMng::Diff(const VnDirInfo* local, const VnDirInfo& server, VnFlatList& files)
{
    if (local && !server.MD5.empty() && local->MD5 == server.MD5)
    {
        return;
    }
    for (const auto& [name, inner] : server.Dirs)
    {
        // Once a folder is missing locally, null is passed on all the way down, so every file
        // below it counts as missing.
        Diff(local ? FindMapValue(local->Dirs, name) : nullptr, inner, files);
    }
    for (const auto& [name, file] : server.m_FileVnList)
    {
        const VnFileInfo* own = local ? FindMapValue(local->m_FileVnList, name) : nullptr;
        if (!own || own->MD5 != file.MD5)
        {
            files[ToLower(file.NameWithPath)] = file;
        }
    }
}

VnFlatList VnFileMng::Merge(const VnFlatList& local, const VnFlatList& server, const VnCompared& listener)
{
    // Starting from the local list keeps the files that the server does not name.
    VnFlatList merged = local;
    for (const auto& [path, file] : server)
    {
        const VnFileInfo* own = FindMapValue(local, path);
        // The old entry is overwritten in the copy only; own points into the local list and still
        // has the old digest for the comparison and the listener.
        VnFileInfo& entry = merged[path] = file;
        if (own && own->MD5 == file.MD5)
        {
            entry.Mark = own->MD5;
        }
        if (listener)
        {
            listener(own, file);
        }
    }
    return merged;
}
