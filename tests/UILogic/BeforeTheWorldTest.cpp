// The screens from the login form to the world, as a player uses them, and everybody who refuses him something.

#include "core/config/ClientConfig.h"
#include "core/message/GameSession.h"
#include "core/message/NetClient.h"
#include "gui/widget/GUIEdit.h"
#include "gui/widget/GUIListBox.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "platform/VirtualKeys.h"
#include "practice/folder/Packs.h"
#include "practice/folder/Settings.h"
#include "practice/server/Downloads.h"
#include "practice/server/World.h"
#include "session/LogoLogic.h"
#include "tests/GlWindow.h"
#include "tests/SilentServer.h"
#include "tests/UILogic/InterfaceGame.h"

#include <random>

namespace
{
// Widgets, by their ids in the layouts.
constexpr int32_t AccountEdit = 190005, PasswordEdit = 190006, RememberCheck = 190007, CaseKey = 190009,
                  SoftKeys = 190000, BackToLogin = 190225, DeleteRole = 190229, NewRole = 190230, BackToRoles = 190243,
                  CreateRole = 190244, Mage = 190262, NextHair = 190271, FirstRole = 190340, FirstName = 190348,
                  MessageBox = 445000;
constexpr char ServerList[] = "ServerListBox", LineListBox[] = "LineListBox";

class BeforeTheWorldTest : public InterfaceGame
{
protected:
    BeforeTheWorldTest()
    {
        // Window messages go straight to the state machine, the same way that TypeInto sends its
        // characters.
        Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        ServeWorld(Server);
        Machine.SetState(&Machine.GetLogoState());
    }

    // The widget has to exist, for the pointer is not checked. Where a layout may lack it,
    // IsOnScreen is the one to ask.
    UI::IGUIElement& Find(int32_t id) { return *Interface.FindElementByID(id); }
    UI::GUIListBox& FindList(const char* name) { return *UI::As<UI::GUIListBox>(&Widget(name)); }
    bool IsOnScreen(int32_t id)
    {
        const UI::IGUIElement* widget = Interface.FindElementByID(id);
        return widget && widget->IsOnScreen();
    }
    bool IsFormShown() { return IsOnScreen(AccountEdit); }
    // The player has come into the world, or left the game.
    bool HasEnded() const
    {
        const MainStateBase* state = Machine.GetCurrentState();
        return state == &Machine.GetMainState() || state == &Machine.GetExitState();
    }

    // Replaces what the field holds. The click gives it the focus, and it keeps it afterwards, so
    // that callers can press Enter right away.
    void TypeInto(UI::IGUIElement& field, std::u16string_view text)
    {
        UI::As<UI::GUIEdit>(&field)->Clear();
        Click(field);
        for (char16_t unit : text)
        {
            // Characters beyond ASCII come as from an input method: "Yuna 云" makes five WM_CHAR
            // and one WM_IME_CHAR.
            Machine.OnMessage(unit < 0x80 ? WM_CHAR : WM_IME_CHAR, unit, 0);
        }
    }

    // The player reads that text in the message box, and presses a key.
    void Read(std::string_view textKey, uint32_t key = VK_RETURN)
    {
        const UI::IGUIElement& box = Find(MessageBox);
        // Both are needed: the box is one widget for all notices, so being open does not tell
        // which text it shows.
        auto isOpen = [&] { return box.IsOnScreen() && box.GetChild(3)->GetText() == GetMessageText(textKey); };
        constexpr int32_t longest = 30'000;
        // Time passes only while the notice is missing. If it is there already, the key is pressed
        // without a frame in between.
        for (int32_t waited = 0; !isOpen() && waited < longest; waited += FrameTime)
        {
            PlayFor(FrameTime);
        }
        // A failed assertion leaves this method alone: the key is not pressed, but the test that
        // called goes on.
        ASSERT_TRUE(isOpen()) << textKey;
        PressKey(key);
    }

