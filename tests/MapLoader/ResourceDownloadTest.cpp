/*
 * Plays downloads against a practice server, from the lists of files to the files in their places.
 * A test puts files under served/, offers them with Serve, and calls StartGame, which replaces the
 * manager as a restart of the game would, while the files on disk stay. TurnUntil then drives Turn
 * and Update until a condition holds, and the manager reports back through the fixture's own
 * OnProgress, OnUnpacking and OnFinished. Until the server's list has arrived, everything counts
 * as downloaded, so tests first wait for something to be lacking and only then request it.
 */
#include "Lib_Base/Inc/MD5.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "MapLoader/VnFileMng.h"
#include "platform/Clock.h"
#include "platform/Text.h"
#include "practice/folder/Packs.h"
#include "practice/server/Downloads.h"
#include "tests/GameFolder.h"

#include <algorithm>
#include <archive.h>
#include <archive_entry.h>
#include <fcntl.h>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
const std::string Shore = "Mod/Scene/Shore/";

// A game folder and a server that has more than it; turns are made by hand.
class ResourceDownloadTest : public testing::Test, public IResourceLoadProgressEvent
{
protected:
    // This runs before the members are destroyed, so the manager ends while the folder, the server
    // and the lists it reports to still exist.
    ~ResourceDownloadTest() { ResourceDownloadManager::Destroy(); }

    ResourceDownloadManager& Downloads() { return ResourceDownloadManager::Instance(); }

    void AddScene(const std::string& served = "served/")
    {
        // The end of the large file differs from the rest, so a lost tail shows. The blanks and
        // the percent sign in the next name have to be escaped in a URL.
        Folder.Write(served + Shore + "Shore.map", std::string(300'000, 'm') + "end");
        Folder.Write(served + Shore + "Mesh/Old Boat 50%.msh", "a boat");
        Folder.Write(served + Shore + "Texture/Sand.dds", std::string(5000, '\0')); // zeros to the end
    }

    void Serve()
    {
        PackServed("served");
        Server.Serve("served");
    }

    void StartGame()
    {
        // The old manager goes first, so the new one knows only what is on the disk and what the
        // server says.
        ResourceDownloadManager::Destroy();
        ResourceDownloadManager::BeginAnew().SetUp(Server.GetAddress(), "", "");
    }

    template <typename Condition>
    void TurnUntil(Condition condition)
    {
        for (int turns = 0; !condition(); ++turns)
        {
            // The limit turns a condition that never comes true into a failure instead of an
            // endless loop. ASSERT leaves only this function, so the calling test goes on after
            // it.
            ASSERT_LT(turns, 3000);
            Downloads().Turn(10);
            Downloads().Update();
        }
    }

    void FetchShore()
    {
        // Without this the end of an earlier download would satisfy the wait at once.
        Ends.clear();
        Downloads().DownloadMap("Shore", *this);
        TurnUntil([this] { return !Ends.empty(); });
    }

    static std::string Read(const fs::path& file)
    {
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator(stream), {}};
    }

    static void ExpectSame(const std::string& file)
    {
        EXPECT_TRUE(fs::exists(file)) << file;
        // EXPECT_TRUE keeps a difference from printing both contents, which can be 300,000 bytes
        // long.
        EXPECT_TRUE(Read(file) == Read("served/" + file)) << file;
        EXPECT_EQ(fs::status(file).permissions() & fs::perms::owner_exec, fs::perms::none);
    }
    static void ExpectScene()
    {
        for (const char* file : {"Shore.map", "Mesh/Old Boat 50%.msh", "Texture/Sand.dds"})
        {
            ExpectSame(Shore + file);
        }
    }

    void OnProgress(uint32_t percent) override { Percents.push_back(percent); }
    void OnUnpacking() override { ++Unpackings; }
    // One entry for each end, so a comparison with {true} says both that the download was whole
    // and that it was reported once.
    void OnFinished(bool whole) override { Ends.push_back(whole); }

    GameFolder Folder;
    PracticeDownloads Server;
    std::vector<uint32_t> Percents;
    std::vector<bool> Ends;
    int Unpackings = 0;
};
}

