/*
 * Plays through the window of friends, blocked people, foes and recent contacts as a player would,
 * with clicks and keys, and compares the text on screen. The fixture opens the window once Mei is
 * listed as a friend. From there a test either works the menu and waits for the server's reply, or
 * hands the game a message with TellGame and reads the rows at once. ReadRows, ReadMenu and
 * ReadHint turn widgets into one string, so a single comparison covers content, order and marks.
 */
#include "core/message/MessageBox.h"
#include "core/message/MessageSubject.h"
#include "gui/text/TextLayout.h"
#include "logic/chat/ChatLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "practice/server/People.h"
#include "practice/server/social/Chat.h"
#include "tests/records/TellGame.h"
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
using enum RelationKind;

RelationRecord Other(uint32_t role, RelationKind kind, const std::u16string& name, uint8_t line = 1, uint8_t level = 5,
                     uint8_t job = 1, RelationState state = {})
{
    return {
        .Role = role, .Kind = kind, .Name = name, .Level = level, .Look = {.Job = job}, .State = state, .Line = line};
}

class RelationMainUITest : public ServiceGame
{
protected:
    RelationMainUITest()
    {
        // Mei has to be listed before the window opens, because the tests take her row as the
        // first one.
        PlayUntil([] { return IsListed(RelationKind::Friend, u"Mei"); });
        Click(Widget(FriendsButton));
        PlayFor(60);
        // Takes away the words told so far, so that a test compares only those it causes itself.
        TakeTold();
    }

    static bool IsListed(RelationKind kind, const std::u16string& name)
    {
        return RelationManager::Instance().FindByName(kind, name);
    }
    static bool IsAsked() { return GetMessageBox().IsVisible(); }

    void RightClickOn(const UI::IGUIElement& widget) { RightClick(Middle(widget)); }
    // Tab 2 holds the blocked, 3 the foes and 4 the recent contacts. Tab 1 has no list.
    void ChooseTab(int32_t tab)
    {
        Click(*UI::As<UI::GUITabBar>(&Widget(Tabs))->GetTabButton(tab));
        PlayFor(60);
    }
    std::vector<UI::IGUIElement*> GetRows()
    {
        std::vector<UI::IGUIElement*> rows = Widget(RowArea).GetChildren();
        // The area has children that are no rows; only buttons count, so that sizes and indexes
        // fit the people listed.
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
            // Hidden entries stay among the children, so they are left out here; the menu differs
            // from list to list by what it hides.
            all += entry->IsVisible() ? entry->GetText() + u";" : u"";
        }
        return all;
    }
    std::u16string ReadHint(const UI::IGUIElement& widget)
    {
        // The mouse leaves first, so that the hint is made anew even if the pointer already rests
        // on this widget.
        Mouse(WM_MOUSEMOVE, {5, 400});
        Mouse(WM_MOUSEMOVE, Middle(widget));
        std::u16string words;
        if (SuspendMng::Instance().IsVisible())
        {
            // The hint is expected as the last child of the interface. With no hint visible the
            // result is empty.
            for (const UI::IGUIElement* line : Interface.GetChildren().back()->GetChildren())
            {
                words += line->GetText();
            }
        }
        return words;
    }

    static void Add(const RelationRecord& other) { TellGame(RelationAddition{other}); }
    static void Ask(uint32_t role, const std::u16string& name)
    {
        TellGame(RelationRequest{name, GetHero().GetName(), Friend, role});
    }
    // What others have heard from the player, as "role answer;". They live in this game alone.
    void ListenToAnswers()
    {
        Server.SetKnownIds({});
        // The number after the role is 1 for a yes and 2 for a no.
        Server.On<RelationAnswer>([this](const RelationAnswer& answer)
                                  { Answers += Format("%u %u;", answer.AskerRole, uint8_t(answer.Given)); });
    }
    std::string TakeAnswers()
    {
        PlayFor(200);
        // The handler above adds to the same string, so the server is held until the exchange is
        // done. Each call thus gives just the answers since the last one.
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
    Add(Other(7, Friend, u"Ann"));
    PressKey(VK_RETURN);
    PlayUntil([] { return !IsListed(RelationKind::Friend, u"Mei"); });
    EXPECT_EQ(ReadRows(), u"Ann/Lv5 Warrior Line 1/o;");
    EXPECT_EQ(TakeTold(), GetMessageText("Relation_DelFriended") + u"Mei");

    GetHero().SetPosition(GameObjectManager::Instance().FindProxyPlayerByName(u"Mei")->GetPosition());
    TargetGameObjectManager::Instance().SelectTarget(GameObjectManager::Instance().FindProxyPlayerByName(u"Mei"));
    PlayFor(60);
    // Mei has no row any more, so the way back leads through the menu of her portrait as the
    // selected target.
    RightClickOn(Widget(TargetPortrait));
    EXPECT_EQ(ReadMenu(), u"Talk;Add friend;Invite to my team;Join the team;Trade;Block;");
    Click(Widget(BefriendButton));
    PlayUntil([] { return IsListed(RelationKind::Friend, u"Mei"); });
    // The list and the words about it are awaited one by one, as the entry may be there before the
    // message is.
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
    // The button that ends a friendship in the friends' menu reads "Unblock" here, and it works
    // without a question: no Enter follows.
    Click(Widget(RemoveButton));
    PlayUntil([] { return !IsListed(RelationKind::Blocked, u"Mei"); });
    EXPECT_EQ(ReadRows(), u"");
}