    // Ends when the list is complete, since an Enter before that could meet a server that is not
    // yet offered. The practice world has four of them.
    void GoToServers(std::u16string_view account = u"new_cloud")
    {
        TypeInto(Find(AccountEdit), account);
        PressKey(VK_RETURN);
        PlayUntilIn(Machine.GetLoginState());
        PlayUntil([&] { return FindList(ServerList).GetListCount() == 4; });
    }
    // Enter takes the server that the list offers by itself. Nothing is awaited here, so a test
    // can change the server's answers before it chooses a line.
    void GoToLines()
    {
        GoToServers();
        PressKey(VK_RETURN);
    }
    // The first Enter takes the offered server, the second the offered line. Tests that need roles
    // to be there already pass "somebody" as the account.
    void GoToRoles(std::u16string_view account = u"new_cloud")
    {
        GoToServers(account);
        PressKey(VK_RETURN);
        PressKey(VK_RETURN);
        PlayUntilIn(Machine.GetAdapterState());
    }
    void GoToCreation()
    {
        GoToRoles();
        Click(Find(NewRole));
    }

    // Gives the client an answer as if the role server had sent it. Tests first put an empty
    // handler in place of the server's own, so that this is the one answer to the request.
    void Answer(uint16_t request, uint32_t result) { Tell(RoleAnswer{request, RoleAnswer::Result(result)}); }

    GlWindow Window;
};
}

TEST_F(BeforeTheWorldTest, AStrangerMakesAMageAndEntersTheWorldWithHer)
{
    PlayFor(100);
    EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Closed); // nothing is sent before he asks for it
    // Ticked before the login, so that the account can be read back at the end of the test.
    Click(Find(RememberCheck));
    GoToCreation();
    Click(Find(Mage));
    Click(Find(NextHair));
    // The space at the end is typed on purpose: the role in the session has the name without it.
    TypeInto(*Interface.FindElement("HeroNameEdit"), u"Yuna 云 ");
    PressKey(VK_RETURN);
    PlayUntilIn(Machine.GetMainState());
    EXPECT_EQ(CurrentSession.Role.Name, u"Yuna 云");
    EXPECT_EQ(CurrentSession.Role.Look.Job, 4);
    EXPECT_EQ(CurrentSession.Role.Parts[AvatarPart::Top].Id, 201);
    EXPECT_EQ(ReadLastAccount(), "new_cloud");
}

TEST_F(BeforeTheWorldTest, APasswordCanBeTypedByMouse)
{
    // A key's id is SoftKeys plus its character's code, so 'Q' is 190081. The parent of a key is
    // the board that holds them all.
    UI::IGUIElement& keyboard = *Find(SoftKeys + 'Q').GetParent();
    Click(Find(PasswordEdit));
    // CaseKey switches to capitals and back: the same key gives "q" before it and "Q" after it,
    // while the underscore and the digit are found in either case.
    for (int32_t key : {SoftKeys + 'Q', CaseKey, SoftKeys + 'Q', SoftKeys + '_', CaseKey, SoftKeys + '7'})
    {
        Click(Find(key));
    }
    EXPECT_EQ(Find(PasswordEdit).GetText(), u"qQ_7");
    // Clicks on the keys leave the board open, though they are outside the password field; a click
    // on the other field closes it.
    EXPECT_TRUE(keyboard.IsOnScreen());
    Click(Find(AccountEdit));
    EXPECT_FALSE(keyboard.IsOnScreen());
}

// They may lie beside the fields, which stay.
TEST_F(BeforeTheWorldTest, KeysWithoutABoardComeAndGoAlone)
{
    // The only key is 190065, which is SoftKeys plus 'A'. It lies directly in the login window, so
    // there is no board whose visibility could stand for it.
    Folder.Write("Localization/zh_cn/UI/XML/LogoWin.xml", R"(
        <Login Type="Window" ID="190001" Rectangle="0,0,1024,768">
            <Name Template="T_Edit" ID="190005" Rectangle="100,100,260,126"/>
            <Word Template="T_Edit" ID="190006" Rectangle="100,140,260,166"/>
            <A Template="T_SquareButton" ID="190065" Rectangle="100,200,128,228" Text="a"/>
        </Login>)");
    // The fixture has already entered this state with the usual layout, so it is entered again for
    // the one written above.
    Machine.SetState(&Machine.GetLogoState());
    for (int32_t edit : {PasswordEdit, AccountEdit, PasswordEdit})
    {
        Click(Find(edit));
        EXPECT_EQ(IsOnScreen(SoftKeys + 'A'), edit == PasswordEdit);
    }
    Click(Find(SoftKeys + 'A'));
    EXPECT_EQ(Find(PasswordEdit).GetText(), u"a");
}