TEST_F(ResourceDownloadTest, AMapThatLacksArrivesAndStays)
{
    AddScene();
    Serve();
    StartGame();
    EXPECT_TRUE(Downloads().IsMapDownloaded("Shore")) << "the server has not said yet what it has";
    // Map names are compared without regard to case.
    TurnUntil([this] { return !Downloads().IsMapDownloaded("SHORE"); });
    // A map that the list does not name has nothing to fetch and counts as downloaded.
    EXPECT_TRUE(Downloads().IsMapDownloaded("Meadow"));
    FetchShore();
    EXPECT_EQ(Ends, std::vector{true});
    EXPECT_TRUE(std::ranges::is_sorted(Percents));
    EXPECT_TRUE(Downloads().IsMapDownloaded("Shore"));
    ExpectScene();

    StartGame();
    FetchShore();
    // The count covers both starts, so the second one found the file in place and did not ask for
    // it again.
    EXPECT_EQ(Server.CountRequests(Shore + "Shore.map"), 1u);

    // The server has another one now.
    Folder.Write("served/" + Shore + "Shore.map", "new");
    Serve();
    StartGame();
    TurnUntil([this] { return !Downloads().IsMapDownloaded("Shore"); });
    FetchShore();
    ExpectScene();
    // Only the map file has changed, so the texture is not fetched a second time.
    EXPECT_EQ(Server.CountRequests(Shore + "Texture/Sand.dds"), 1u);
}

// Whenever the game ends, the next one goes on, and never has half a map.
TEST_F(ResourceDownloadTest, AGameMayEndInEachTurn)
{
    AddScene();
    Serve();
    bool isWhole = false;
    // Each round ends the game one turn later than the round before, so the end falls into each
    // stage of the download in turn. What earlier rounds left on the disk stays, and the loop
    // stops at the first round that finishes.
    for (int turns = 0; !isWhole; ++turns)
    {
        ASSERT_LT(turns, 300);
        StartGame();
        Ends.clear();
        Downloads().DownloadMap("Shore", *this);
        for (int i = 0; i < turns && Ends.empty(); ++i)
        {
            Downloads().Turn(10);
            Downloads().Update();
        }
        isWhole = !Ends.empty();
        // Both files belong to the same map, so they have to appear together or not at all.
        EXPECT_EQ(fs::exists(Shore + "Shore.map"), fs::exists(Shore + "Texture/Sand.dds"));
    }
    ExpectScene();
}

// However often it tries, and whenever the game ends meanwhile.
TEST_F(ResourceDownloadTest, WhatCannotTakeItsPlaceHoldsBackAllOfItsPack)
{
    const std::string map = Shore + "Shore.map", boat = Shore + "Mesh/Old Boat 50%.msh";
    AddScene();
    Serve();
    for (int turns = 0; turns < 8; ++turns)
    {
        // Clears what the round before left, so that each round differs only in the number of
        // turns.
        fs::remove_all("DLTEMP");
        Folder.Write(boat, "an old boat");
        // The game's own list gives the boat another digest than the server's list, which makes
        // the boat outdated and due for replacement.
        Folder.Write("Maps/Maps.vn",
                     "<vnFileLst><Dir Name=\"\"><Dir Name=\"Shore\"><Dir Name=\"Mod\"><Dir Name=\"Scene\">"
                     "<Dir Name=\"Shore\"><Dir Name=\"Mesh\"><File Name=\"Old Boat 50%.msh\" MD5=\"1\"/>"
                     "</Dir></Dir></Dir></Dir></Dir></Dir></vnFileLst>");
        fs::remove(map);
        // A folder that is not empty now has the name of the map file, so the new file cannot take
        // that place.
        Folder.Write(map + "/in the way", "");
        StartGame();
        FetchShore();
        EXPECT_EQ(Ends, std::vector{false});
        // The new boat could have taken its place, but it belongs to the same pack as the map file
        // and is held back with it.
        EXPECT_EQ(Read(boat), "an old boat");

        StartGame();
        Downloads().DownloadMap("Shore", *this);
        // Ends this game after a number of turns while the map's place is still taken. Once that
        // is cleared, the next start has to finish whatever state this one left.
        for (int i = 0; i < turns; ++i)
        {
            Downloads().Turn(10);
        }
        fs::remove_all(map);
        StartGame();
        FetchShore();
        ExpectScene();
    }
}

