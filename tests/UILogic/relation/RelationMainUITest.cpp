#include "core/message/MessageBox.h"
#include "core/message/MessageSubject.h"
#include "gui/text/TextLayout.h"
#include "logic/chat/ChatLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "practice/server/People.h"
#include "practice/server/social/Chat.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/chat/PlayerMenu.h"
#include "UILogic/relation/RelationMainUI.h"
#include "UILogic/tooltip/SuspendMng.h"

namespace
{
constexpr int32_t FriendsButton = 442053, OwnName = 460002, SignatureEdit = 460003, SignatureButton = 460004,
                  StateText = 460007, StateButton = 460008, Tabs = 460009, BusyButton = 460014, RowArea = 460051,
                  TargetPortrait = 430100;
constexpr int32_t Menu = 880000, RemoveButton = 880003, BefriendButton = 880004, TalkButton = 880005,
                  BlockButton = 880006;
constexpr uint32_t Mei = 604002;
constexpr uint8_t Friend = 0, Blocked = 1, Foe = 2, Recent = 3;

struct Other
{
    uint32_t Role;
    uint8_t Kind;
    std::u16string_view Name;
    uint8_t Line = 1, Level = 5, Job = 1, State = 0;
};

class RelationMainUITest : public ServiceGame
{
protected:
    RelationMainUITest()
    {
        PlayUntil([] { return IsListed(RelationKind::Friend, u"Mei"); });
        Click(Widget(FriendsButton));
        PlayFor(60);
        TakeTold();
    }

    static bool IsListed(RelationKind kind, const std::u16string& name)
    {
        return RelationManager::Instance().FindByName(kind, name);
    }
    static bool IsAsked() { return GetMessageBox().IsVisible(); }

    void RightClickOn(const UI::IGUIElement& widget) { RightClick(Middle(widget)); }
    void ChooseTab(int32_t tab)
    {
        Click(*UI::As<UI::GUITabBar>(&Widget(Tabs))->GetTabButton(tab));
        PlayFor(60);
    }
    std::vector<UI::IGUIElement*> GetRows()
    {
        std::vector<UI::IGUIElement*> rows = Widget(RowArea).GetChildren();
        std::erase_if(rows, [](const UI::IGUIElement* row) { return row->GetType() != UI::GUIElementType::Button; });
        return rows;
    }
    std::u16string ReadRows()
    {
        PlayFor(60);
        std::u16string all;
        for (const UI::IGUIElement* row : GetRows())
        {
            for (const UI::IGUIElement* part : row->GetChildren())
            {
                all += part->GetText() + (part->IsTextEmpty() ? u"" : u"/");
            }
            all += row->GetChildren().size() > 3 ? u"o;" : u";"; // with a state
        }
        return all;
    }
    std::u16string ReadMenu()
    {
        std::u16string all;
        for (const UI::IGUIElement* entry : Widget(Menu).GetChildren())
        {
            all += entry->IsVisible() ? entry->GetText() + u";" : u"";
        }
        return all;
    }
    std::u16string ReadHint(const UI::IGUIElement& widget)
    {
        Mouse(WM_MOUSEMOVE, {5, 400});
        Mouse(WM_MOUSEMOVE, Middle(widget));
        std::u16string words;
        if (SuspendMng::Instance().IsVisible())
        {
            for (const UI::IGUIElement* line : Interface.GetChildren().back()->GetChildren())
            {
                words += line->GetText();
            }
        }
        return words;
    }

    static void Write(PracticeRecord& record, size_t start, const Other& other)
    {
        record.At(start).Write(other.Role);
        record.At(start + 4).Write(other.Kind);
        record.At(start + 6).WriteText16(other.Name, 32);
        record.At(start + 70).Write(other.Level);
        record.At(start + 71).Write(other.Job);
        record.At(start + 75).Write(other.State);
        record.At(start + 180).Write(other.Line);
        record.At(start + 184);
    }
    static PracticeRecord MakeList(const std::vector<Other>& others)
    {
        PracticeRecord record(20900);
        record.At(110).Write(uint8_t(others.size()));
        for (size_t i = 0; i < others.size(); ++i)
        {
            Write(record, 112 + i * 184, others[i]);
        }
        return record;
    }
    static void Add(const Other& other)
    {
        PracticeRecord record(20913);
        Write(record, 8, other);
        Receive(std::move(record));
    }
    template <typename Value>
    static void Change(uint16_t identifier, uint32_t role, Value value)
    {
        PracticeRecord record(identifier);
        record.At(8).Write(role);
        record.At(12).Write(value);
        record.At(16);
        Receive(std::move(record));
    }
    static void Ask(uint32_t role, std::u16string_view name)
    {
        PracticeRecord record(20910);
        record.At(4).WriteText16(name, 32);
        record.At(68).WriteText16(GetHero().GetName(), 32);
        record.At(136).Write(role);
        Receive(std::move(record));
    }
    // What others have heard from the player, as "role answer;". They live in this game alone.
    void ListenToAnswers()
    {
        Server.SetKnownIds({});
        Server.On(20911,
                  [this](const NetMessage& answer) {
                      Answers += Format("%u %u;", answer.GetReader(136).Read<uint32_t>(),
                                        answer.GetReader(140).Read<uint8_t>());
                  });
    }
    std::string TakeAnswers()
    {
        PlayFor(200);
        const auto pause = Server.Pause();
        return std::exchange(Answers, {});
    }