TEST_F(BeforeTheWorldTest, TheServerOfTheLastGameIsOfferedInWhateverOrderTheyCome)
{
    // The state is entered without a login, so that the test itself decides which servers come and
    // in what order.
    Machine.SetState(&Machine.GetLoginState());
    auto chosenAfter = [&](uint8_t server, bool isLast, uint8_t preference)
    {
        Tell(ServerGroupRecord{.Id = server, .IsLastLogin = isLast, .Preference = preference});
        PlayFor(100);
        return FindList(ServerList).GetActiveId();
    };
    // A server with neither a last login nor a preference is not chosen for the player, and the
    // list stays without a choice.
    EXPECT_EQ(chosenAfter(1, false, 0), -1);
    EXPECT_EQ(chosenAfter(2, false, 1), 2);
    // The last login wins over server 2, although that one has the higher preference.
    EXPECT_EQ(chosenAfter(3, true, 0), 3);
    // Row 0 holds server 1. Server 4 then comes with the highest preference of all, and still does
    // not replace it.
    FindList(ServerList).ActiveList(0);
    EXPECT_EQ(chosenAfter(4, false, 2), 1) << "the player's own choice stays";
}

TEST_F(BeforeTheWorldTest, ARefusedLoginLeadsBackToTheForm)
{
    // The account field is empty, so the notice comes from a check of the form.
    PressKey(VK_RETURN);
    Read("AccountEmpty");
    // Replaces the answers that the fixture has set; they hold until the next ServeWorld.
    ServeWorld(Server, {LoginAnswers::Login::WrongAccount, {}});
    TypeInto(Find(AccountEdit), u"somebody");
    PressKey(VK_RETURN);
    Read("AccountError");
    EXPECT_TRUE(IsFormShown());
    // An account can also come from the configuration. When it is refused, the form shows it, in
    // place of the "somebody" typed before.
    ClientConfig::Instance().SetParameter(u"userid", u"launched");
    LogIn();
    Read("AccountError");
    EXPECT_EQ(Find(AccountEdit).GetText(), u"launched");
    ServeWorld(Server);
    Click(Find(RememberCheck)); // which leaves both edits
    PressKey(VK_RETURN);
    PlayUntilIn(Machine.GetLoginState());
}

TEST_F(BeforeTheWorldTest, WhoeverRefusesALineSaysWhy)
{
    using Handover = LoginAnswers::Handover;
    // Changes the answers first and then presses Enter on the line that is offered. The answers
    // stay for the key presses that follow.
    auto choose = [&](Handover answer)
    {
        ServeWorld(Server, {LoginAnswers::Login::Accepted, answer});
        PressKey(VK_RETURN);
    };
    GoToLines();
    choose(Handover::LineFull);
    Read("ServerFull");
    PressKey(VK_RETURN); // it is the next one that is offered now
    Read("ServerFull");
    PressKey(VK_RETURN); // and none after it
    Read("MustSelectLine");
    // After the offers have run out, the player has to move the choice himself before Enter asks
    // for a line again.
    PressKey(VK_DOWN);
    PressKey(VK_RETURN);
    Read("ServerFull");
    FindList(LineListBox).ActiveList(3);
    PressKey(VK_RETURN);
    Read("ServerOffline");

    Tell(GameServerAnswer{.Group = 2, .Given = Handover::LineFull}); // another server, which the player sees then
    Read("ServerFull");
    PressKey(VK_RETURN);
    // The name is that of group 2 from the answer above: Enter has taken the server that the
    // answer pointed to.
    EXPECT_EQ(CurrentSession.Server, u"Lantern Cape");
}

TEST_F(BeforeTheWorldTest, TheAccountIsTakenOutOfAnotherGame)
{
    GoToLines();
    ServeWorld(Server, {LoginAnswers::Login::Accepted, LoginAnswers::Handover::AccountInGame});
    PressKey(VK_RETURN);
    // Escape declines to throw the other player out and leads back to the servers, so server and
    // line have to be chosen again below.
    Read("KickGamePlayer", VK_ESCAPE);
    EXPECT_TRUE(Widget(ServerList).IsOnScreen());
    PressKey(VK_RETURN);
    PressKey(VK_RETURN);
    // Now Enter agrees, and the game goes on to the roles although the server's answers have not
    // been changed.
    Read("KickGamePlayer");
    PlayUntilIn(Machine.GetAdapterState());
}

