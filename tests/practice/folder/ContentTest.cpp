/*
 * Checks how a game folder is brought back to what it should be. The first test spoils the copy or
 * alters the original, copies again and compares the two. The second renews a world twice and in
 * between adds files, damages a layout and edits the settings, to see what is kept.
 */
#include "Lib_Base/Inc/Ini.h"
#include "platform/Files.h"
#include "practice/folder/Content.h"
#include "practice/folder/World.h"
#include "tests/GameFolder.h"

#include <functional>
#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace
{
// As somebody does who writes into it at another time.
void Change(const fs::path& file, std::string_view content, int seconds)
{
    // The time is read first, as writing sets a new one. The file ends up at its old time plus the
    // seconds: 0 hides the change from whoever looks at the time, and -60 makes the file a minute
    // older.
    const fs::file_time_type time = fs::last_write_time(file);
    WriteContent(file, content);
    fs::last_write_time(file, time + std::chrono::seconds(seconds));
}
}

TEST(PracticeContent, ACopyFollowsItsOriginalWhoeverHasChangedEither)
{
    GameFolder folder;
    folder.Write("project/UI/Bag.xml", "first");
    folder.Write("elsewhere/Bag.xml", "somebody's");
    CopyContent("project", "game");
    // These run in a row on the same folders. The first two change the original, which is then 59
    // seconds older than at the start and says "older"; the others spoil the copy.
    const std::function<void()> changes[] = {
        [] { Change("project/UI/Bag.xml", "later", 1); },
        [] { Change("project/UI/Bag.xml", "older", -60); },
        [] { Change("game/UI/Bag.xml", "wrong", 1); },
        [] { Change("game/UI/Bag.xml", "cut", 0); },
        [] { fs::remove_all("game/UI"); },
        [] { fs::remove("game/UI/Bag.xml"), fs::create_symlink("../../elsewhere/Bag.xml", "game/UI/Bag.xml"); },
        [] { fs::remove_all("game/UI"), fs::create_symlink("../elsewhere", "game/UI"); },
        [] { fs::remove_all("game/UI"), WriteContent("game/UI", "a file where a folder is now"); },
        [] { fs::remove("game/UI/Bag.xml"), WriteContent("game/UI/Bag.xml/Old.xml", "the other way round"); },
    };
    for (const auto& change : changes)
    {
        change();
        CopyContent("project", "game");
        EXPECT_EQ(Files::ReadText("game/UI/Bag.xml"), Files::ReadText("project/UI/Bag.xml"));
    }
    // Two of the changes put links to this file or its folder in the copy's place. Copying must
    // replace the links and not write through them.
    EXPECT_EQ(Files::ReadText("elsewhere/Bag.xml"), "somebody's");
    // "saved" is as long as "older" and gets the same time. "cut" had the same time too but was
    // shorter, and had to be replaced.
    Change("game/UI/Bag.xml", "saved", 0); // nobody can tell it from the copy, and so sees whether there is a new one
    CopyContent("project", "game");
    EXPECT_EQ(Files::ReadText("game/UI/Bag.xml"), "saved");
}

TEST(PracticeContent, OnlySettingsAndReportsOutliveAStart)
{
    GameFolder folder;
    RenewWorld(".", 1);
    const std::string layouts = "Localization/zh_cn/UI/XML/", bag = layouts + "Bag.xml";
    const std::string content = Files::ReadText(bag).value_or("");
    EXPECT_NE(content, "");
    const char* const stay[] = {"Localization/zh_cn/Settings/User/Sound.dat", "Log/sys.log", "Dump/Error.log"};
    const std::string go[] = {layouts + "Old.xml", "Mod/Scene/Shore/Shore.map", "DLTEMP/Shore/part", "old.fx"};
    for (const std::string file : stay)
    {
        folder.Write(file, "kept");
    }
    for (const std::string& file : go)
    {
        folder.Write(file, "gone");
    }
    folder.Write(bag, "damaged");
    std::string settings = Files::ReadText("config.ini").value_or("");
    // Puts another setting in the place of the seven characters of SOUND=1, so one is gone and one
    // is new. If the text were not there, replace would throw.
    folder.Write("config.ini", settings.replace(settings.find("SOUND=1"), 7, "SCREENWIDTH=1280"));

    RenewWorld(".", 2);
    EXPECT_EQ(Files::ReadText(bag), content);
    for (const char* file : stay)
    {
        EXPECT_EQ(Files::ReadText(file), "kept") << file;
    }
    for (const std::string& file : go)
    {
        EXPECT_FALSE(fs::exists(file)) << file;
    }
    // The folders left empty go as well, not just the file in them.
    EXPECT_FALSE(fs::exists("DLTEMP"));
    const sbase::CIni ini("config.ini", false);
    EXPECT_EQ(ini.GetInt("SYSTEM", "SCREENWIDTH"), 1280);
    EXPECT_EQ(ini.GetInt("SYSTEM", "SOUND"), 0);
    // The port follows the second call, while the edits above are kept.
    EXPECT_EQ(ini.GetInt("SERVER", "PORT"), 2);
}
