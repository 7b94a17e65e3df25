/*
 * Plays both sides of the guild window: TellGame hands the game records as if the server had sent
 * them, while clicks, keys and typed text stand for the player. What the game then asks of the
 * server is caught by handlers that append it to Heard, and TakeHeard gives it out as text and
 * empties it. Many tests change the guild between a question and its answer, so the order of
 * record, PlayFor and key is what they are about. A second fixture does the same with a layout of
 * its own, which has to be written before the world is entered.
 */
#include "core/config/ClientConfig.h"
#include "core/message/AskPlayer.h"
#include "core/message/MessageBox.h"
#include "core/message/MessageSubject.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUITabBar.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "platform/VirtualKeys.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/chat/P2PChatUI.h"
#include "UILogic/guild/ConsortiaMainUI.h"
#include "UILogic/window/RenameBoxUI.h"

namespace
{
constexpr int32_t MemberList = 390016, MemberName = 390017, NoticeText = 390027, KickButton = 390032,
                  MasterButton = 390033, LeaveButton = 390034, GuildList = 390035, JoinButton = 390052,
                  NoticeButton = 390062, WordsButton = 390063, NoticeEdit = 390074, WordsEdit = 390075, Advice = 390126;
constexpr int32_t TalkButton = 390028, ElderButton = 390030, MemberButton = 390031, AllianceList = 390054,
                  AllyList = 390056, KickAllyButton = 390059;
constexpr int32_t HallTab = 0, MemberTab = 1, GuildTab = 2, AllianceTab = 3;
constexpr uint32_t Cranes = 77, Ann = 7000, Ben = 8000, Cat = 9000;

// A list of one member adds him or, if his role is known already, changes him. The tests rename
// Ben and give the player another rank simply by calling this again.
void AddMember(uint32_t role, const std::u16string& name, ConsortiaDuty duty = ConsortiaDuty::Member)
{
    ConsortiaMember member;
    member.Role = role;
    member.Name = name;
    member.Duty = duty;
    member.IsPresent = true;
    TellGame(ConsortiaMemberList{Cranes, {member}});
}

// The player belongs to a guild, with that rank.
void Join(ConsortiaDuty duty)
{
    // Two records have to agree here: the first puts the player into the guild with his rank, the
    // second enters him in its list of members with the same one.
    TellGame(PlayerConsortiaInfo{GetMainPlayer().GetRoleId(), Cranes, duty});
    AddMember(GetMainPlayer().GetRoleId(), GetMainPlayer().GetName(), duty);
}

class ConsortiaMainUITest : public SteppingScreen, public ServiceGame
{
protected:
    ConsortiaMainUITest()
    {
        // The tests take the entries 0 and 1 of this list without asking whether they exist, so
        // both guilds must have arrived.
        PlayUntil([] { return ConsortiaManager::Instance().CollectConsortias().size() == 2; });
        Note<ConsortiaMemberLeft>([](const ConsortiaMemberLeft& wish) { return wish.Role; });
        Note<UnionGuildLeft>([](const UnionGuildLeft& wish) { return wish.Guild; });
        Note<ConsortiaChairmanChange>([](const ConsortiaChairmanChange& wish) { return wish.New; });
        Note<ConsortiaDutyChange>([](const ConsortiaDutyChange& wish) { return wish.Role; });
        Note<ConsortiaInvitationAnswer>([](const ConsortiaInvitationAnswer& wish) { return uint32_t(wish.Given); });
        Note<ConsortiaApplicationAnswer>([](const ConsortiaApplicationAnswer& wish) { return uint32_t(wish.Given); });
        Note<UnionApplication>([](const UnionApplication& wish) { return wish.Union; });
        Server.On<WriteWordsRequest>([this](const WriteWordsRequest& words) { Heard += WideToUtf8(words.Text) + ";"; });
        Server.SetKnownIds({}); // the Cranes are a guild of this game alone
        ConsortiaMainUI::Instance().Show();
        PlayFor(60);
        TakeTold();
    }