TEST_F(RelationMainUITest, EachListIsInOrderAndUpToDate)
{
    TellGame(
        RelationList{.Relations = {Other(1, Friend, u"Bo", 49), Other(2, Friend, u"Ab", 0),
                                   Other(3, Friend, u"A|cffff0000l\n", 50, 5, 3),
                                   Other(4, Friend, u"Cy", 1, 5, 8, RelationState::Hidden), Other(5, Blocked, u"Di"),
                                   Other(6, RelationKind(4), u"Nobody"), Other(Mei, Friend, u"Mei", 0)}});
    // Rows with a state come first, then those on a line without one, then those not here, with
    // names ascending in each group. The bar and the line break are gone from the third name, so
    // it cannot colour or split its row. The record of kind 4 must not turn up among the friends.
    EXPECT_EQ(ReadRows(), u"Acffff0000l/Lv5  Far away/o;Bo/Lv5 Warrior Line 49/o;Cy/Lv5 Poet Line 1/;"
                          u"Ab/Not here/;Mei/Not here/;");

    TellGame(RelationLineNotice{2, 3});
    TellGame(RelationLineNotice{1, 0});
    TellGame(RelationLevelNotice{2, 60});
    TellGame(RelationStateNotice{3, RelationState(200)}); // there is none
    TellGame(RelationRemoval{.Role = Mei, .Kind = Friend});
    TellGame(RelationRemoval{.Role = 3, .Kind = RelationKind(9)}); // no list
    TellGame(RelationFriendliness{99, Friend, 0});
    EXPECT_EQ(ReadRows(), u"Ab/Lv60 Warrior Line 3/o;Acffff0000l/Lv5  Far away/;Cy/Lv5 Poet Line 1/;"
                          u"Bo/Not here/;");
    ChooseTab(2);
    EXPECT_EQ(ReadRows(), u"Di/Lv5 Warrior Line 1/o;");
    // The click leaves the rows of tab 2 in place.
    ChooseTab(1); // there is no such list
    EXPECT_EQ(ReadRows(), u"Di/Lv5 Warrior Line 1/o;");
    ChooseTab(3);
    // The list told above held no foe, and yet Bao is still here: a kind that a list does not name
    // keeps its people.
    EXPECT_EQ(ReadRows(), u"Bao/Not here/;");

    // However much of a record is there.
    const auto list = WriteRecord(RelationList{.Relations = {Other(8, Foe, u"Half"), Other(9, Foe, u"Cut")}});
    // The loop stops one byte short of the whole, so the second record is never complete and "Cut"
    // must not appear. "Half" is complete in many of the rounds and must still be listed once.
    for (size_t size = NetMessage::HeaderSize; size < list.size(); ++size)
    {
        MessageSubject::Instance().SetMessage(NetMessage(std::span(list).first(size)));
    }
    EXPECT_EQ(ReadRows(), u"Half/Lv5 Warrior Line 1/o;Bao/Not here/;");
}

