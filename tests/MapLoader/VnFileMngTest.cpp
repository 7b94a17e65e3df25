/*
 * Writes file lists to a temporary game folder and reads them back, then compares a local list
 * with a server list. MakeList builds lists of a single folder, and Tell turns a flat list into
 * one line of text, so that an expectation shows paths, digests and marks at once.
 */
#include "MapLoader/VnFileMng.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
VnFileList MakeList(std::initializer_list<std::pair<const char*, const char*>> files)
{
    VnFileList list;
    list.Version = {1, 2, 3};
    VnDirInfo& maps = list.vnInfoList.Dirs["maps"];
    maps.Name = "Maps";
    for (const auto& [name, digest] : files)
    {
        maps.m_FileVnList[name] = {
            .MD5 = digest, .Name = name, .NameWithPath = std::string("Maps/") + name, .Mark = {}};
    }
    return list;
}

std::string Tell(const VnFlatList& files)
{
    std::string text;
    for (const auto& [path, file] : files)
    {
        // An entry reads "maps/a.map=1 "; an exclamation mark after the digest stands for a mark
        // that is not empty.
        text += path + "=" + file.MD5 + (file.Mark.empty() ? "" : "!") + " ";
    }
    return text;
}
}

TEST(VnFileMngTest, ListsAreReadAsTheyWereWritten)
{
    GameFolder folder;
    VnFileList list = MakeList({{"a.map", "1"}, {"b & \"c\".map", "2"}});
    ASSERT_TRUE(VnFileMng::Save(list, "Maps/Maps.vn"));
    VnFileList read;
    ASSERT_TRUE(VnFileMng::Load("Maps/Maps.vn", read));
    EXPECT_EQ(read.Version, list.Version);
    VnFlatList files;
    VnFileMng::Flatten(read.vnInfoList, files);
    EXPECT_EQ(Tell(files), "maps/a.map=1 maps/b & \"c\".map=2 ");
    EXPECT_EQ(files.begin()->second.NameWithPath, "Maps/a.map");

    ASSERT_TRUE(VnFileMng::SaveFlat(files, "Flat.vn"));
    VnFlatList flat;
    ASSERT_TRUE(VnFileMng::LoadFlat("Flat.vn", flat));
    EXPECT_EQ(Tell(flat), Tell(files));
    EXPECT_FALSE(VnFileMng::Load("Flat", read));
}

TEST(VnFileMngTest, TellsWhatTheServerHasElse)
{
    const VnFileList local = MakeList({{"same", "1"}, {"other", "2"}, {"own", "3"}});
    VnFileList server = MakeList({{"same", "1"}, {"other", "9"}, {"new", "4"}});
    VnFlatList files;
    VnFileMng::Diff(&local.vnInfoList, server.vnInfoList, files);
    // The file that is just in the local list does not appear: Diff tells what to fetch, not what
    // to delete.
    EXPECT_EQ(Tell(files), "maps/new=4 maps/other=9 ") << "folders without digests may differ";

    VnFlatList here, there;
    VnFileMng::Flatten(local.vnInfoList, here);
    VnFileMng::Flatten(server.vnInfoList, there);
    int unknown = 0;
    // Merge keeps local files, takes the server's digest where the two differ and marks what is
    // equal. The callback gets null for "new", which the local list lacks.
    EXPECT_EQ(Tell(VnFileMng::Merge(here, there, [&](const VnFileInfo* own, const VnFileInfo&) { unknown += !own; })),
              "maps/new=4 maps/other=9 maps/own=3 maps/same=1! ");
    EXPECT_EQ(unknown, 1);

    VnFileList equal = local;
    // Equal folder digests end the comparison early, although the files below still differ.
    equal.vnInfoList.MD5 = server.vnInfoList.MD5 = "x";
    files.clear();
    VnFileMng::Diff(&equal.vnInfoList, server.vnInfoList, files);
    EXPECT_EQ(Tell(files), "");
}