    // Makes the server write down each wish of this kind as its identifier and the one number that
    // find takes from it. Kind has to be named in the call, because a lambda does not let the
    // compiler deduce it from a function pointer parameter.
    template <typename Kind>
    void Note(uint32_t (*find)(const Kind&))
    {
        Server.On<Kind>([this, find](const Kind& wish) { Heard += Format("%u %u;", Kind::Identifier, find(wish)); });
    }
    // What the player wants, as "24612 7000;": the record, and whom it is about or what he answers. Words stand alone.
    std::string TakeHeard()
    {
        PlayFor(200);
        // The server's handlers append to the same string, so it is paused until the text has been
        // taken; the pause ends after the return value is made. The play before it gives the last
        // wishes time to arrive.
        const auto pause = Server.Pause();
        return std::exchange(Heard, {});
    }

    static void RemoveMember(uint32_t role) { TellGame(ConsortiaMemberLeft{.Guild = Cranes, .Role = role}); }
    static void WriteNotice(const std::u16string& text) { TellGame(ConsortiaWords{.Id = Cranes, .Text = text}); }
    static void AddGuild(uint32_t id, const std::u16string& name, uint32_t alliance)
    {
        TellGame(ConsortiaList{{{.Id = id, .Name = name, .Union = alliance}}});
    }
    static void AddAlliance(uint32_t id, uint32_t leader) { TellGame(UnionList{{{.Id = id, .Leader = leader}}}); }
    void Join(ConsortiaDuty duty)
    {
        ::Join(duty);
        PlayFor(60);
    }

    UI::GUITabBar& GetTabs() { return *UI::As<UI::GUITabBar>(&Widget("ConTabBar")); }
    void ChooseTab(int32_t tab)
    {
        Click(*GetTabs().GetTabButton(tab));
        PlayFor(60);
    }
    UI::GUIListBox& GetList(int32_t id) { return *UI::As<UI::GUIListBox>(&Widget(id)); }
    // The id has to be in the list, since FindRow gives -1 for one that is not.
    void ChooseRow(int32_t list, uint32_t id) { Click(*GetList(list).GetListItem(GetList(list).FindRow(int32_t(id)))); }
    static bool IsAsked() { return GetMessageBox().IsVisible(); }

    std::string Heard;
};

// Here the test itself calls EnterWorld, and so can put a layout file in place before that.
class GuildLayoutTest : public SteppingScreen, public InterfaceGame
{
};
}

TEST_F(ConsortiaMainUITest, WhoHasNoGuildLearnsHowToGetOne)
{
    EXPECT_TRUE(Widget(Advice).IsOnScreen());
    EXPECT_FALSE(GetTabs().GetTabButton(HallTab)->IsEnable() || GetTabs().GetTabButton(MemberTab)->IsEnable());
    Click(Widget(JoinButton));
    ASSERT_TRUE(IsAsked()) << "he has to choose one";
    PressKey(VK_RETURN);

    ChooseRow(GuildList, ConsortiaManager::Instance().CollectConsortias()[1].Id);
    Click(Widget(JoinButton));
    // The button is disabled at once, before any answer, so a second click cannot apply again.
    EXPECT_FALSE(Widget(JoinButton).IsEnable());
    PlayUntil([] { return GetGuild().HasConsortia(); });
    PlayFor(60);
    EXPECT_FALSE(Widget(Advice).IsOnScreen() || IsAsked());
    ChooseTab(MemberTab);
    EXPECT_EQ(GetTabs().GetCurrentTab(), MemberTab);

    // Somebody sends him away.
    TellGame(ConsortiaMemberLeft{.Guild = GetGuild().GetId(), .Role = GetHero().GetRoleId()});
    PlayFor(60);
    EXPECT_EQ(GetTabs().GetCurrentTab(), GuildTab);
    EXPECT_TRUE(Widget(Advice).IsOnScreen());
}