TEST_F(BeforeTheWorldTest, AfterTooManyLoginsTheGameWaitsAndTriesAgain)
{
    GoToLines();
    ServeWorld(Server, {LoginAnswers::Login::Accepted, LoginAnswers::Handover::LoginRepeated});
    PressKey(VK_RETURN);
    Read("ContinuallyLogin");
    // The server accepts from now on. No key is pressed after the notice, so the second try has to
    // be the game's own.
    ServeWorld(Server);
    PlayFor(25'000);
    PlayUntilIn(Machine.GetAdapterState());
}

// However far he has come: from each screen the player can log in anew.
TEST_F(BeforeTheWorldTest, AServerThatIsSilentOrGoneLeadsBackToTheLogin)
{
    // GoThere brings the player to a screen while the server still answers, Ask makes the request
    // named by Ignored, and Notice is what he reads when no answer comes.
    struct Case
    {
        std::function<void()> GoThere;
        uint16_t Ignored;
        std::function<void()> Ask;
        const char* Notice;
    };
    // Two cases start from the lines, because one Enter there leads to two requests: the choice of
    // the line, and then the login to the game server.
    const Case cases[] = {
        {[] {}, LoginRequest::Identifier, [&] { TypeInto(Find(AccountEdit), u"new"), PressKey(VK_RETURN); },
         "RefreshBrowser"},
        {[&] { GoToLines(); }, LineChoice::Identifier, [&] { PressKey(VK_RETURN); }, "QuestGameServerInfoFailed"},
        {[&] { GoToLines(); }, GameServerLogin::Identifier, [&] { PressKey(VK_RETURN); }, "ConnectGameServerFailed"},
        {[&] { GoToRoles(u"somebody"); }, EnterWorldRequest::Identifier, [&] { PressKey(VK_RETURN); },
         "QuestGameServerInfoFailed"},
        {[&] { GoToCreation(); }, CreateRoleRequest::Identifier,
         [&] { TypeInto(*Interface.FindElement("HeroNameEdit"), u"Yuna"), PressKey(VK_RETURN); },
         "QuestGameServerInfoFailed"},
    };
    for (const Case& c : cases)
    {
        // Each case runs twice, with a server that keeps silent and with one that hangs up. Both
        // end at the login form, which is where the next round begins.
        for (bool isGone : {false, true})
        {
            SCOPED_TRACE(c.Ignored);
            // Brings back the handler that the round before has replaced; without it GoThere could
            // get stuck.
            ServeWorld(Server);
            c.GoThere();
            // Set after GoThere, which may need this very request answered. isGone is copied,
            // because the handler can outlast this round of the loop.
            Server.On(c.Ignored, [&, isGone](const NetMessage&) { isGone ? Server.HangUp() : void(); });
            c.Ask();
            // The two ways also try both keys: Escape closes the notice of a lost connection,
            // Enter that of a missing answer.
            isGone ? Read("DisconnectServer", VK_ESCAPE) : Read(c.Notice);
            EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetLogoState());
            EXPECT_TRUE(IsFormShown());
        }
    }
}