TEST_F(RelationMainUITest, NoListGrowsWithoutEnd)
{
    for (uint32_t role = 1; role <= 1000; ++role)
    {
        Add(Other(role, Friend, u"Friend"));
    }
    // A role already offered comes again under another name after a thousand additions. The new
    // name must be found, and the rows must stay at 255, though Mei and 1000 others were offered.
    Add(Other(1, Friend, u"Known"));
    PlayFor(60);
    EXPECT_TRUE(IsListed(RelationKind::Friend, u"Known"));
    EXPECT_EQ(GetRows().size(), 255u);
}

TEST_F(RelationMainUITest, WhatIsKnownOfFriendsAndFoes)
{
    TellGame(RelationGuild{Mei, u"Cranes"});
    EXPECT_EQ(ReadHint(*GetRows()[0]), u"Name: Mei\nNow: Lv18 Poet Line 1\nGuild: Cranes\nSays: A song for a bun\n"
                                       u"No title yet\nFriendship: firm\nNot married\nNo sworn brother\n"
                                       u"Place: Meadow");
    ChooseTab(3);
    // At first a foe's row gives only the general text. His details are read below, after his
    // place has been told.
    EXPECT_EQ(ReadHint(*GetRows()[0]), GetMessageText("Relation_Item"));
    RightClickOn(*GetRows()[0]);
    EXPECT_EQ(ReadMenu(), u"Talk;Forget this foe;Block;");
    PressKey(VK_ESCAPE);
    // This record has no signature, yet the foe's hint below still has his words: the recent
    // contact does not overwrite the foe.
    Add(Other(MeadowPeople::Bao, Recent, u"Bao", 0));
    const std::u16string nothing = u"No title yet\nNot married\nNo sworn brother\n";
    TellGame(RelationPlace{MeadowPeople::Bao, {250, 260}});
    EXPECT_EQ(ReadHint(*GetRows()[0]),
              u"Name: Bao\nNow: Not here\nSays: You will see me again\n" + nothing + u"Seen at: (250,260)");
    // The new record replaces the old one, so the line with his words goes. The place came in a
    // message of its own and must outlast it.
    TellGame(RelationList{.Relations = {Other(MeadowPeople::Bao, Foe, u"Bao", 0)}}); // as on each map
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
    // The state changes while the window is hidden, so the text read at the end has to follow the
    // state and not the last click.
    RelationManager::Instance().SetMyState(RelationState::Busy);
    GoTo(MeadowPlaces::Arrival);
    PlayFor(200);
    RelationMainUI::Instance().Show();
    PlayFor(60);
    // The signature is cut to its first 20 characters, which end with the space after "to".
    EXPECT_EQ(Read(StateText) + u"/" + Read(SignatureEdit), u"Busy/Off to the pond, to ");
}

TEST_F(RelationMainUITest, NobodyWhoAsksIsLeftWaiting)
{
    // These words make Lin ask for friendship, and Enter says yes to her.
    ChatLogic::Instance().Send({.Channel = ChatChannel::Local, .Text = u"Be my friend!"});
    PlayUntil(IsAsked);
    PressKey(VK_RETURN);
    PlayUntil([] { return IsListed(RelationKind::Friend, u"Lin"); });

    ListenToAnswers();
    Ask(1000, u"Ann");
    Ask(1000, u"Ann"); // she is impatient
    // Nobody is answered while the question is open, and the second request does not count as a
    // no.
    EXPECT_EQ(TakeAnswers(), "");
    std::string refusals;
    // A hundred others ask while Ann's question is still open. Each gets a no at once, "1 2;2 2;"
    // and so on, and none takes her place in the box.
    for (uint32_t role = 1; role <= 100; ++role)
    {
        Ask(role, u"Somebody");
        refusals += Format("%u 2;", role);
    }
    EXPECT_EQ(TakeAnswers(), refusals);
    PressKey(VK_RETURN);
    // Two requests from Ann lead to one question and one answer.
    EXPECT_EQ(TakeAnswers(), "1000 1;");
    EXPECT_FALSE(IsAsked());

    Ask(1001, u"Ben");
    ASSERT_TRUE(IsAsked());
    PressKey(VK_ESCAPE);
    EXPECT_EQ(TakeAnswers(), "1001 2;");
    Add(Other(1002, Blocked, u"Cat"));
    Ask(1001, u"Ben"); // he has had his answer
    Ask(1002, u"Cat");
    EXPECT_FALSE(IsAsked());
    // Both are refused without a question: Ben because he was turned down before, Cat because she
    // is blocked.
    EXPECT_EQ(TakeAnswers(), "1001 2;1002 2;");
}

