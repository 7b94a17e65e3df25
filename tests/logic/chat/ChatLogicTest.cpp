/*
 * Checks how chat lines are read, sent, refused, kept and filtered, and how the data behind their
 * links is fetched. MakeRecord, Hear and TellLinks play the server, Say and Ask the player. The
 * listener methods and link callbacks append to Told, so that a course of events can be compared
 * as one text. Taking what was told or sent also empties it, so a check sees what has come since
 * the last one.
 */
#include "Lib_Base/Inc/Format.h"
#include "logic/chat/ChatLogic.h"
#include "logic/social/RelationManager.h"
#include "platform/Text.h"
#include "tests/logic/AskedServer.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/RawRecord.h"
#include "tests/records/TellGame.h"

#include <cstring>

namespace
{
using Refusal = ChatLogic::Refusal;

// A hero without a team or a guild, who has blocked Bao.
class ChatLogicTest : public ObjectsTest, protected IChatUIEvent
{
protected:
    ChatLogicTest()
    {
        Objects.GetMainPlayer().SetRole({.Name = u"Hero"});
        RelationManager::BeginAnew().SetUp();
        TellGame(RelationList{.Relations = {{.Kind = RelationKind::Blocked, .Name = u"Bao"}}});
        Chat.SetUp();
        Chat.AddListener(this);
    }
    ~ChatLogicTest() override
    {
        // The chat goes while Told still lives, since the callbacks that Ask hands over write
        // there.
        ChatLogic::Destroy();
        RelationManager::Destroy();
    }

    // Lays out a line by hand: id at byte 4, channel at 20, time at 22, size of the fields at 30,
    // and the fields from 32 on. They stand in the order target, speaker, text, links, and a short
    // list leaves out the last ones.
    static std::vector<std::byte> MakeRecord(uint32_t id, ChatChannel channel, const std::vector<ChatField>& fields)
    {
        const auto area = WriteChatFields(fields);
        RawRecord record(ChatMessage::Identifier);
        record.At(4).Write(id);
        record.At(20).Write(channel);
        record.At(22).Write(int64_t(7));
        record.At(30).Write(uint16_t(area.size()));
        record.At(32).WriteBytes(area);
        const auto bytes = record.Finish();
        return {bytes.begin(), bytes.end()};
    }
    static void Hear(uint32_t id, ChatChannel channel, std::u16string_view speaker, std::u16string_view text)
    {
        Send(MakeRecord(id, channel, {ToChatField(u""), ToChatField(speaker), ToChatField(text), {}}));
    }
    Refusal Say(ChatChannel channel, const std::u16string& text, const std::u16string& target = u"")
    {
        return Chat.Send({.Channel = channel, .Text = text, .Target = target});
    }
    static void TellLinks(uint32_t line, const std::vector<ChatField>& links)
    {
        TellGame(ChatLinkData{int32_t(line), !links.empty(), links});
    }
    // What a link leads to goes into the text: its size, or "-".
    void Ask(int32_t line, size_t link)
    {
        // The callback may run at once or when an answer arrives, and gets null if there is no
        // data.
        Chat.RequestLink(line, link,
                         [this](const ChatField* data)
                         { Told += data ? Format(u"%u ", unsigned(data->size())) : u"- "; });
    }
    std::u16string TakeTold() { return std::exchange(Told, {}); }

    void OnChatRecord(const ChatRecord& line) override
    {
        Told += line.Speaker + u">" + line.Target + u":" + line.Text + u" ";
        LastId = line.Id;
    }
    void OnChatResult(const ChatResult& result) override { Told += Format(u"%u/%u ", result.Given, result.Value); }

    AskedServer Server;
    ChatLogic& Chat = ChatLogic::BeginAnew();
    std::u16string Told;
    int32_t LastId = 0;
};
}

