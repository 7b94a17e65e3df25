/*
 * Checks founding, joining and leading guilds and alliances: who may do what, which obstacle is
 * told first, the exact bytes sent, and how incoming records change what is known. A test sets
 * rank, embassy, bag and known guilds, makes a wish through Guilds, Unions or GetGuild(), and
 * compares the text from Try, which is a message number, ">" with the number of the record sent,
 * or nothing. Wishes alone do not change membership here; that follows when the server's records
 * are told.
 */
#include "tests/logic/guild/GuildsTest.h"
#include "tests/records/RawRecord.h"
#include "tests/records/TellGame.h"

#include <cstring>

namespace
{
using ConsortiaManagerTest = GuildsTest;
using Words = ConsortiaWords::Kind;
}

TEST_F(ConsortiaManagerTest, WhoMayDoWhat)
{
    const struct
    {
        const char* Name;
        std::function<void()> Act;
        std::array<const char*, 4> Expected; // of somebody without a guild, a member, an elder and the master
    } cases[] = {
        {"invite", [&] { Guilds.InviteMember(u"Mei"); }, {"21", "25", ">24619", ">24619"}},
        {"take in", [&] { Guilds.AnswerApplication(MeiRole, true); }, {"", "", ">24622", ">24622"}},
        {"expel", [] { GetGuild().KickMember(LinRole); }, {"191", "191", ">24612", ">24612"}},
        {"expel himself", [] { GetGuild().KickMember(SelfRole); }, {"191", "191", "193", "193"}},
        {"expel a stranger", [] { GetGuild().KickMember(MeiRole); }, {"191", "191", "", ""}},
        {"appoint", [] { GetGuild().SetDuty(LinRole, Duty::ViceChairman); }, {"183", "181", "181", ">24615"}},
        {"appoint the master", [] { GetGuild().SetDuty(SelfRole, Duty::ViceChairman); }, {"183", "181", "183", "182"}},
        {"hand over", [] { GetGuild().ChangeChairman(LinRole); }, {"171", "171", "171", ">24614"}},
        {"hand over to himself", [] { GetGuild().ChangeChairman(SelfRole); }, {"171", "171", "171", "172"}},
        {"leave", [] { GetGuild().QuitConsortia(); }, {"", ">24612", ">24612", "192"}},
        {"write a notice", [] { GetGuild().SetNotice(u"x", Words::Notice); }, {"161", "161", ">24605", ">24605"}},
        {"declare", [] { GetGuild().SetNotice(u"x", Words::Declaration); }, {"161", "161", "161", ">24605"}},
        {"write for the alliance", [] { GetGuild().SetNotice(u"x", Words::UnionNotice); }, {"161", "161", "161", ""}},
        {"apply", [&] { Guilds.ApplyToJoin(Owls); }, {">24621", "41", "41", "41"}},
        {"found an alliance", [&] { Unions.CreateUnion(u"New", 7); }, {"51", "52", "52", ">24623"}},
        {"join an alliance", [&] { Unions.ApplyToUnion(Harbour); }, {"91", "91", "91", ">24624"}},
        {"answer an alliance", [&] { Unions.AnswerUnionInvitation(MeiRole, Harbour, true); }, {"", "", "", ">24627"}},
    };
    for (const auto& c : cases)
    {
        for (size_t duty = 0; duty < c.Expected.size(); ++duty)
        {
            // The column is cast to the rank, so the four expectations must stand in the order of
            // the Duty values, from none to the master.
            Belong(Duty(duty));
            TellEmbassy(2);
            // Filled again each time, because a wish that went through may hold things and would
            // make the next one fail for lack of them.
            Fill(Bag, {MakeItem(Charm), MakeItem(Fang, 3)});
            EXPECT_EQ(Try(c.Act), c.Expected[duty]) << c.Name << " " << duty;
        }
    }
}