// Only the layout knows what its pictures are, and on which page a widget lies.
TEST_F(GuildLayoutTest, AllOfItMayLieInOneWindow)
{
    // This layout has no tab bar, and the pictures are of different types. The roof, 48 by 48,
    // covers the whole store picture (360 to 408, 80 to 128) and can be hovered, so a click in its
    // middle meets the child and must still open the store's window.
    Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "UI/XML/Consortia.xml", R"(
        <Guild Template="T_Window" ID="390001" Rectangle="400,100,900,500">
            <Members Template="T_List" ID="390016" Rectangle="10,40,200,200"/>
            <Name Template="T_Text" ID="390017" Rectangle="210,40,400,60"/>
            <Hall Type="Text" ID="390107" Rectangle="300,80,348,128"/>
            <Store Type="Window" ID="390108" Rectangle="360,80,408,128">
                <Roof Type="Text" CanHovered="1" Rectangle="0,0,48,48"/>
            </Store>
        </Guild>)");
    EnterWorld();
    PlayUntil([] { return ConsortiaManager::Instance().CollectConsortias().size() == 2; });
    Join(ConsortiaDuty::Chairman);
    ConsortiaMainUI::Instance().Show();
    PlayFor(60);
    Click(*UI::As<UI::GUIListBox>(&Widget(MemberList))->GetListItem(0));
    EXPECT_EQ(Widget(MemberName).GetText(), GetMainPlayer().GetName());
    for (const auto& [picture, window] : {std::pair(390107, 391001), {390108, 391401}})
    {
        Click(Widget(picture));
        EXPECT_TRUE(Widget(window).IsVisible()) << picture;
    }
}

TEST_F(ConsortiaMainUITest, AnAnswerIsAboutWhomTheQuestionNamed)
{
    Join(ConsortiaDuty::Chairman);
    AddMember(Ben, u"Ben");
    AddMember(Cat, u"Cat");
    ChooseTab(MemberTab);
    ChooseRow(MemberList, Ben);
    Click(Widget(KickButton));
    ASSERT_TRUE(IsAsked());
    AddMember(Ann, u"Ann"); // in the row where he was
    AddMember(Ben, u"Benjamin");
    PlayFor(60);
    PressKey(VK_RETURN);
    // The wish names role 8000, whom the question was about, although Ann has come into the list
    // and Ben has another name since it was asked.
    EXPECT_EQ(TakeHeard(), "24612 8000;");
    EXPECT_EQ(Widget(MemberName).GetText(), u"Benjamin") << "he is still chosen";

    // He goes before the answer.
    Click(Widget(MasterButton));
    ASSERT_TRUE(IsAsked());
    RemoveMember(Ben);
    PlayFor(60);
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeHeard(), "");
    EXPECT_EQ(Widget(MemberName).GetText(), u"");

    // The guild ends, and he is in another one by then.
    RemoveMember(Ann);
    // A chairman with others in his guild is told to stay, so they have to go before the leave
    // button asks him anything.
    RemoveMember(Cat);
    Click(Widget(LeaveButton));
    ASSERT_TRUE(IsAsked());
    // By the time he says yes he belongs to guild 78. Sending the wish now would take him out of a
    // guild that the question did not mean.
    TellGame(PlayerConsortiaInfo{GetHero().GetRoleId(), Cranes + 1, ConsortiaDuty::Member});
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeHeard(), "");
}