TEST_F(ChatLogicTest, ALineOfOthersIsReadAsFarAsItIsWhole)
{
    // A text may have 159 characters and a name 31; with one more, the field reads as empty.
    const std::u16string longest(159, u'x');
    const ChatField none = ToChatField(u""), lin = ToChatField(u"Lin"), link(12);
    // 320 bytes of 'a' without an end are 160 characters of 0x6161, of which 159 are read. Control
    // characters vanish from names and texts, but the mark | from names alone, as texts use it in
    // links such as {[Sword]|c2}.
    const struct
    {
        const char* Name;
        std::vector<ChatField> Fields;
        std::u16string Expected;
        size_t Links;
    } cases[] = {
        {"whole",
         {ToChatField(u"Hero"), lin, ToChatField(u"Hi"), WriteChatFields(std::array{link, link})},
         u"Lin>Hero:Hi ",
         2},
        {"without links", {none, lin, ToChatField(u"Hi")}, u"Lin>:Hi ", 0},
        {"without a text", {none, lin}, u"Lin>: ", 0},
        {"longest",
         {none, ToChatField(std::u16string(31, u'n')), ToChatField(longest), {}},
         std::u16string(31, u'n') + u">:" + longest + u" ",
         0},
        {"too long", {none, ToChatField(std::u16string(32, u'n')), ToChatField(longest + u"x"), {}}, u">: ", 0},
        {"no end of the text",
         {none, lin, ChatField(320, std::byte('a')), {}},
         u"Lin>:" + std::u16string(159, u'\u6161') + u" ",
         0},
        {"controls", {none, ToChatField(u"L\ni\x85n\x7F"), ToChatField(u"a\r\nb\tc\x1B"), {}}, u"Lin>:abc ", 0},
        {"marks in a name", {none, ToChatField(u"{Lin|&}"), ToChatField(u"{a|&}"), {}}, u"{Lin&}>:{a|&} ", 0},
        {"half a link", {none, lin, none, {std::byte(2), {}, {}, {}, std::byte(9), {}}}, u"Lin>: ", 1},
    };
    for (const auto& c : cases)
    {
        Send(MakeRecord(5, ChatChannel::Local, c.Fields));
        EXPECT_EQ(WideToUtf8(TakeTold()), WideToUtf8(c.Expected)) << c.Name;
        EXPECT_EQ(Chat.GetRecords(AllChannels).back()->Links.size(), c.Links) << c.Name;
    }
    std::vector<std::byte> record = MakeRecord(5, ChatChannel::Local, cases[0].Fields);
    while (record.size() > NetMessage::HeaderSize)
    {
        record.pop_back();
        // The first two bytes hold the record's size. They are kept true, so that the fields are
        // what is cut and not the record as a whole.
        const auto size = uint16_t(record.size());
        std::memcpy(record.data(), &size, sizeof size);
        Send(record);
        const std::u16string told = TakeTold(); // without the fields that are cut
        // A cut field counts as missing, and so do those behind it: half of Hero gives no name at
        // all. The full line stays while the cut goes through the links.
        EXPECT_TRUE(told.empty() || told == u">: " || told == u">Hero: " || told == u"Lin>Hero: " ||
                    told == u"Lin>Hero:Hi ")
            << record.size();
    }
}

TEST_F(ChatLogicTest, ALineLeavesAsTheServerReadsIt)
{
    // The third link is as short as the first, yet it stays behind too: links are sent up to the
    // first that does not fit.
    const ChatField place(12), full(1010);
    EXPECT_EQ(
        Chat.Send({.Channel = ChatChannel::Whisper, .Text = u"Hi", .Target = u"Lin", .Links = {place, full, place}}),
        Refusal::None);
    const auto sent = Server.TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    // A sent line has the layout of a heard one, with 0 as its id and the hero as its speaker.
    std::vector<std::byte> expected =
        MakeRecord(0, ChatChannel::Whisper,
                   {ToChatField(u"Lin"), ToChatField(u"Hero"), ToChatField(u"Hi"), WriteChatFields(std::array{place})});
    const int64_t time = 1'000'000'000;
    // Copied as bytes, since offset 22 need not be aligned for an int64_t.
    std::memcpy(&expected[22], &time, sizeof time);
    EXPECT_EQ(sent[0], expected); // links that have no room stay behind
}

TEST_F(ChatLogicTest, ALineThatIsRefusedStaysHere)
{
    using enum ChatChannel;
    // The rows are one course of time. A line after 499 is too soon, but 1 more makes 500 since
    // the first, so being too soon does not start the pause again. A refused name does: the first
    // camp line comes 1499 after the last line that was sent, but 499 after that name, and is too
    // soon.
    const struct
    {
        const char* Name;
        uint32_t Wait;
        ChatChannel Channel;
        std::u16string Text, Target;
        Refusal Expected;
        // Without a team or a guild, the line is not refused and starts the pause, but the
        // listener gets a result such as 205/0 and nothing is sent.
        std::u16string Told;
        size_t Sent;
    } cases[] = {
        {"first", 0, Local, u"a", u"", Refusal::None, u"", 1},
        {"too soon", 499, Local, u"a", u"", Refusal::TooSoon, u"", 0},
        {"half a second after the first", 1, Local, u"a", u"", Refusal::None, u"", 1},
        {"no team", 500, Team, u"a", u"", Refusal::None, u"205/0 ", 0},
        {"that counts", 499, Local, u"a", u"", Refusal::TooSoon, u"", 0},
        {"no guild", 500, Guild, u"a", u"", Refusal::None, u"203/0 ", 0},
        {"to himself", 500, Whisper, u"a", u"Hero", Refusal::TargetIsSelf, u"", 0},
        {"to himself in a private talk", 500, Private, u"a", u"Hero", Refusal::TargetIsSelf, u"", 0},
        {"to a blocked player", 500, Whisper, u"a", u"Bao", Refusal::TargetIsBlocked, u"", 0},
        {"to all, with a name", 500, Local, u"a", u"Hero", Refusal::None, u"", 1},
        {"longest", 500, Local, std::u16string(159, u'a'), u"", Refusal::None, u"", 1},
        {"too long", 500, Local, std::u16string(160, u'a'), u"", Refusal::TooLong, u"", 0},
        {"a name that nobody has", 500, Whisper, u"a", std::u16string(32, u'n'), Refusal::NameTooLong, u"", 0},
        {"camp, too soon", 499, Camp, u"a", u"", Refusal::TooSoon, u"", 0},
        {"its pause has begun", 5000, Camp, u"a", u"", Refusal::CampTooSoon, u"", 0},
        {"camp", 6000, Camp, u"a", u"", Refusal::None, u"", 1},
    };
    for (const auto& c : cases)
    {
        Clock::Advance(c.Wait);
        EXPECT_EQ(Say(c.Channel, c.Text, c.Target), c.Expected) << c.Name;
        EXPECT_EQ(TakeTold(), c.Told) << c.Name;
        EXPECT_EQ(Server.TakeSent().size(), c.Sent) << c.Name;
    }
}

