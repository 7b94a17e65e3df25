/*
 * Checks how loosely written names are matched to real files, which names are refused, and where
 * new files are placed. Each test fills a GameFolder and then asks Files by name. Relative paths
 * also go straight to std::filesystem, so the tests rely on that folder being the current
 * directory.
 */
#include "platform/Files.h"
#include "tests/GameFolder.h"

#include <fstream>
#include <gtest/gtest.h>

TEST(Files, FindsANameHoweverItIsWritten)
{
    GameFolder folder;
    folder.Write("Text/Quest/Main.txt", "quest");
    const char* names[] = {
        "Text/Quest/Main.txt",     "text\\QUEST\\main.TXT", "/Text//Quest\\\\Main.txt",
        "./Text/./Quest/Main.txt", "Text/Quest/Main.txt  ", "Text /Quest/Main.txt",
    };
    for (const char* name : names)
    {
        EXPECT_EQ(Files::ReadText(name), "quest") << name;
    }
    EXPECT_EQ(Files::Find("text/quest/main.txt"), "./Text/Quest/Main.txt");
}

TEST(Files, NoticesWhatChangesInAFolder)
{
    GameFolder folder;
    folder.Write("Text/a.txt", "text");
    // An hour back, so that the first rename surely changes the folder's time, while the second
    // may leave it the same.
    std::filesystem::last_write_time("Text", std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    EXPECT_TRUE(Files::Find("text/A.TXT"));
    std::filesystem::rename("Text/a.txt", "Text/b.txt");
    EXPECT_FALSE(Files::Find("text/A.TXT"));
    EXPECT_TRUE(Files::Find("text/B.TXT"));
    std::filesystem::rename("Text/b.txt", "Text/c.txt"); // within the same tick of the disk's clock
    EXPECT_TRUE(Files::Find("text/C.TXT"));
}

TEST(Files, OpensNothingElse)
{
    GameFolder folder;
    folder.Write("Text/a.txt", "a");
    folder.Write("huge.txt", "");
    // Two to the 40th bytes; Read is expected to refuse this instead of loading it.
    std::filesystem::resize_file("huge.txt", uintmax_t(1) << 40);
    // The last name has 11 characters: ten of a valid path and a zero byte, at which a C string
    // would end and match.
    const std::string_view names[] = {
        "huge.txt",
        "",
        "/",
        "Text",
        "missing.txt",
        "Text/missing.txt",
        "Text/a.txt/b",
        "../a.txt",
        "Text/../Text/a.txt",
        "Text\\..\\Text\\a.txt",
        "Text/.. /Text/a.txt",
        {"Text/a.txt\0", 11},
    };
    for (std::string_view name : names)
    {
        EXPECT_FALSE(Files::Read(name)) << name;
    }
    EXPECT_FALSE(Files::PlaceFor("../a.txt"));
    EXPECT_FALSE(Files::PlaceFor("Text"));
    EXPECT_FALSE(Files::PlaceFor("Text/a.txt/b"));
    std::string deep = "b";
    for (int i = 0; i < 500; ++i)
    {
        deep.insert(0, "a/");
    }
    EXPECT_FALSE(Files::PlaceFor(deep));
}

TEST(Files, ANewFileGoesWhereItsFolderIs)
{
    GameFolder folder;
    folder.Write("Log/Old.log", "");
    EXPECT_EQ(Files::PlaceFor("log\\New.log"), "./Log/New.log");
    EXPECT_EQ(Files::PlaceFor("log/old.LOG"), "./Log/Old.log");
    // An ofstream makes no folders, so PlaceFor must have made Save/Deep before the file is
    // opened.
    std::ofstream(*Files::PlaceFor("Save/Deep/a.txt")) << "saved";
    EXPECT_EQ(Files::ReadText("save/deep/a.txt"), "saved");
}