TEST_F(ConsortiaMainUITest, EachButtonIsAboutTheChosenOne)
{
    constexpr uint32_t alliance = 900, other = 901, reeds = 78;
    Join(ConsortiaDuty::Chairman);
    AddMember(Ann, u"Ann");
    AddMember(Ben, u"Ben", ConsortiaDuty::ViceChairman);
    ChooseTab(MemberTab);
    ChooseRow(MemberList, Ann);
    Click(Widget(ElderButton));
    ChooseRow(MemberList, Ben);
    Click(Widget(MemberButton));
    // Raising and lowering a member are sent without a question, so both are here with no key
    // pressed. Making somebody master asks first, which is why Return follows that click.
    EXPECT_EQ(TakeHeard(), "24615 7000;24615 8000;");
    Click(Widget(MasterButton));
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeHeard(), "24614 8000;");

    AddGuild(reeds, u"Reeds", alliance);
    AddAlliance(alliance, Cranes);
    AddAlliance(other, reeds + 1);
    ChooseTab(AllianceTab);
    EXPECT_EQ(GetList(AllianceList).GetActiveId(), int32_t(alliance)) << "his own";
    ChooseRow(AllyList, reeds);
    Click(Widget(KickAllyButton));
    ASSERT_TRUE(IsAsked());
    AddGuild(reeds, u"Old Reeds", alliance);
    PlayFor(60);
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeHeard(), "24613 78;");

    ChooseTab(MemberTab);
    Click(Widget(TalkButton));
    EXPECT_FALSE(ConsortiaMainUI::Instance().IsShown());
    EXPECT_TRUE(P2PChatUI::Instance().IsShown());
}

TEST_F(ConsortiaMainUITest, OnlyWhatHisRankAllowsIsOffered)
{
    using enum ConsortiaDuty;
    Join(Member);
    AddMember(Ann, u"Ann");
    ChooseTab(MemberTab);
    ChooseRow(MemberList, Ann);
    struct Case
    {
        ConsortiaDuty Duty;
        bool MayKick, MayRaise;
    };
    // The player's own entry is sent again with the next rank while Ann stays chosen, so the
    // buttons have to follow his rank without a new choice. Taking the member button away in every
    // case depends on her rank, not on his.
    for (const Case& c : {Case{Member, false, false}, {ViceChairman, true, false}, {Chairman, true, true}})
    {
        AddMember(GetHero().GetRoleId(), GetHero().GetName(), c.Duty);
        PlayFor(60);
        EXPECT_TRUE(Widget(TalkButton).IsEnable());
        EXPECT_EQ(Widget(KickButton).IsEnable(), c.MayKick);
        EXPECT_EQ(Widget(NoticeButton).IsVisible(), c.MayKick);
        EXPECT_EQ(Widget(ElderButton).IsEnable(), c.MayRaise);
        EXPECT_EQ(Widget(MasterButton).IsEnable(), c.MayRaise);
        EXPECT_FALSE(Widget(MemberButton).IsEnable()) << "she is one";
    }
    ChooseRow(MemberList, GetHero().GetRoleId());
    EXPECT_FALSE(Widget(KickButton).IsEnable() || Widget(MasterButton).IsEnable() || Widget(TalkButton).IsEnable());
    Click(Widget(LeaveButton));
    PressKey(VK_RETURN);
    EXPECT_FALSE(IsAsked()) << "the master reads at once that he has to stay";
}

TEST_F(ConsortiaMainUITest, WhoInvitesHimDoesNotWaitAndWhoAppliesMay)
{
    const auto invite = []
    { TellGame(ConsortiaInvitation{.Inviter = Ann, .Guild = ConsortiaManager::Instance().CollectConsortias()[0].Id}); };
    const auto apply = [] { TellGame(ConsortiaApplication{Cat, u"Cat", Cranes}); };
    InformPlayer(u"Something else");
    // The box already open keeps the question from being asked, and the invitation is answered
    // with 26 without him. Once the box is closed the same invitation asks, and his Return sends
    // 20.
    invite();
    EXPECT_EQ(TakeHeard(), "24620 26;");
    PressKey(VK_RETURN);
    invite();
    ASSERT_TRUE(IsAsked());
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeHeard(), "24620 20;");

    Join(ConsortiaDuty::ViceChairman);
    InformPlayer(u"Something else");
    apply();
    EXPECT_EQ(TakeHeard(), "") << "another elder may answer";
    PressKey(VK_RETURN);
    apply();
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeHeard(), "24622 40;");
}