// Each obstacle is taken away in its turn.
TEST_F(ConsortiaManagerTest, TheFirstObstacleIsTold)
{
    // The wishes below capture this name by reference, so a step changes it for all steps after
    // it.
    std::u16string name = u"ab\r\n";
    struct Step
    {
        std::function<void()> Change;
        const char* Expected;
    };
    // Level and guild are checked before the name, and the charm comes last. The level border is
    // 50: at 49 he hears 1, at 50 the next obstacle, which is the guild he still belongs to.
    const Step guild[] = {
        {[&] { Belong(Duty::Member), Fill(Bag, {MakeItem(Potion)}), Hero.SetRole({.Name = u"Hero", .Level = 49}); },
         "1"},
        {[&] { Hero.SetRole({.Name = u"Hero", .Level = 50}); }, "3"},
        {[&] { Belong(Duty::None); }, "4"},
        {[&] { name = u"cabin"; }, "5"},
        {[&] { name = u"Owls"; }, "6"},
        {[&] { name = u"Cats"; }, "2"},
        {[&] {
             Fill(Bag, {MakeItem(Potion), MakeItem(Charm)});
         },
         ">24618"},
        {[&] {}, "2"}, // the only charm is held until the server has answered
    };
    for (const Step& c : guild)
    {
        c.Change();
        EXPECT_EQ(Try([&] { Guilds.CreateConsortia(name, 7); }), c.Expected);
    }
    // Here the name is checked first, even for a man without a guild. Then come his guild, his
    // rank, an alliance he already has, the embassy and the three fangs.
    const Step alliance[] = {
        {[&] { name = u"ab\r\n"; }, "56"},
        {[&] { name = u"cabin"; }, "57"},
        {[&] { name = u"Harbour"; }, "58"},
        {[&] { name = u"Coast"; }, "51"},
        {[&] { Belong(Duty::ViceChairman); }, "52"},
        {[&] {
             // The third value is the guild that stands first in the alliance. Being named there
             // is enough for his guild to count as allied.
             Belong(Duty::Chairman), TellUnions({{802, u"Hill", Own}});
         },
         "55"},
        {[&] {
             // The third value here is the alliance of the guild, and 0 takes it out again. An
             // embassy of level 1 is still too low; the next step raises it to 2.
             TellGuilds({{Own, u"Cranes", 0}}), TellEmbassy(1);
         },
         "53"},
        {[&] { TellEmbassy(2); }, "54"},
        {[&] { Fill(Bag, {MakeItem(Fang, 3)}); }, ">24623"},
    };
    for (const Step& c : alliance)
    {
        c.Change();
        EXPECT_EQ(Try([&] { Unions.CreateUnion(name, 7); }), c.Expected);
    }
}

TEST_F(ConsortiaManagerTest, TheFirstGuildOfAnAllianceDecides)
{
    // Several answers are joined into one string below: "71202" is 71 for the invitation and 202
    // for leaving, and a wish without any effect adds nothing.
    const auto invite = [&](uint32_t guild) { return Try([&, guild] { Unions.InviteConsortia(guild); }); };
    const auto quit = [&] { return Try([&] { Unions.QuitUnion(); }); };
    Belong(Duty::Chairman);
    TellEmbassy(2);
    EXPECT_EQ(invite(Owls) + quit(), "71202");
    TellGuilds({{Own, u"Cranes", Harbour}});
    // His guild is in Harbour but not its first, so it may not invite, though it may leave.
    EXPECT_EQ(invite(Owls) + quit(), "72>24613");
    TellUnions({{802, u"Hill", Own}});
    // Gate is refused because it has an alliance, Owls can be invited, and for the unknown 999
    // nothing is heard or sent.
    EXPECT_EQ(invite(Gate) + invite(Owls) + invite(999), "73>24626");
    TellGuilds({{Owls, u"Owls", 802}});
    // Gate hears the same as before, so its own alliance is checked before the room that is left.
    // Guild 504 has none, and now that Owls has joined it is refused with 74.
    EXPECT_EQ(invite(Gate), "73");
    TellGuilds({{504, u"Late", 0}});
    EXPECT_EQ(invite(504), "74");
    // The first guild cannot leave while another is in the alliance, nor throw itself out. Once
    // Owls is gone, further down, the same wish is sent.
    EXPECT_EQ(quit(), "203");
    EXPECT_EQ(Try([&] { Unions.KickConsortia(Own); }), "203");
    EXPECT_EQ(Try([] { GetGuild().SetNotice(u"x", Words::UnionNotice); }), ">24605");
    EXPECT_EQ(Try([&] { Unions.KickConsortia(Gate); }), "201");
    EXPECT_EQ(Try([&] { Unions.KickConsortia(Owls); }), ">24613");
    TellGuilds({{Owls, u"Owls", 0}});
    EXPECT_EQ(quit(), ">24613");

    // The last guild leaves, and the alliance goes with it. Harbour, which it has nothing to do
    // with, stays.
    TellGame(UnionGuildLeft{.Union = 802, .Guild = Own});
    EXPECT_EQ(GetGuild().GetUnion(), 0u);
    EXPECT_FALSE(Unions.FindUnion(802)) << "nobody is left in it";
    EXPECT_TRUE(Unions.FindUnion(Harbour));
}

