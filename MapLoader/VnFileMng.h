#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>

// A file that a version list names.
struct VnFileInfo
{
    std::string MD5;
    std::string Name;
    std::string NameWithPath; // below the top folder
    std::string Mark;         // a word about its state
};
using VnFlatList = std::map<std::string, VnFileInfo>; // by its path in lower case

struct VnDirInfo
{
    std::string MD5; // of all in it; empty when nobody knows
    std::string Name;
    std::map<std::string, VnDirInfo> Dirs;          // by their names in lower case
    std::map<std::string, VnFileInfo> m_FileVnList; // the same
};

struct VnFileList
{
    std::array<int32_t, 3> Version{};
    VnDirInfo vnInfoList; // the top folder
};

// Version lists: which files there are, and what is in them, as XML. Names keep the spelling of the list and are
// compared in lower case. A name that could lead elsewhere is left out, with a log line.
namespace VnFileMng
{
// False for a file that is missing, damaged or no list.
bool Load(const std::string& path, VnFileList& list);
// The same for one that came from elsewhere; the log has its name.
bool Parse(std::string text, const std::string& name, VnFileList& list);
std::string Write(const VnFileList& list);
// False, with the old file still there, when it cannot be written.
bool Save(const VnFileList& list, const std::string& path);

// The same without folders, by the whole paths.
bool LoadFlat(const std::string& path, VnFlatList& list);
bool SaveFlat(const VnFlatList& list, const std::string& path);

// All files of the folder and those in it.
void Flatten(const VnDirInfo& folder, VnFlatList& files);
// Those that the server has and the local folder lacks, or has with another digest. Null: there is no such folder.
void Diff(const VnDirInfo* local, const VnDirInfo& server, VnFlatList& files);
// What both have, each file as the server has it; its mark is the local digest where that is the same. The listener
// hears of each file of the server, with the local one or null.
using VnCompared = std::function<void(const VnFileInfo* local, const VnFileInfo& server)>;
VnFlatList Merge(const VnFlatList& local, const VnFlatList& server, const VnCompared& listener = {});
}