TEST_F(ConsortiaMainUITest, WhatHeWritesIsNeitherLostNorSentByAccident)
{
    Join(ConsortiaDuty::ViceChairman);
    WriteNotice(u"Sing");
    ChooseTab(MemberTab);
    Click(Widget(NoticeButton));
    Type(u" tonight");
    PressKey(VK_RETURN);
    // The key press before this adds no line and sends nothing; the typed \r becomes the one \n in
    // the text.
    Type(u"\rat the gate");
    const std::u16string written = Widget(NoticeEdit).GetText();
    EXPECT_EQ(written, u"Sing tonight\nat the gate");

    // After each interruption the draft must read the same and nothing may have been sent. They
    // run one after another on the same draft, so each has to leave the player able to write
    // again: the last one gives him back his rank for that reason.
    const std::function<void()> interruptions[] = {
        [this] { PressKey(VK_ESCAPE); },
        [this]
        {
            ChooseTab(GuildTab);
            ChooseTab(MemberTab);
        },
        [this]
        {
            ConsortiaMainUI::Instance().Hide();
            PlayFor(60);
            ConsortiaMainUI::Instance().Show();
            PlayFor(60);
            ChooseTab(MemberTab);
        },
        [this]
        {
            WriteNotice(u"Somebody else was faster");
            PlayFor(60);
        },
        [this] // he may not write any more, and then he may
        {
            AddMember(GetHero().GetRoleId(), GetHero().GetName());
            Click(Widget(NoticeButton));
            EXPECT_TRUE(IsAsked());
            PressKey(VK_RETURN);
            AddMember(GetHero().GetRoleId(), GetHero().GetName(), ConsortiaDuty::ViceChairman);
        },
    };
    for (const auto& interrupt : interruptions)
    {
        interrupt();
        EXPECT_TRUE(ConsortiaMainUI::Instance().IsShown());
        // The same button opens the editor and sends what is in it. Clicking it while the editor
        // is still on screen would send the draft, so it is clicked only when the editor has gone.
        if (!Widget(NoticeEdit).IsOnScreen())
        {
            Click(Widget(NoticeButton));
        }
        EXPECT_EQ(Widget(NoticeEdit).GetText(), written);
        EXPECT_EQ(TakeHeard(), "");
    }
    Click(Widget(NoticeButton));
    EXPECT_EQ(TakeHeard(), "Sing tonight\nat the gate;");
    EXPECT_EQ(Widget(NoticeText).GetText(), u"Somebody else was faster") << "until the server tells the new one";
    // Once sent, the draft is forgotten: the editor begins again with the notice that the server
    // told last, not with what he wrote.
    Click(Widget(NoticeButton));
    EXPECT_EQ(Widget(NoticeEdit).GetText(), u"Somebody else was faster");
}

TEST_F(ConsortiaMainUITest, HeWritesOnlyForHisOwnGuild)
{
    Join(ConsortiaDuty::Chairman);
    ChooseRow(GuildList, Cranes);
    Click(Widget(WordsButton));
    Type(u"We fly");
    // Choosing another guild puts the editor away, but the draft for his own stays. Back there "
    // south" is added to "We fly", and the single sentence heard shows that nothing was sent on
    // the way.
    ChooseRow(GuildList, ConsortiaManager::Instance().CollectConsortias()[1].Id);
    EXPECT_FALSE(Widget(WordsEdit).IsOnScreen());
    EXPECT_FALSE(Widget(WordsButton).IsOnScreen());
    ChooseRow(GuildList, Cranes);
    Click(Widget(WordsButton));
    Type(u" south");
    Click(Widget(WordsButton));
    EXPECT_EQ(TakeHeard(), "We fly south;");
}