TEST_F(ConsortiaManagerTest, WishesLeaveAsTheServerReadsThem)
{
    const std::u16string longName(40, u'n');
    const auto expect = [&](const std::function<void()>& act, auto wish)
    {
        // Forgetting first makes the count below exact: one wish has to give one record, equal
        // byte for byte to the one written from the expected values.
        Forget();
        act();
        const auto sent = Server.TakeSent();
        ASSERT_EQ(sent.size(), 1u);
        EXPECT_EQ(sent[0], WriteRecord(std::move(wish)));
    };
    constexpr int16_t charm = 0; // where it lies
    expect([&] { Guilds.CreateConsortia(longName, 7); },
           ConsortiaFounding{.Founder = SelfRole, .Npc = 7, .Slot = charm, .Name = longName});
    expect([&] { Guilds.AnswerInvitation(MeiRole, Owls, true); },
           ConsortiaInvitationAnswer{
               .Inviter = MeiRole, .Invited = SelfRole, .Guild = Owls, .Given = ConsortiaResult::Invited});
    Belong(Duty::Chairman);
    expect([&] { Guilds.AnswerApplication(MeiRole, false); },
           ConsortiaApplicationAnswer{SelfRole, u"Hero", MeiRole, Own, ConsortiaResult::ApplicationRefused});
    const std::u16string longest(999, u'w');
    expect([&] { GetGuild().SetNotice(longest, Words::Notice); },
           WriteWordsRequest{{Own, SelfRole, Words::Notice, longest}});
    // 999 characters still go out whole; one more and he hears 164 instead.
    EXPECT_EQ(Try([&] { GetGuild().SetNotice(longest + u'w', Words::Notice); }), "164");
    TellUnions({{802, u"Hill", Own}});
    TellEmbassy(2);
    expect([&] { Unions.InviteConsortia(Owls); }, UnionInvitation{.Inviter = SelfRole, .Guild = Owls, .Union = 802});
}

// Whole guilds and members of a list that ends too early, the words that are there, and nothing of any other record.
TEST_F(ConsortiaManagerTest, RecordsThatAreCutShort)
{
    // Shortens a record and writes the new size into its first two bytes, so that the header
    // agrees with what is left and the handler itself has to notice the lack.
    const auto cut = [](std::vector<std::byte> record, size_t size)
    {
        record.resize(size);
        const auto written = uint16_t(size);
        std::memcpy(record.data(), &written, sizeof written);
        return record;
    };
    Belong(Duty::Chairman);
    const auto guilds = WriteRecord(MakeGuilds({{901, u"A", 0}, {902, u"B", 0}}));
    const auto members = WriteRecord(MakeMembers({{701, Duty::Member}, {702, Duty::Member}}));
    for (size_t size = NetMessage::HeaderSize; size < guilds.size(); ++size)
    {
        Send(cut(guilds, size));
        // 9 bytes stand before the first guild and each guild takes 239, so the first is known
        // from 248 bytes on. The second would need the whole record, which this loop never sends.
        // Sizes only grow, so a guild once known stays known.
        ASSERT_EQ(Guilds.FindConsortia(901).has_value(), size >= 9 + 239) << size;
        ASSERT_FALSE(Guilds.FindConsortia(902));
    }
    for (size_t size = NetMessage::HeaderSize; size < members.size(); ++size)
    {
        Send(cut(members, size));
        // The same with members: 13 bytes in front and 94 for each, so 701 appears at 107.
        ASSERT_EQ(GetGuild().FindMember(701) != nullptr, size >= 13 + 94) << size;
        ASSERT_FALSE(GetGuild().FindMember(702));
    }
    const auto unions = WriteRecord(MakeUnions({{901, u"A", 0}}));
    for (size_t size = NetMessage::HeaderSize; size < unions.size(); ++size)
    {
        Send(cut(unions, size));
        ASSERT_FALSE(Unions.FindUnion(901)) << size;
    }
    const auto notice = WriteRecord(ConsortiaWords{.Id = Own, .Text = u"Hello"});
    // The text starts at byte 15 with two bytes a character, and half a character is dropped: at
    // size 20 there are 5 bytes of text, which give "He".
    for (size_t size = 15; size <= notice.size(); ++size)
    {
        Send(cut(notice, size));
        ASSERT_EQ(GetGuild().GetNotice(Words::Notice), std::u16string_view(u"Hello").substr(0, (size - 15) / 2));
    }
    const struct
    {
        uint16_t Identifier;
        size_t Size; // of what is read
    } others[] = {{24604, 14}, {24608, 20}, {24612, 16}, {24613, 12}, {24614, 80}, {24615, 17}, {24618, 80},
                  {24619, 77}, {24620, 81}, {24621, 77}, {24622, 81}, {24623, 80}, {24624, 21}, {24625, 21},
                  {24626, 85}, {24627, 21}, {24637, 28}, {24638, 24}, {24639, 8}};
    for (const auto& c : others)
    {
        RawRecord record(c.Identifier);
        // Puts in the ids of his guild, himself and a fellow member, so that a handler which acted
        // on too short a record would have somebody to act on.
        record.At(4).Write(Own);
        record.At(8).Write(SelfRole);
        record.At(12).Write(LinRole);
        const auto bytes = record.Finish();
        const std::vector<std::byte> whole(bytes.begin(), bytes.end());
        for (size_t size = NetMessage::HeaderSize; size < c.Size; ++size)
        {
            EXPECT_EQ(Try([&] { Send(cut(whole, size)); }), "") << c.Identifier << " " << size;
        }
    }
    EXPECT_EQ(GetGuild().GetId(), Own);
    // Member 701 came with the cut lists and 702 did not, and none of the short records has
    // removed anybody.
    EXPECT_EQ(GetGuild().GetMemberTable().size(), 3u);
}