// The player hears of it only when he wants something more from it.
TEST_F(BeforeTheWorldTest, ALoginServerMayHangUpOnceItHasAnswered)
{
    // The answer repeats the group and line of the request, and the connection ends right after
    // it, so the client finds it gone at its next wish.
    const auto answerAndLeave = [this](LoginAnswers::Handover answer)
    {
        Server.On<LineChoice>(
            [this, answer](const LineChoice& choice)
            {
                Server.Send(GameServerAnswer{.Address = "127.0.0.1",
                                             .Ticket = PracticeTicket,
                                             .Port = Server.GetPort(),
                                             .Group = choice.Group,
                                             .Given = answer,
                                             .Line = choice.Line,
                                             .Account = {}});
                Server.HangUp();
            });
    };
    GoToLines();
    answerAndLeave(LoginAnswers::Handover::LineFull);
    PressKey(VK_RETURN);
    Read("ServerFull");
    // The connection is already lost here, and for a whole second the player is not bothered with
    // it.
    PlayFor(1000);
    EXPECT_FALSE(Find(MessageBox).IsOnScreen());
    const uint64_t chosen = Clock::Milliseconds();
    PressKey(VK_RETURN);
    Read("DisconnectServer");
    // The loss has to be noticed at once, and not by waiting in vain for an answer.
    EXPECT_LT(Clock::Milliseconds() - chosen, 1000u);
    EXPECT_TRUE(IsFormShown());

    PracticeDownloads downloads;
    // Something for the game to miss: the robe is in the list of downloads, but is not fetched in
    // this test.
    Folder.Write("served/Mod/Object/Avatar/Robe.idx", "a robe");
    PackServed("served");
    downloads.Serve("served");
    ResourceDownloadManager& manager = ResourceDownloadManager::Instance();
    manager.SetUp(downloads.GetAddress(), "", "");
    // The pack counts as ready until the list shows that something is missing, so the loop ends
    // when it no longer does.
    while (manager.IsRolePackReady()) // until the list of what there is has come; nobody fetches the rest
    {
        manager.Turn(10);
        manager.Update();
    }
    GoToLines();
    answerAndLeave(LoginAnswers::Handover::Accepted);
    PressKey(VK_RETURN);
    // The login server is gone while the game still waits for the clothes. The notice about them
    // has to stay, with no word of the lost connection.
    PlayUntil([] { return NetClient::Instance().GetState() == NetClient::State::Lost; });
    PlayFor(1000);
    EXPECT_TRUE(Find(MessageBox).GetChild(3)->GetText().starts_with(u"Downloading new clothes"));
    PressKey(VK_RETURN); // he does without it
    PlayUntilIn(Machine.GetAdapterState());
}

TEST_F(BeforeTheWorldTest, TheGameGoesOnWhileItLooksForAServer)
{
    SilentServer silent;
    auto setLoginServer = [](uint16_t port)
    {
        // The port is read from the settings, so they have to be written first and then loaded
        // again.
        WriteSettings(".", port);
        ClientConfig::Instance().Reload();
    };
    // The connection is still being tried after a second and a half, and the box counts down: from
    // there it shows 9 seconds for the login server and 19 for the game server, which is given
    // more time.
    auto expectWait = [&](const std::u16string& secondsLeft)
    {
        PlayFor(1500); // and not a moment more
        EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Connecting);
        EXPECT_NE(Find(MessageBox).GetChild(3)->GetText().find(secondsLeft), std::u16string::npos);
    };
    TypeInto(Find(AccountEdit), u"somebody");
    setLoginServer(silent.GetPort());
    PressKey(VK_RETURN);
    expectWait(u"9 ");
    Read("ServerNotOpen");
    EXPECT_TRUE(IsFormShown());

    PressKey(VK_RETURN);
    PlayFor(500);
    // Leaving the screen in the middle of the attempt has to end it: five seconds later the
    // connection is closed and no late notice has come up.
    Machine.SetState(&Machine.GetLogoState());
    PlayFor(5000);
    EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Closed);
    EXPECT_FALSE(Find(MessageBox).IsOnScreen());

    setLoginServer(Server.GetPort());
    GoToLines();
    // The login server works again, but sends the client on to a game server that does not
    // respond.
    Server.On<LineChoice>([&](const LineChoice&)
                          { Server.Send(GameServerAnswer{.Address = "127.0.0.1", .Port = silent.GetPort()}); });
    PressKey(VK_RETURN);
    PlayUntil([] { return NetClient::Instance().GetState() == NetClient::State::Connecting; });
    expectWait(u"19 ");
    Read("ConnectGameServerFailed");
    EXPECT_TRUE(IsFormShown());
}