TEST_F(ResourceDownloadTest, LargeFoldersMayLieOnAnotherDisk)
{
    // Usually a file system in memory, apart from the one with the test folder. A file cannot be
    // renamed from one file system to another, so the move into place needs another way. The
    // process number keeps runs at the same time apart.
    const std::string disk = "/dev/shm/download-test-" + std::to_string(getpid());
    fs::create_directory(disk);
    fs::create_directory_symlink(disk, "Mod");
    AddScene();
    Serve();
    StartGame();
    FetchShore();
    EXPECT_EQ(Ends, std::vector{true});
    ExpectScene();
    // The folder lies outside the game folder, so it is removed by hand.
    fs::remove_all(disk);
}

TEST_F(ResourceDownloadTest, OneGameDownloadsForAllInTheSameFolder)
{
    AddScene();
    Serve();
    fs::create_directory("DLTEMP");
    const int other = open("DLTEMP", O_RDONLY);
    // An flock belongs to the opened file and not to the process, so this one stands for another
    // game in the same folder although it is held here.
    ASSERT_EQ(flock(other, LOCK_EX), 0);
    StartGame();
    FetchShore();
    // The download still comes to an end, which FetchShore waits for, but without a request to the
    // server.
    EXPECT_EQ(Server.CountRequests("Maps/Maps.vn"), 0u);
    // Closing the descriptor gives up the lock, so the next game can download.
    close(other);
    StartGame();
    FetchShore();
    ExpectScene();
}

TEST_F(ResourceDownloadTest, OtherBytesThanTheListSaysNeverTakeTheirPlace)
{
    AddScene();
    Serve();
    const std::string map = Shore + "Shore.map";
    // The list still has the digest of the real file, so what the server now sends does not match
    // it.
    Server.Put(map, "wrong");
    StartGame();
    FetchShore();
    EXPECT_EQ(Ends, std::vector{false});
    EXPECT_EQ(Server.CountRequests(map), 2u) << "once more, and then no more";
    FetchShore();
    // A new request in the same game does not try the file again; only the next start does.
    EXPECT_EQ(Server.CountRequests(map), 2u);
    // Not even the folder appears, so the other files of the map are held back too.
    EXPECT_FALSE(fs::exists(Shore));

    // It was changed while it came: what is left of the old one does not fit the rest of the new one.
    Server.Put(map, Read("served/" + map));
    // Lies where a broken-off download would, under the path in lower case. Together with the rest
    // of the new file it has the wrong digest, so the map can only arrive whole if this part is
    // given up.
    Folder.Write("DLTEMP/Part/" + ToLower(map), "left of the old one");
    StartGame();
    FetchShore();
    EXPECT_EQ(Ends, std::vector{true});
    ExpectScene();
}

TEST_F(ResourceDownloadTest, AListCannotNameWhatDoesNotBelongToIt)
{
    // Each file in the list is empty and has the right digest, so one that stays away was refused
    // for its name or its place and not for its content.
    const std::string digest = "d41d8cd98f00b204e9800998ecf8427e"; // of nothing
    const auto file = [&](const std::string& name) { return "<File Name=\"" + name + "\" MD5=\"" + digest + "\"/>"; };
    const auto folder = [](const std::string& name, const std::string& content)
    { return "<Dir Name=\"" + name + "\">" + content + "</Dir>"; };
    // Ways up and out of the folder, separators inside a name, a drive, no name at all, a blank in
    // front and a line break at the end.
    const std::string names[] = {"../evil", "..", "a/b", "c:\\x", "a\\b", "", " x", "evil&#10;"};
    std::string evil;
    for (const std::string& name : names)
    {
        // Each name is tried both as a file and as a folder around a file with a harmless name.
        evil += file(name) + folder(name, file("evil"));
    }
    const std::string tooLong(150, 'x');
    // Each folder name has 150 characters, and two of them inside each other make a path of more
    // than 300.
    evil += folder(tooLong, folder(tooLong, file("evil")));
    // Only what lies in Mod/Scene/Shore belongs to this map. The same list also names files for
    // another scene, for objects, for scripts and at the top of the game folder, and Good.map is
    // the one that may arrive.
    const std::string content =
        folder("Mod", folder("Scene", folder("Shore", evil + file("Good.map")) + folder("Login", file("evil"))) +
                          folder("Object", file("evil"))) +
        folder("Localization", folder("zh_cn", folder("Lua", file("evil.lua")))) + file("libgame.so");
    Server.Put("Maps/Maps.vn", "<vnFileLst Vn=\"1.0.0\">" + folder("", folder("Shore", content)) + "</vnFileLst>");
    Server.On("", [](const auto&) {});
    Server.Put(Shore + "Good.map", "");
    StartGame();
    FetchShore();
    // Refused entries do not count as failures, or this map could never be finished.
    EXPECT_EQ(Ends, std::vector{true});
    std::vector<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator("."))
    {
        if (entry.is_regular_file())
        {
            files.push_back(entry.path().lexically_normal());
        }
    }
    std::ranges::sort(files);
    // The walk covers the whole game folder, so this also shows that no temporary file is left.
    EXPECT_EQ(files, (std::vector<std::string>{"Maps/Maps.vn", Shore + "Good.map"}));
}