    std::string Answers;
};
}

TEST_F(RelationMainUITest, AFriendIsLostAndFoundAgain)
{
    EXPECT_EQ(ReadRows(), u"Mei/Lv18 Poet Line 1/o;");
    RightClickOn(*GetRows()[0]);
    EXPECT_EQ(ReadMenu(), u"Talk;Invite to my team;Join the team;Trade;End the friendship;Block;");
    Click(Widget(RemoveButton));
    ASSERT_TRUE(IsAsked());

    // Whatever is selected by the time of the answer.
    Add({7, Friend, u"Ann"});
    PressKey(VK_RETURN);
    PlayUntil([] { return !IsListed(RelationKind::Friend, u"Mei"); });
    EXPECT_EQ(ReadRows(), u"Ann/Lv5 Warrior Line 1/o;");
    EXPECT_EQ(TakeTold(), GetMessageText("Relation_DelFriended") + u"Mei");

    GetHero().SetPosition(GameObjectManager::Instance().FindProxyPlayerByName(u"Mei")->GetPosition());
    TargetGameObjectManager::Instance().SelectTarget(GameObjectManager::Instance().FindProxyPlayerByName(u"Mei"));
    PlayFor(60);
    RightClickOn(Widget(TargetPortrait));
    EXPECT_EQ(ReadMenu(), u"Talk;Add friend;Invite to my team;Join the team;Trade;Block;");
    Click(Widget(BefriendButton));
    PlayUntil([] { return IsListed(RelationKind::Friend, u"Mei"); });
    PlayUntil([this] { return !Told.empty(); });
    EXPECT_EQ(TakeTold(), u"Mei" + GetMessageText("Relation_AddFriendedOK"));
}

TEST_F(RelationMainUITest, SomebodyIsBlockedAndFreeAgain)
{
    RightClickOn(*GetRows()[0]);
    Click(Widget(BlockButton));
    PressKey(VK_RETURN);
    PlayUntil([] { return IsListed(RelationKind::Blocked, u"Mei"); });
    ChooseTab(2);
    RightClickOn(*GetRows().at(0));
    EXPECT_EQ(ReadMenu(), u"Unblock;");
    Click(Widget(RemoveButton));
    PlayUntil([] { return !IsListed(RelationKind::Blocked, u"Mei"); });
    EXPECT_EQ(ReadRows(), u"");
}

TEST_F(RelationMainUITest, EachListIsInOrderAndUpToDate)
{
    Receive(MakeList({{1, Friend, u"Bo", 49},
                      {2, Friend, u"Ab", 0},
                      {3, Friend, u"A|cffff0000l\n", 50, 5, 3},
                      {4, Friend, u"Cy", 1, 5, 8, 1},
                      {5, Blocked, u"Di"},
                      {6, 4, u"Nobody"},
                      {Mei, Friend, u"Mei", 0}}));
    EXPECT_EQ(ReadRows(), u"Acffff0000l/Lv5  Far away/o;Bo/Lv5 Warrior Line 49/o;Cy/Lv5 Poet Line 1/;"
                          u"Ab/Not here/;Mei/Not here/;");

    Change(20902, 2, uint8_t(3));
    Change(20902, 1, uint8_t(0));
    Change(20903, 2, uint8_t(60));
    Change(20905, 3, uint8_t(200)); // no state
    Change(20912, Mei, uint8_t(0));
    Change(20912, 3, uint8_t(9)); // no list
    Change(20907, 99, uint32_t(0));
    EXPECT_EQ(ReadRows(), u"Ab/Lv60 Warrior Line 3/o;Acffff0000l/Lv5  Far away/;Cy/Lv5 Poet Line 1/;"
                          u"Bo/Not here/;");
    ChooseTab(2);
    EXPECT_EQ(ReadRows(), u"Di/Lv5 Warrior Line 1/o;");
    ChooseTab(1); // there is no such list
    EXPECT_EQ(ReadRows(), u"Di/Lv5 Warrior Line 1/o;");
    ChooseTab(3);
    EXPECT_EQ(ReadRows(), u"Bao/Not here/;");

    // However much of a record is there.
    PracticeRecord list = MakeList({{8, Foe, u"Half"}, {9, Foe, u"Cut"}});
    const auto bytes = list.Finish();
    for (size_t size = NetMessage::HeaderSize; size < bytes.size(); ++size)
    {
        MessageSubject::Instance().SetMessage(NetMessage(bytes.first(size)));
    }
    EXPECT_EQ(ReadRows(), u"Half/Lv5 Warrior Line 1/o;Bao/Not here/;");
}