TEST_F(RelationMainUITest, AWordThatHeHasNotReadMarksItsSpeaker)
{
    const auto say = [](ChatChannel channel, const std::u16string& target)
    { TellGame(ChatMessage{{.Channel = channel, .Text = u"Hello", .Speaker = u"Mei", .Target = target}}); };
    say(ChatChannel::Local, GetHero().GetName());
    say(ChatChannel::OwnPrivate, u"Lin");
    // Neither a word on the local channel nor the player's own private one leaves a mark; only
    // Private does so below.
    EXPECT_EQ(ReadRows(), u"Mei/Lv18 Poet Line 1/o;");
    say(ChatChannel::Private, GetHero().GetName());
    EXPECT_EQ(UI::GetPlainText(ReadRows()), u" (*^__^*) Mei/Lv18 Poet Line 1/o;");

    // It stays on the next map, and is there on a list that he comes to.
    TellGame(RelationList{.Relations = {Other(Mei, Friend, u"Mei")}});
    Add(Other(Mei, Recent, u"Mei"));
    ChooseTab(4);
    EXPECT_EQ(UI::GetPlainText(ReadRows()), u" (*^__^*) Mei/Lv5 Warrior Line 1/o;");
    RightClickOn(*GetRows()[0]);
    // Opening the talk takes the mark away, and a further word from her while it is open sets
    // none.
    Click(Widget(TalkButton));
    say(ChatChannel::Private, GetHero().GetName());
    EXPECT_EQ(ReadRows(), u"Mei/Lv5 Warrior Line 1/o;");

    ChatUI::Instance().StartPrivateChat(u"Lin");
    say(ChatChannel::Private, GetHero().GetName());
    EXPECT_EQ(UI::GetPlainText(ReadRows()), u" (*^__^*) Mei/Lv5 Warrior Line 1/o;") << "he reads what Lin says";
    // Turning back to Mei is enough to clear the mark; no new word is needed.
    ChatUI::Instance().StartPrivateChat(u"Mei");
    EXPECT_EQ(ReadRows(), u"Mei/Lv5 Warrior Line 1/o;");
}

TEST_F(RelationMainUITest, AMenuStaysInsideThePictureAndGoesAwayByItself)
{
    const UI::GUIRect picture = Interface.GetLocalRect();
    const auto open = [&]
    {
        // At the last pixel of the corner the menu has no room to the right or below, so it must
        // be moved to end exactly at the picture's edges.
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
    // Each road starts with a freshly opened menu and must close that alone. The window behind it
    // stays, even after Escape.
    for (const auto& leave : roads)
    {
        open();
        leave();
        EXPECT_FALSE(PlayerMenu::Instance().IsShown());
        EXPECT_TRUE(RelationMainUI::Instance().IsShown());
    }

    // He holds an entry and thinks better of it.
    open();
    // Pressing on an entry and letting go elsewhere chooses nothing: the menu stays open, and no
    // question about blocking comes up.
    Drag(Middle(Widget(BlockButton)), {5, 400});
    PlayFor(120);
    EXPECT_TRUE(PlayerMenu::Instance().IsShown());
    ClickAt({5, 400});
    EXPECT_FALSE(PlayerMenu::Instance().IsShown() || IsAsked());

    // The menu is closed by now, so this shows that the player's own name opens none.
    PlayerMenu::Instance().OpenFor(GetHero().GetName());
    EXPECT_FALSE(PlayerMenu::Instance().IsShown());
}