TEST_F(ConsortiaMainUITest, ALongListStaysWhereHeReadsIt)
{
    Join(ConsortiaDuty::Chairman);
    for (uint32_t role = 1; role <= 500; ++role)
    {
        AddMember(Ann + role, Format(u"Member %u", role));
    }
    ChooseTab(MemberTab);
    UI::GUIListBox& list = GetList(MemberList);
    list.ScrollTo(list.FindRow(Ann + 300));
    ChooseRow(MemberList, Ann + 302);
    // The rectangle is a copy, taken before the changes. Members 400 and 450 stand below the
    // chosen 302, so renaming one and removing the other must not move his row at all.
    const UI::GUIRect place = list.GetListItem(list.GetActiveList())->GetRect();
    AddMember(Ann + 400, u"Renamed");
    RemoveMember(Ann + 450);
    PlayFor(60);
    EXPECT_EQ(list.GetActiveId(), int32_t(Ann + 302));
    EXPECT_EQ(list.GetListItem(list.GetActiveList())->GetRect(), place);
    EXPECT_EQ(list.GetListItem(list.FindRow(Ann + 400))->GetChild(0)->GetText(), u"Renamed");
    EXPECT_EQ(list.FindRow(Ann + 450), -1);

    RemoveMember(Ann + 100); // above him
    // With a row gone above him his place may shift, so here he only has to stay chosen and in
    // view.
    PlayFor(60);
    EXPECT_EQ(list.GetActiveId(), int32_t(Ann + 302));
    EXPECT_TRUE(list.GetListItem(list.GetActiveList())->IsOnScreen());
}

TEST_F(ConsortiaMainUITest, HeNamesAGuildAsLongAsHeIsWithTheKeeper)
{
    const RenameBoxUI& box = RenameBoxUI::Instance();
    const auto ask = [this]
    {
        GoToNpc(Keeper, MeadowPlaces::Keeper);
        Choose(Keeper, 0, ConsortiaManager::Instance());
    };
    ask();
    EXPECT_FALSE(box.IsShown());
    EXPECT_TRUE(IsAsked()) << "he is not old enough";
    PressKey(VK_RETURN);

    GetHero().Change(ObjectProperty::Level, 50);
    ask();
    Type(ConsortiaManager::Instance().CollectConsortias()[0].Name);
    PressKey(VK_RETURN);
    EXPECT_TRUE(IsAsked()) << "another one has that name";
    PressKey(VK_RETURN);
    ASSERT_TRUE(box.IsShown()) << "he can change it";
    GoTo(MeadowPlaces::Arrival);
    EXPECT_FALSE(box.IsShown());

    // He has thought better of it, and names something else.
    ask();
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(box.IsShown());
    // The box now asks something that has nothing to do with the keeper. Walking away closed it
    // before, when it asked for a guild's name, and must not do so now that this question has been
    // given up.
    RenameBoxUI::Instance().Ask(u"Your team?", u"", [](const std::u16string&) { return true; });
    GoTo(MeadowPlaces::Arrival);
    EXPECT_TRUE(box.IsShown());
}

// Good news and the answers of others are lines; what he has just tried in vain is worth a box.
TEST_F(ConsortiaMainUITest, OnlyHisOwnMistakesHoldHimUp)
{
    using enum ConsortiaResult;
    const std::pair<ConsortiaResult, bool> results[] = {
        {Founded, false},           {NameTaken, true},           {Invited, false},      {NobodyThere, true},
        {InvitationRefused, false}, {ApplicationRefused, false}, {BuildOrdered, false}, {TooDear, true}};
    for (const auto& [result, needsBox] : results)
    {
        ConsortiaNoticeRegister::Instance().NotifyResult(result, u"Ann");
        EXPECT_EQ(IsAsked(), needsBox) << int(result);
        EXPECT_EQ(TakeTold().empty(), needsBox) << int(result);
        // A second mistake follows while the first result may still show its box. After NameTaken
        // the box is open, so TooDear has to become a line; after Founded there is none, so
        // TooDear opens one and no line is told. That is why the expectation is turned round.
        ConsortiaNoticeRegister::Instance().NotifyResult(TooDear);
        EXPECT_EQ(TakeTold().empty(), !needsBox) << "another box is open";
        PressKey(VK_RETURN);
    }
}