TEST_F(BeforeTheWorldTest, NamesAreCheckedBeforeTheServerHearsThem)
{
    // Three entries with a space between them. The middle one needs both its parts, in any order:
    // "foxyred" is refused here, while "redhead" passes below.
    Folder.Write("Settings/Sys/Filter.dat", "damn red%fox 坏人");
    GoToCreation();
    UI::IGUIElement& field = *Interface.FindElement("HeroNameEdit");
    // A Chinese character counts as two, and a name needs 4 to 16. So "Lin" with 3 and "云" with 2
    // are too short, and nine letters with four such characters make 17. An empty field has a
    // notice of its own.
    const std::pair<const char16_t*, const char*> cases[] = {
        {u"", "RoleName"},
        {u"      ", "NameDemand"},
        {u"Lin", "NameDemand"},
        {u"云", "NameDemand"},
        {u"abcdefghi云云云云", "NameDemand"},
        {u"Mudamned", "NameIllegal"},
        {u"foxyred", "NameIllegal"},
        {u"一坏人云", "NameIllegal"},
        {u"{damn}", "NameIllegal"},
    };
    for (auto [name, notice] : cases)
    {
        TypeInto(field, name);
        // These names are confirmed with the button and the ones below with Enter, so both ways
        // pass through the check.
        Click(Find(CreateRole));
        Read(notice);
    }
    Server.On<CreateRoleRequest>([](const auto&) {});
    // The shortest and the longest name allowed, with 4 and 16, and one with half of a forbidden
    // pair. The server's refusal proves that they got past the check.
    for (const char16_t* name : {u"云云", u"abcdefgh云云云云", u"redhead"})
    {
        TypeInto(field, name);
        PressKey(VK_RETURN);
        Answer(CreateRoleRequest::Identifier, 5);
        Read("NameRegistered");
        EXPECT_EQ(field.GetText(), name); // to be changed
    }
}

TEST_F(BeforeTheWorldTest, EachRefusalOfTheRoleServerHasItsText)
{
    GoToCreation();
    Server.On<CreateRoleRequest>([](const auto&) {});
    TypeInto(*Interface.FindElement("HeroNameEdit"), u"Yuna");
    // The last number is one without a text of its own, which gets the general notice. The name
    // stays in the field, so each round needs no more than Enter.
    for (auto [result, notice] : {std::pair(2, "NameDemand"),
                                  {3, "NameIllegal"},
                                  {4, "OnlyOneRole"},
                                  {5, "NameRegistered"},
                                  {99, "GetRoleFaild"}})
    {
        PressKey(VK_RETURN);
        Answer(CreateRoleRequest::Identifier, uint32_t(result));
        Read(notice);
    }
    Answer(CreateRoleRequest::Identifier, 1); // nobody has asked
    EXPECT_FALSE(Find(MessageBox).IsOnScreen());

    Machine.SetState(&Machine.GetLogoState());
    GoToRoles(u"somebody");
    Server.On<DeleteRoleRequest>([](const auto&) {});
    // 8 is left out, because it is the answer that removes a role. Each round asks anew: the
    // button opens a question, and Enter agrees to it.
    for (auto [result, notice] : {std::pair(6, "CanNotDeleteRole"),
                                  {7, "DeleteRoleError"},
                                  {9, "CanNotDeleteRole1"},
                                  {10, "CanNotDeleteRole1"},
                                  {99, "DeleteRoleError"}})
    {
        Click(Find(DeleteRole));
        PressKey(VK_RETURN);
        Answer(DeleteRoleRequest::Identifier, uint32_t(result));
        Read(notice);
    }
    // This account has a role already, so the wish for another is turned down without an answer
    // from the server.
    Click(Find(NewRole));
    Read("OneAccountOneRole");
    Server.On<EnterWorldRequest>([](const auto&) {});
    PressKey(VK_RETURN);
    Answer(EnterWorldRequest::Identifier, 1); // which refuses nothing: he goes on waiting
    EXPECT_EQ(Find(MessageBox).GetChild(3)->GetText(), GetMessageText("EnterGame"));
    Answer(EnterWorldRequest::Identifier, 7);
    Read("GetRoleFaild");
    PressKey(VK_RETURN); // he may try again
    // The text is the same as for 7, but what follows differs: 7 leaves him at his roles, and 11
    // leads back to the login form.
    Answer(EnterWorldRequest::Identifier, 11);
    Read("GetRoleFaild");
    EXPECT_TRUE(IsFormShown());
}