TEST_F(ConsortiaManagerTest, TheChargeOfAFounderIsFreeAgainAndHisGuildIsHis)
{
    const auto answer = [](ConsortiaResult given, const std::u16string& name)
    { TellGame(ConsortiaFounding{.Founder = SelfRole, .Slot = 0, .Given = given, .Name = name}); };
    Guilds.CreateConsortia(u"Cats", 7);
    EXPECT_TRUE(FindThing({Bag, 0})->IsLocked());
    answer(ConsortiaResult::NameTaken, u"Owls");
    EXPECT_FALSE(FindThing({Bag, 0})->IsLocked());
    EXPECT_FALSE(GetGuild().HasConsortia()) << "that name is taken by others";
    // The answer names the guild but has no id set, so the guild must be known by that name before
    // it can become his.
    TellGuilds({{504, u"Cats", 0}});
    answer(ConsortiaResult::Founded, u"Cats");
    EXPECT_EQ(GetGuild().GetId(), 504u);
    EXPECT_EQ(Guilds.CollectConsortias().size(), 3u);
}

// Guilds twice, without an id or a name, and players of guilds that nobody knows.
TEST_F(ConsortiaManagerTest, NamesOverHeadsFollowWhatIsKnown)
{
    BringPlayer(Lin, LinRole);
    BringPlayer(Han, MeiRole);
    const auto read = [&]
    {
        // Lets the pause between two renewals of the names pass, so that the next slow tick brings
        // them up to date.
        Clock::Advance(PlayerObject::GroupNamesPause);
        Guilds.SlowTick();
        return WideToUtf8(Hero.GuildName + u"/" + Objects.FindProxyPlayer(Lin)->GuildName + u"/" +
                          Objects.FindProxyPlayer(Han)->GuildName);
    };
    // Nobody has told of guild 777 yet, so Lin's name stays empty until the list below brings it.
    TellGuildOf(LinRole, 777);
    TellGuildOf(MeiRole, Owls);
    TellGuildOf(SelfRole, Owls);
    EXPECT_EQ(read(), "Owls//Owls");
    TellGuilds({{777, u"Cats", 0}, {777, u"Ca|ts\n", 0}, {0, u"None", 0}});
    EXPECT_EQ(read(), "Owls/Cats/Owls");
    TellGuildOf(SelfRole, 777); // from one to the other
    TellGuildOf(MeiRole, 0);
    EXPECT_EQ(read(), "Cats/Cats/");
    EXPECT_TRUE(Guilds.FindConsortia(Owls));
    // The end of a guild takes its name from Hero and Lin at once. Han had lost his before, when
    // he was told to belong to guild 0.
    TellGame(ConsortiaEnded{777});
    EXPECT_EQ(read(), "//");
    EXPECT_FALSE(Guilds.FindConsortia(777));
}