TEST_F(RelationMainUITest, NoListGrowsWithoutEnd)
{
    for (uint32_t role = 1; role <= 1000; ++role)
    {
        Add({role, Friend, u"Friend"});
    }
    Add({1, Friend, u"Known"});
    PlayFor(60);
    EXPECT_TRUE(IsListed(RelationKind::Friend, u"Known"));
    EXPECT_EQ(GetRows().size(), 255u);
}

TEST_F(RelationMainUITest, WhatIsKnownOfFriendsAndFoes)
{
    PracticeRecord guild(20914);
    guild.At(8).Write(Mei);
    guild.At(12).WriteText16(u"Cranes", 32);
    Receive(std::move(guild));
    EXPECT_EQ(ReadHint(*GetRows()[0]), u"Name: Mei\nNow: Lv18 Poet Line 1\nGuild: Cranes\nSays: A song for a bun\n"
                                       u"No title yet\nFriendship: firm\nNot married\nNo sworn brother\n"
                                       u"Place: Meadow");
    ChooseTab(3);
    EXPECT_EQ(ReadHint(*GetRows()[0]), GetMessageText("Relation_Item"));
    RightClickOn(*GetRows()[0]);
    EXPECT_EQ(ReadMenu(), u"Talk;Forget this foe;Block;");
    PressKey(VK_ESCAPE);
    Add({MeadowPeople::Bao, Recent, u"Bao", 0});
    const std::u16string nothing = u"No title yet\nNot married\nNo sworn brother\n";
    PracticeRecord place(20909);
    place.At(8).Write(MeadowPeople::Bao);
    place.At(12).Write(uint16_t(250));
    place.At(14).Write(uint16_t(260));
    Receive(std::move(place));
    EXPECT_EQ(ReadHint(*GetRows()[0]),
              u"Name: Bao\nNow: Not here\nSays: You will see me again\n" + nothing + u"Seen at: (250,260)");
    Receive(MakeList({{MeadowPeople::Bao, Foe, u"Bao", 0}})); // as on each map
    EXPECT_EQ(ReadHint(*GetRows()[0]), u"Name: Bao\nNow: Not here\n" + nothing + u"Seen at: (250,260)");
}

TEST_F(RelationMainUITest, WhatHeTellsOfHimself)
{
    EXPECT_EQ(Read(OwnName), GetHero().GetName());
    Click(Widget(StateButton));
    Click(Widget(BusyButton));
    Click(Widget(SignatureEdit));
    Type(u"Off to the pond, to see the carps");
    PressKey(VK_RETURN);
    PlayFor(60);
    EXPECT_EQ(Read(StateText), u"Busy");

    // The server keeps both.
    RelationManager::Instance().SetMyState(RelationState::Here);
    RelationMainUI::Instance().Hide();
    PlayFor(60);
    RelationManager::Instance().SetMyState(RelationState::Busy);
    GoTo(MeadowPlaces::Arrival);
    PlayFor(200);
    RelationMainUI::Instance().Show();
    PlayFor(60);
    EXPECT_EQ(Read(StateText) + u"/" + Read(SignatureEdit), u"Busy/Off to the pond, to ");
}

