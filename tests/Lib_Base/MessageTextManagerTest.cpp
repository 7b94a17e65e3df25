/*
 * Writes text tables in both formats, loads them and looks up keys. Load returns the answer
 * together with the log, so a test can ask for a load that is complete and silent. The manager is
 * a singleton, and each Load starts it anew.
 */
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"
#include "practice/folder/Content.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
std::string Utf16(std::u16string_view text)
{
    // The bytes as they lie in memory, two for each unit; an emoji has two units.
    return {reinterpret_cast<const char*>(text.data()), text.size() * 2};
}

class MessageTextManagerTest : public testing::Test
{
protected:
    static std::u16string Get(std::string_view key) { return MessageTextManager::Instance().GetMessage(key); }

    // What the load answers and writes to the log.
    static std::pair<bool, std::string> Load()
    {
        testing::internal::CaptureStderr();
        // Drops the texts of the load before, which could otherwise hide a key that this one fails
        // to read.
        MessageTextManager::Destroy();
        bool whole = MessageTextManager::BeginAnew().LoadAll("L");
        return {whole, testing::internal::GetCapturedStderr()};
    }

    // What Load returns when everything was read: true and an empty log.
    static constexpr auto Whole = [] { return std::pair(true, std::string()); };

    GameFolder Folder;
};
}

TEST_F(MessageTextManagerTest, TheXmlTableHoldsOverTheLines)
{
    // Lines may end in either way, or not at all at the end of the file. Of three fields the last
    // two count, so y is the key and z the text.
    Folder.Write("L/Text/Message.dat", Utf16(u"\xFEFFHour\t时\r\nBoth\told\r\nx\ty\tz\n\r\nLast\t😀"));
    // Hour has no string here, so it keeps the text of the line and just gains a chat type. The
    // entry without a name is passed over, without a complaint in the log.
    Folder.Write("L/Text/Message.xml",
                 "<a><b name='Both' string='新' ViewingArea='0' ChatType='260'/>"
                 "<b name='Hour' ChatType='2'/><b string='no name'/><c name='Xml' string='&amp;'/></a>");
    EXPECT_EQ(Load(), Whole());
    MessageTextManager& texts = MessageTextManager::Instance();
    EXPECT_EQ(Get("Hour"), u"时");
    EXPECT_EQ(Get("Both"), u"新");
    EXPECT_EQ(Get("y"), u"z");
    EXPECT_EQ(Get("Last"), u"😀");
    EXPECT_EQ(Get("Xml"), u"&");
    EXPECT_EQ(texts.GetViewingArea("Both"), 0);
    // Just the low byte is kept: 260 - 256 = 4.
    EXPECT_EQ(texts.GetChatType("Both"), 4);
    EXPECT_EQ(texts.GetChatType("Hour"), 2);
    EXPECT_NE(texts.GetViewingArea("Hour"), 0) << "it does not say that nobody may read it";
}

TEST_F(MessageTextManagerTest, TheTablesReplaceTheGamesOwnTexts)
{
    MessageTextManager::BeginAnew();
    EXPECT_EQ(Get("Cancel"), u"Cancel");
    EXPECT_EQ(Get("Ok"), u"OK");
    Folder.Write("L/Text/Message.dat", Utf16(u"Ok\t好"));
    Folder.Write("L/Text/Message.xml", "<a/>");
    EXPECT_EQ(Load(), Whole());
    // The table has no Cancel, so the built-in text stays.
    EXPECT_EQ(Get("Cancel"), u"Cancel");
    EXPECT_EQ(Get("Ok"), u"好");
    testing::internal::CaptureStderr();
    EXPECT_EQ(Get("None"), u"");
    // Asked twice, but reported once.
    EXPECT_EQ(Get("None"), u"");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "GetMessage()WStringNull:None\n");
}

TEST_F(MessageTextManagerTest, ReadsEachEncoding)
{
    Folder.Write("L/Text/Message.xml", "<a/>");
    // UTF-16 with and without its mark, and UTF-8 with one.
    for (const std::string& content :
         {Utf16(u"\xFEFFkey\t中\r\n"), Utf16(u"key\t中\r\n"), std::string("\xEF\xBB\xBFkey\t中\r\n")})
    {
        Folder.Write("L/Text/Message.dat", content);
        EXPECT_EQ(Load(), Whole());
        EXPECT_EQ(Get("key"), u"中");
    }
}

TEST_F(MessageTextManagerTest, KeepsWhatIsWholeOfDamagedFiles)
{
    const auto [missing, missingLog] = Load();
    EXPECT_FALSE(missing);
    EXPECT_EQ(missingLog, "L/Text/Message.dat cannot be read\nXML Load Failed L/Text/Message.xml\n");

    // The line without a key makes the load answer false, yet the line after it is still read.
    Folder.Write("L/Text/Message.dat", Utf16(u"no key\r\nA\tfirst"));
    Folder.Write("L/Text/Message.xml", "<a/>");
    EXPECT_EQ(Load(), std::pair(false, std::string("L/Text/Message.dat has lines without a key\n")));
    EXPECT_EQ(Get("A"), u"first");

    const std::string lines = Utf16(u"\xFEFF"
                                    u"A\tfirst\r\nB\tsecond\r\n");
    const std::string xml = "<a><b name='C' string='third'/><b name='A' string='new'/></a>";
    // Both files are cut at the same size. The XML table lacks at least its last character each
    // time, so no load is complete.
    for (size_t size = 0; size < xml.size(); ++size)
    {
        Folder.Write("L/Text/Message.dat", lines.substr(0, size));
        Folder.Write("L/Text/Message.xml", xml.substr(0, size));
        EXPECT_FALSE(Load().first);
        // From 19 bytes on, the first line is there up to half of its line end. A reads "first"
        // until the XML table has got as far as its own A.
        if (size > lines.find('\n'))
        {
            EXPECT_TRUE(Get("A") == u"first" || Get("A") == u"new") << size;
        }
        // From 30 bytes on, the entry of C is there except for its closing bracket, and must
        // already count.
        if (size > xml.find("/>"))
        {
            EXPECT_EQ(Get("C"), u"third") << size;
        }
    }
}

TEST_F(MessageTextManagerTest, ReadsThePracticeWorld)
{
    CopyContent(TEST_FOLDER "/../practice/localization/Text", "L/Text");
    EXPECT_EQ(Load(), Whole());
    // LineIDNum, for one, is what the window title is made from.
    for (const char* key : {"Hour", "Minute", "Second", "LineIDNum", "DisconnectServer", "ExitGame", "Ok"})
    {
        EXPECT_NE(Get(key), u"") << key;
    }
}
