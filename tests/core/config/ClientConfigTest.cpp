/*
 * Writes config.ini and patch.vn into a game folder, lets ClientConfig read them with Reload, and
 * compares what its getters give. Good files, other keys and code pages, and broken or absent
 * files have their turn. Captured stderr shows that each failure is reported by one line, also
 * when settings cannot be written.
 */
#include "core/config/ClientConfig.h"
#include "platform/Text.h"
#include "tests/GameFolder.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace
{
// Builds a patch file's text by adding the key's letters to the version's, beginning the key again
// when it ends. With the key "!" (33), each '7' (55) becomes 'X' (88), so "77" gives "XX". An
// empty key would divide by zero.
std::string Scrambled(std::string version, std::string_view key = ClientConfig::DefaultPatchKey)
{
    for (size_t i = 0; i < version.size(); ++i)
    {
        version[i] = char(version[i] + key[i % key.size()]);
    }
    return version;
}

size_t CountLines(const std::string& text)
{
    return size_t(std::ranges::count(text, '\n'));
}
}

TEST(ClientConfig, ReadsItsFiles)
{
    GameFolder folder;
    folder.Write("config.ini",
                 "[SYSTEM]\r\nLocals=en_us\r\nWINDOW=1\r\nSHADOW=3\r\n[SERVER]\r\nIP=10.0.0.7 ; home\r\nPORT=5000\r\n");
    // Sixteen scrambled digits and a plain one behind them, which must not count. The zeros in
    // front do not make the number octal.
    folder.Write("patch.vn", Scrambled("0000000000001234") + "5");
    ClientConfig config;
    config.Reload();
    EXPECT_EQ(config.GetUserSettingsPath(), "./Localization/en_us/Settings/User/");
    EXPECT_EQ(config.GetServerIP(), "10.0.0.7");
    EXPECT_EQ(config.GetServerPort(), 5000);
    EXPECT_EQ(config.GetPatchVersion(), 1234);
    EXPECT_EQ(config.GetDisplay().Window, 1);
    EXPECT_EQ(config.GetDisplay().Shadow, 3);
    EXPECT_EQ(config.GetDisplay().Sound, 0); // not named
}

TEST(ClientConfig, TheKeysAndTheCodePageAreSettings)
{
    GameFolder folder;
    // In Big5 the two bytes A4 A4 are the single character 中, so the account key has a length of
    // 1.
    folder.Write("config.ini", "[SYSTEM]\nCODEPAGE=BIG5\nPATCHKEY=!\n[SERVER]\nACCOUNTKEY=\xA4\xA4\n");
    folder.Write("patch.vn", Scrambled("77", "!"));
    ClientConfig config;
    config.Reload();
    EXPECT_EQ(config.GetPatchVersion(), 77);
    EXPECT_EQ(config.GetAccountKey().size(), 1u);
    EXPECT_EQ(AnsiToWide("\xA4\xA4"), u"中");
    // An unknown name must leave the code page as it was, which the conversion back to Big5 on the
    // next line proves.
    EXPECT_FALSE(SetSystemCodePage("no such code page"));
    EXPECT_EQ(WideToAnsi(u"中"), "\xA4\xA4");
}

TEST(ClientConfig, BrokenFilesGiveTheDefaultsAndALineEach)
{
    // The empty text stands for files that are absent. The last one ends at its zero byte, so only
    // FF FE is written.
    constexpr const char* broken[] = {"", "[SYSTEM", "[SYSTEM]\nLocals=\n[SERVER]\nIP=\n", "\xff\xfe\0\x01"};
    for (const char* content : broken)
    {
        GameFolder folder;
        if (*content)
        {
            folder.Write("config.ini", content);
            folder.Write("patch.vn", content);
        }
        ClientConfig config;
        testing::internal::CaptureStderr();
        config.Reload();
        // One line for config.ini and one for patch.vn.
        EXPECT_EQ(CountLines(testing::internal::GetCapturedStderr()), 2) << content;
        EXPECT_EQ(config.GetLocalizationPath(), "./Localization/zh_cn/");
        EXPECT_EQ(config.GetServerIP(), "");
        EXPECT_EQ(config.GetServerPort(), 0);
        EXPECT_EQ(config.GetPatchVersion(), 0);
        EXPECT_EQ(config.GetDisplay().Window, 0);
    }
}

TEST(ClientConfig, SettingsThatCannotBeWrittenHaveTheirLine)
{
    GameFolder folder;
    // A file in the folder's place makes each path through it fail, while its neighbour
    // Settings/Sound.dat can be written without a word.
    folder.Write("Settings/User", "a file where their folder should be");
    testing::internal::CaptureStderr();
    WriteSettings("Settings/Sound.dat", {});
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    testing::internal::CaptureStderr();
    WriteSettings("Settings/User/Sound.dat", {});
    EXPECT_EQ(CountLines(testing::internal::GetCapturedStderr()), 1u);
}