TEST_F(ChatLogicTest, TheLatestLinesAreKept)
{
    const auto getIds = [&]
    {
        const auto lines = Chat.GetRecords(AllChannels);
        return std::pair(lines.front()->Id, lines.back()->Id);
    };
    for (uint32_t id = 1; id <= 1002; ++id)
    {
        Hear(id, ChatChannel::Local, u"Lin", u"a");
    }
    // Of 1002 lines the first has gone, which leaves 1001.
    EXPECT_EQ(getIds(), std::pair(2, 1002));
    for (uint32_t id = 1; id <= 52; ++id)
    {
        Hear(id, ChatChannel::Private, u"Mei", u"a");
    }
    EXPECT_EQ(getIds(), std::pair(2, 1002)); // private ones stand elsewhere
    EXPECT_EQ(Chat.GetPrivateList(u"Mei").size(), 51u);
    EXPECT_EQ(Chat.GetPrivateList(u"Mei").front().Id, 2);
    EXPECT_TRUE(Chat.GetPrivateList(u"Lin").empty());

    for (int i = 0; i < 32'770; ++i) // numbers of the game's own lines never meet those of the server
    {
        Chat.AddSystemMessage(u"a");
        // The loop goes beyond the 32'767 that a signed 16-bit number can hold, so a wrap to
        // positive numbers would show.
        ASSERT_LT(LastId, 0);
    }
}

TEST_F(ChatLogicTest, ThePlayerHearsWhatHeWants)
{
    Chat.SetChannelFilter(0x01);
    const auto sent = Server.TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0], (std::vector<std::byte>{std::byte(6), {}, std::byte(0x41), std::byte(0x51), std::byte(1), {}}));
    const auto hearAll = [&]
    {
        for (int channel = 1; channel <= 14; ++channel)
        {
            // The text is the channel's number, so Told lists the channels that came through.
            Hear(uint32_t(channel), ChatChannel(channel), u"", Format(u"%d", channel));
        }
        Chat.AddSystemMessage(u"own");
        return TakeTold();
    };
    // This filter lets through more than channel 1: 7 and 10 to 14 come with it. With 0 they are
    // silent too.
    EXPECT_EQ(hearAll(), u">:1 >:7 >:10 >:11 >:12 >:13 >:14 >:own ");
    Chat.SetChannelFilter(0);
    EXPECT_EQ(hearAll(), u">:own ");
}

TEST_F(ChatLogicTest, ALinkIsAskedForWhenItIsNeeded)
{
    Hear(1, ChatChannel::Local, u"Lin", u"{[Sword]|c2}{[Bow]|c2}");
    Send(MakeRecord(2, ChatChannel::Local, {{}, {}, {}, WriteChatFields(std::array{ChatField(4)})}));
    Hear(3, ChatChannel::Private, u"Lin", u"{[Sword]|c2}");
    Chat.AddSystemMessage(u"{[Sword]|c2}");
    TakeTold();
    Ask(2, 0);
    for (const auto& [line, link] : {std::pair(2, 1), {3, 0}, {-1, 0}, {0, 0}, {9, 0}})
    {
        Ask(line, size_t(link)); // nobody could know
    }
    EXPECT_EQ(TakeTold(), u"4 - - - - - ");
    EXPECT_TRUE(Server.TakeSent().empty());

    Ask(1, 1);
    Ask(1, 2);
    EXPECT_EQ(Server.TakeSent().size(), 2u);
    EXPECT_EQ(TakeTold(), u"");
    // One answer serves both requests: link 1 has 6 bytes, and link 2 is past the end.
    TellLinks(1, {ChatField(5), ChatField(6)});
    EXPECT_EQ(TakeTold(), u"6 - ");
    // The first answer stays, so link 0 still has 5 bytes and is not asked for again.
    TellLinks(1, {ChatField(7)}); // too late
    Ask(1, 0);
    EXPECT_EQ(TakeTold(), u"5 ");
    EXPECT_TRUE(Server.TakeSent().empty());

    Hear(4, ChatChannel::Local, u"Lin", u"a");
    Hear(5, ChatChannel::Local, u"Lin", u"a");
    TakeTold();
    Ask(4, 0);
    TellLinks(4, {});
    EXPECT_EQ(TakeTold(), u"- "); // the server does not know either
    Ask(5, 0);
    Chat.Release();
    EXPECT_EQ(TakeTold(), u"- "); // nobody waits for a line that has gone
}