// Answers to deletions may be late, and repeated: each ends the role that it is about.
TEST_F(BeforeTheWorldTest, OnlyTheDeletedRolesLeave)
{
    GoToRoles(u"somebody");
    Server.On<DeleteRoleRequest>([](const auto&) {});
    // Three requests are open at once: two for the first role and one for the second. The answers
    // told below name no role, so they have to be matched in the order of asking.
    for (int32_t role : {FirstRole, FirstRole, FirstRole + 1})
    {
        Click(Find(role));
        Click(Find(DeleteRole));
        PressKey(VK_RETURN);
    }
    Answer(DeleteRoleRequest::Identifier, 8);
    // The first role is gone and the second has moved up into its place, which leaves the second
    // place empty.
    EXPECT_EQ(Find(FirstName).GetText(), u"Yun 云");
    EXPECT_FALSE(Find(FirstRole + 1).IsOnScreen());
    Answer(DeleteRoleRequest::Identifier, 7); // the second wish for the first one
    Read("DeleteRoleError");
    EXPECT_TRUE(Find(FirstRole).IsOnScreen());
    Answer(DeleteRoleRequest::Identifier, 8);
    // One answer more than there were requests; it has to be harmless.
    Answer(DeleteRoleRequest::Identifier, 8);
    EXPECT_FALSE(Find(FirstRole).IsOnScreen());
    PressKey(VK_RETURN);
    Read("NoSelcetedRole");
    Click(Find(BackToLogin));
    EXPECT_TRUE(IsFormShown());
    // The account is still in the form, although the player has not asked to have it remembered.
    EXPECT_EQ(Find(AccountEdit).GetText(), u"somebody");
}

// Clicks and keys anywhere, and answers that nobody has asked for: a player with some patience comes through.
TEST_F(BeforeTheWorldTest, WhateverHappensThereIsAWayIntoTheWorld)
{
    // Starts from the default seed, so every run makes the same choices.
    std::mt19937 random;
    auto any = [&](uint32_t count) { return uint32_t(random() % count); };
    auto act = [&]
    {
        constexpr uint32_t keys[] = {VK_RETURN, VK_ESCAPE, VK_TAB, VK_UP, VK_DOWN};
        constexpr LoginAnswers::Handover handovers[] = {LoginAnswers::Handover::AccountInGame,
                                                        LoginAnswers::Handover::LoginRepeated};
        switch (any(5))
        {
        case 0: PressKey(keys[any(std::size(keys))]); break;
        // Four request numbers from 10002 on, with results from 0 to 12, whether or not something
        // was asked.
        case 1: Answer(uint16_t(10002 + any(4)), any(13)); break;
        case 2: Tell(GameServerAnswer{.Given = handovers[any(2)]}); break;
        // Two of the five numbers end here, so clicks are the most frequent.
        default: ClickAt({float(any(1024)), float(any(768))}); break;
        }
        PlayFor(FrameTime);
    };
    for (int game = 0; game < 10; ++game)
    {
        SCOPED_TRACE(game);
        Machine.SetState(&Machine.GetLogoState());
        // Even games begin at the roles and odd ones at the servers, so the disorder starts from
        // both.
        game % 2 == 0 ? GoToRoles() : GoToServers();
        for (int i = 0; i < 100 && !HasEnded(); ++i)
        {
            act();
        }
        // The patient player: each turn he waits a second, takes one step out of a dead end if he
        // sees one, and presses Enter.
        for (int i = 0; i < 100 && !HasEnded(); ++i)
        {
            PlayFor(1000);
            // An open box is answered first, by the Enter below; the buttons under it are left
            // alone meanwhile.
            const bool isAsked = IsOnScreen(MessageBox);
            if (!isAsked && IsOnScreen(BackToRoles))
            {
                Click(Find(BackToRoles));
            }
            else if (!isAsked && IsOnScreen(BackToLogin) && !IsOnScreen(FirstRole))
            {
                Click(Find(BackToLogin));
                TypeInto(Find(AccountEdit), Format(u"player%d-%d", game, i)); // who has heroes
            }
            PressKey(VK_RETURN);
        }
        // Leaving the game counts as well, since a random click or key may have led there.
        EXPECT_TRUE(HasEnded());
    }
}