TEST_F(ResourceDownloadTest, ObjectsMayHaveFilesInCommon)
{
    const std::string fur = "Mod/Object/Normal/Texture/Fur.dds";
    // Offers a list in which two objects name the same fur file with the digest of the given
    // content, and returns it so that a test can save it as the game's own.
    const auto serve = [&](const std::string& content)
    {
        VnFileList list;
        for (const char* name : {"boar.idx", "sow.idx"})
        {
            VnDirInfo* folder = &list.vnInfoList;
            for (const char* inner : {name, "Mod", "Object", "Normal", "Texture"})
            {
                folder = &folder->Dirs[inner];
                folder->Name = inner;
            }
            VnFileInfo& file = folder->m_FileVnList["Fur.dds"];
            file.Name = "Fur.dds";
            file.MD5 = MD5String(content);
        }
        Server.Put("Objects/Objects.vn", VnFileMng::Write(list));
        Server.Put(fur, content);
        return list;
    };
    const auto areBothReady = [this]
    { return Downloads().IsObjectReady("boar.idx") && Downloads().IsObjectReady("sow.idx"); };
    const std::string content = "fur" + std::string(100, '\0');
    const VnFileList old = serve(content);
    StartGame();
    TurnUntil([&] { return !areBothReady(); });
    Downloads().RequestObject("boar.idx");
    Downloads().RequestObject("sow.idx");
    TurnUntil(areBothReady);
    EXPECT_TRUE(Read(fur) == content);
    // Both objects were requested, but the file they share is fetched once.
    EXPECT_EQ(Server.CountRequests(fur), 1u);

    // What came with one of them is as new for the other, at each start from now on.
    ResourceDownloadManager::Destroy();
    // The game's own list now has the old digest for both objects, so the new list makes both of
    // them outdated.
    ASSERT_TRUE(VnFileMng::Save(old, "Objects/Objects.vn"));
    serve("new fur");
    StartGame();
    TurnUntil([&] { return !areBothReady(); });
    Downloads().RequestObject("boar.idx");
    TurnUntil([this] { return Downloads().IsObjectReady("boar.idx"); });
    StartGame();
    // One request for each of the three starts.
    TurnUntil([this] { return Server.CountRequests("Objects/Objects.vn") == 3; });
    // The request alone is not enough: until the list is read everything counts as ready, and the
    // check below would prove nothing. These turns give it time to arrive.
    for (int i = 0; i < 20; ++i)
    {
        Downloads().Turn(10);
    }
    EXPECT_TRUE(areBothReady());
}