TEST_F(RelationMainUITest, NobodyWhoAsksIsLeftWaiting)
{
    ChatLogic::Instance().Send({.Channel = ChatChannel::Local, .Text = u"Be my friend!"});
    PlayUntil(IsAsked);
    PressKey(VK_RETURN);
    PlayUntil([] { return IsListed(RelationKind::Friend, u"Lin"); });

    ListenToAnswers();
    Ask(1000, u"Ann");
    Ask(1000, u"Ann"); // she is impatient
    EXPECT_EQ(TakeAnswers(), "");
    std::string refusals;
    for (uint32_t role = 1; role <= 100; ++role)
    {
        Ask(role, u"Somebody");
        refusals += Format("%u 2;", role);
    }
    EXPECT_EQ(TakeAnswers(), refusals);
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeAnswers(), "1000 1;");
    EXPECT_FALSE(IsAsked());

    Ask(1001, u"Ben");
    ASSERT_TRUE(IsAsked());
    PressKey(VK_ESCAPE);
    EXPECT_EQ(TakeAnswers(), "1001 2;");
    Add({1002, Blocked, u"Cat"});
    Ask(1001, u"Ben"); // he has had his answer
    Ask(1002, u"Cat");
    EXPECT_FALSE(IsAsked());
    EXPECT_EQ(TakeAnswers(), "1001 2;1002 2;");
}

TEST_F(RelationMainUITest, AWordThatHeHasNotReadMarksItsSpeaker)
{
    const auto say = [](ChatChannel channel, const std::u16string& target)
    { Receive(MakeChatRecord({.Channel = channel, .Text = u"Hello", .Speaker = u"Mei", .Target = target})); };
    say(ChatChannel::Local, GetHero().GetName());
    say(ChatChannel::OwnPrivate, u"Lin");
    EXPECT_EQ(ReadRows(), u"Mei/Lv18 Poet Line 1/o;");
    say(ChatChannel::Private, GetHero().GetName());
    EXPECT_EQ(UI::GetPlainText(ReadRows()), u" (*^__^*) Mei/Lv18 Poet Line 1/o;");

    // It stays on the next map, and is there on a list that he comes to.
    Receive(MakeList({{Mei, Friend, u"Mei"}}));
    Add({Mei, Recent, u"Mei"});
    ChooseTab(4);
    EXPECT_EQ(UI::GetPlainText(ReadRows()), u" (*^__^*) Mei/Lv5 Warrior Line 1/o;");
    RightClickOn(*GetRows()[0]);
    Click(Widget(TalkButton));
    say(ChatChannel::Private, GetHero().GetName());
    EXPECT_EQ(ReadRows(), u"Mei/Lv5 Warrior Line 1/o;");

    ChatUI::Instance().StartPrivateChat(u"Lin");
    say(ChatChannel::Private, GetHero().GetName());
    EXPECT_EQ(UI::GetPlainText(ReadRows()), u" (*^__^*) Mei/Lv5 Warrior Line 1/o;") << "he reads what Lin says";
    ChatUI::Instance().StartPrivateChat(u"Mei");
    EXPECT_EQ(ReadRows(), u"Mei/Lv5 Warrior Line 1/o;");
}

TEST_F(RelationMainUITest, AMenuStaysInsideThePictureAndGoesAwayByItself)
{
    const UI::GUIRect picture = Interface.GetLocalRect();
    const auto open = [&]
    {
        Mouse(WM_MOUSEMOVE, {picture.Right - 1, picture.Bottom - 1});
        PlayerMenu::Instance().OpenFor(u"Mei");
        PlayFor(120);
        ASSERT_TRUE(PlayerMenu::Instance().IsShown());
    };
    open();
    EXPECT_EQ(Widget(Menu).GetRect().Right, picture.Right);
    EXPECT_EQ(Widget(Menu).GetRect().Bottom, picture.Bottom);

    const std::function<void()> roads[] = {[this] {
                                               ClickAt({5, 400});
                                           }, // the world
                                           [this] { Click(Widget(OwnName)); }, [this] { PressKey(VK_ESCAPE); },
                                           [this] { GoTo(MeadowPlaces::Arrival); },
                                           [this] {
                                               RightClick({5, 400});
                                           }};
    for (const auto& leave : roads)
    {
        open();
        leave();
        EXPECT_FALSE(PlayerMenu::Instance().IsShown());
        EXPECT_TRUE(RelationMainUI::Instance().IsShown());
    }

    // He holds an entry and thinks better of it.
    open();
    Drag(Middle(Widget(BlockButton)), {5, 400});
    PlayFor(120);
    EXPECT_TRUE(PlayerMenu::Instance().IsShown());
    ClickAt({5, 400});
    EXPECT_FALSE(PlayerMenu::Instance().IsShown() || IsAsked());

    PlayerMenu::Instance().OpenFor(GetHero().GetName());
    EXPECT_FALSE(PlayerMenu::Instance().IsShown());
}