TEST_F(ResourceDownloadTest, WhoGoesOnWithoutAMapGetsWhatHeSeesFirst)
{
    AddScene();
    const std::string boar = "Mod/Object/Normal/monster_boar_0001_00.idx", map = Shore + "Shore.map";
    Folder.Write("served/" + boar, "a boar");
    Serve();
    Server.On(map,
              [](const PracticeDownloads::Request& request)
              {
                  // Without a length the answer lasts until the connection closes, so this map
                  // never finishes. Send fails once the other side has gone, which ends the loop.
                  request.Send("HTTP/1.1 200 OK\r\n\r\n");
                  while (request.Send("m"))
                  {
                      std::this_thread::sleep_for(std::chrono::milliseconds(1));
                  }
              });
    StartGame();
    TurnUntil([this] { return !Downloads().IsObjectReady("monster_boar_0001_00.idx"); });
    Downloads().DownloadMap("Shore", *this);
    TurnUntil([&] { return Server.CountRequests(map) == 1; });
    // From here on the map is only fetched ahead, so the object requested next has to arrive
    // although the map's file is still under way.
    Downloads().PrefetchMaps({"Shore"});
    Downloads().RequestObject("monster_boar_0001_00.idx");
    TurnUntil([this] { return Downloads().IsObjectReady("monster_boar_0001_00.idx"); });
    ExpectSame(boar);
}

TEST_F(ResourceDownloadTest, WhatIsSeenComesOnceTheServerIsBack)
{
    const std::string boar = "Mod/Object/Normal/monster_boar_0001_00.idx", list = "Objects/Objects.vn";
    // With the clock stopped, time for another try passes only through Advance.
    Clock::SetByHand(1, 0);
    StartGame();
    Downloads().RequestObject("monster_boar_0001_00.idx");
    TurnUntil([&] { return Server.CountRequests(list) == 1; });
    // Turns alone must not bring a second request for the list; the count at the end would show
    // it.
    for (int turns = 0; turns < 20; ++turns)
    {
        Downloads().Turn(10);
    }
    Folder.Write("served/" + boar, "a boar");
    Serve();
    Clock::Advance(60'000);
    // The object was requested before any list had arrived and is not requested again, so the
    // manager has to remember it.
    TurnUntil([&] { return fs::exists(boar); });
    ExpectSame(boar);
    // One request that failed and one after the minute had passed.
    EXPECT_EQ(Server.CountRequests(list), 2u);
    // Lets the clock run again for whatever comes after this test.
    Clock::RunByItself();
}

TEST_F(ResourceDownloadTest, ADamagedListIsNone)
{
    AddScene();
    Serve();
    VnFileList list;
    // The key is in lower case, while Name keeps the spelling.
    list.vnInfoList.Dirs["shore"].Name = "Shore";
    const std::string text = VnFileMng::Write(list);
    for (size_t size = 0; size < text.size(); size += 7)
    {
        Server.Put("Maps/Maps.vn", text.substr(0, size));
        StartGame();
        FetchShore();
        // A list that was cut off is treated like no list, so nothing is known to be lacking. The
        // download still ends, or FetchShore would run into its limit.
        EXPECT_TRUE(Downloads().IsMapDownloaded("Shore"));
    }
}

namespace
{
// One entry for Pack. For a symbolic link, Content is the target and not the bytes of a file.
struct Packed
{
    std::string Name, Content;
    unsigned Type = AE_IFREG;
};

// Writes the entries in the order given, with repeated names as they are, and returns the bytes of
// the finished 7z archive.
std::string Pack(const std::vector<Packed>& files)
{
    archive* writer = archive_write_new();
    archive_write_set_format_7zip(writer);
    archive_write_open_filename(writer, "packed.7z");
    for (const auto& [name, content, type] : files)
    {
        archive_entry* entry = archive_entry_new();
        archive_entry_set_pathname_utf8(entry, name.c_str());
        archive_entry_set_filetype(entry, type);
        // Marks each entry as executable, and ExpectSame checks that the files in place are not.
        archive_entry_set_perm(entry, 0755);
        archive_entry_set_size(entry, la_int64_t(content.size()));
        if (type == AE_IFLNK)
        {
            archive_entry_set_symlink(entry, content.c_str());
        }
        archive_write_header(writer, entry);
        archive_write_data(writer, content.data(), content.size());
        archive_entry_free(entry);
    }
    // Closing writes the end of the archive, so it has to come before the file is read back.
    archive_write_free(writer);
    std::ifstream stream("packed.7z", std::ios::binary);
    std::string bytes{std::istreambuf_iterator(stream), {}};
    fs::remove("packed.7z");
    return bytes;
}
}

TEST_F(ResourceDownloadTest, ClothesComeInAnArchiveThatHoldsWhatItLikes)
{
    const std::string robe = "Mod/Object/Avatar/Robe.idx", hat = "Mod/Object/Avatar/Mesh/Hat.msh";
    Folder.Write("served/" + robe, "a robe");
    Folder.Write("served/" + hat, std::string(100'000, 'h'));
    Serve();
    // Only the robe and the hat are offered by the server's folder, and each comes with a rival:
    // the hat first as a link to a system folder, the robe a second time with other content.
    // Whatever their order, the files in place must have the bytes that were served.
    const std::string bytes = Pack({{"../../evil", "x"},
                                    {"Localization/zh_cn/Lua/evil.lua", "x"},
                                    {"Mod/Object/Avatar/evil.msh", "x"},
                                    {hat, "/etc", AE_IFLNK},
                                    {"Mod/Object/Avatar/\xE8\xA2\x8D.msh", "x"},
                                    {robe, "a robe"},
                                    {robe, "another robe"},
                                    {hat, std::string(100'000, 'h')}});
    // Has the same length as the real robe, so only the content tells them apart.
    const std::string wrong = Pack({{robe, "a rope"}});
    // The patch is wrong, damaged or missing; then all of it comes.
    const std::string missing;
    for (const std::string& patch : {wrong, bytes.substr(0, bytes.size() / 2), std::string("no archive"), missing})
    {
        Server.Put("Packed/RPatch.7z", patch);
        if (patch == missing)
        {
            Server.On("Packed/RPatch.7z",
                      [](const auto& request) { request.Send("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"); });
        }
        Server.Put("Packed/RPack.7z", bytes);
        // Each round starts without what the one before had fetched, so each patch is tried from
        // the same state.
        for (const char* folder : {"DLTEMP", "Mod", "Packed"})
        {
            fs::remove_all(folder);
        }
        WritePackVersion(".");
        StartGame();
        TurnUntil([this] { return !Downloads().IsRolePackReady(); });
        // This test has one list of ends for all rounds, so it is emptied before each download.
        Ends.clear();
        Downloads().DownloadRolePack(*this);
        TurnUntil([this] { return !Ends.empty(); });
        EXPECT_EQ(Ends, std::vector{true});
        ExpectSame(robe);
        ExpectSame(hat);
        EXPECT_FALSE(fs::exists("Localization") || fs::exists("../../evil") ||
                     fs::exists("Mod/Object/Avatar/evil.msh"));
    }
    EXPECT_GT(Unpackings, 0);
}

TEST_F(ResourceDownloadTest, ClothesThatComeTooLateWaitForTheNextStart)
{
    const std::string robe = "Mod/Object/Avatar/Robe.idx";
    Folder.Write("served/" + robe, "a robe");
    Folder.Write(robe, "an old robe");
    // Gives the robe on the disk another digest than the server does, so that it is outdated.
    Folder.Write("Packed/RVN.txt", "<vnFileLst Vn=\"1.0.0\"><Dir Name=\"\"><Dir Name=\"Avatar\"><Dir Name=\"Mod\">"
                                   "<Dir Name=\"Object\"><Dir Name=\"Avatar\"><File Name=\"Robe.idx\" MD5=\"1\"/></Dir>"
                                   "</Dir></Dir></Dir></Dir></vnFileLst>");
    Serve();
    StartGame();
    // From here on the clothes are in use, so a new robe may be fetched but must not replace the
    // old one during this game.
    Downloads().UseRolePack();
    Downloads().DownloadRolePack(*this);
    TurnUntil([this] { return !Ends.empty(); });
    // The download counts as whole although the new robe is not in its place yet.
    EXPECT_EQ(Ends, std::vector{true});
    EXPECT_EQ(Read(robe), "an old robe");
    StartGame();
    // No turn has been made since the start, so setting up the manager is what puts the waiting
    // robe in place.
    ExpectSame(robe);
    TurnUntil([this] { return Server.CountRequests("Packed/RVN.txt") == 2; });
    EXPECT_TRUE(Downloads().IsRolePackReady());
}
