/*
 * Tests the windows around quests: the offer, the quest book and the panel that traces open
 * quests. The fixture writes its own quest tables before the game enters the world, and the tests
 * then feed the game records directly through Give, Offer and the Tell methods. The handlers on
 * the server's side only collect the bytes of what the game asks. TakeAsked plays until some have
 * come and hands them over, to be compared with the one record expected. As no answer follows, a
 * quest changes only when a test says so.
 */
#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/RandomGame.h"
#include "UILogic/quest/CQuestTraceUI.h"
#include "UILogic/quest/NpcTalkUI.h"
#include "UILogic/quest/QstInfoUI.h"
#include "UILogic/quest/QstViewUI.h"
#include "UILogic/quest/QuestText.h"
#include "UILogic/tooltip/SuspendMng.h"

namespace
{
using enum QuestState;

constexpr uint32_t Smith = 2001, Keeper = 2002, Trainer = 2004;
// The first place is 7 units from the trainer, where his offer stays open. The second is 13 from
// him, where it closes.
constexpr glm::vec2 BesideTrainer = MeadowPlaces::Trainer - glm::vec2(7, 0), Away = BesideTrainer - glm::vec2(6, 0);
// The quests from FirstOfMany on are the twenty that WriteTables makes in a loop, 200 to 219.
constexpr uint32_t Hunt = 101, Errand = 102, Nameless = 103, FirstOfMany = 200; // quests
constexpr uint32_t Wolves = 1, TalkToKeeper = 2;                                // targets
constexpr int32_t AcceptButton = 350002, LaterButton = 350003, CompleteButton = 350004, TalkArea = 350001;
constexpr int32_t BookTabs = 360002, BookCount = 360010, GiveUpButton = 360008, BookArea = 360004, BookList = 360003;
constexpr int32_t TalkWindow = 350009, BookWindow = 360001, PanelWindow = 351001, PanelList = 351100,
                  NextPageButton = 351009;
constexpr ThingPlace Token{ContainerType::QuestBag, 0};

// The player is in the meadow. The quests are the test's own, and nobody answers what he asks.
class QuestWindowsTest : public RandomGame
{
protected:
    QuestWindowsTest()
    {
        // The tables have to lie in the folder before the game enters the world and reads them.
        WriteTables();
        EnterWorld();
        PlayUntil([]
                  { return GetHero().CanAct() && FindThing(Token) && GameObjectManager::Instance().FindNPC(Trainer); });
        // Set only after the world is entered, so the constructor's own waiting is served as
        // usual. From here on these requests get no answer. The bytes are appended, so two
        // requests that come together lie end to end and equal no single record.
        for (uint16_t request :
             {TalkRequest::Identifier, QuestOfferRequest::Identifier, AcceptQuestRequest::Identifier,
              SubmitQuestRequest::Identifier, GiveUpQuestRequest::Identifier, QuestListRequest::Identifier})
        {
            Server.On(request, [this](const NetMessage& record)
                      { Asked.insert(Asked.end(), record.GetData().begin(), record.GetData().end()); });
        }
    }

    void WriteTables()
    {
        const std::string root = ClientConfig::Instance().GetLocalizationPath(), settings = root + "Settings/Sys/";
        std::string quests, texts;
        for (uint32_t i = 0; i < 20; ++i)
        {
            // The maps run 1, 2, 3, 1 and so on, so 202, 205 and each third quest after them wait
            // on map 3.
            quests += Format("<A ID='%u' Responder='Smith' ResponderMap='%u'/>", FirstOfMany + i,
                             i % 3 + 1); // there is no third map
            texts += Format("<A ID='%u' Title='Quest %u'/>", FirstOfMany + i, i);
        }
        constexpr const char* places =
            "Giver='Smith' GiverMap='1' GiverPos='-11,6' Responder='Keeper' ResponderMap='1' "
            "ResponderPos='7,10'";
        // The three quests share the same places. Quest 103 has neither a reward here nor a title
        // in the texts below.
        Folder.Write(settings + "Quest/Quest.xml",
                     Format("<T><A ID='101' RewardID='1' %s/><A ID='102' RewardID='2' %s/><A ID='103' %s/>", places,
                            places, places) +
                         quests + "</T>");
        // Wolves needs a count of three. The second target leads to the keeper, who is also the
        // one that Hunt and Errand are reported to.
        Folder.Write(settings + "Quest/QuestTarget.xml", R"(<T>
            <A ID="1" QuestTargetType="1" TargetCount="3" TargetMap="1" TargetPos="-12,4"/>
            <A ID="2" QuestTargetType="2" TargetCount="1" TargetMap="1" TargetPos="7,10" TargetObjectName="Keeper"/></T>)");
        // The first reward has one thing for everybody and a choice of several. Among them is 99,
        // which is missing from the table of things written next. The second reward offers only a
        // choice, limited by class.
        Folder.Write(settings + "Quest/QuestReward.xml", R"(<T>
            <A ID="1" Money="10203" ConstantThing="1" VariableThing="11,99,12,13"/>
            <A ID="2" VariableThing="11,12,13" ClassCompatible="1"/></T>)");
        Folder.Write(settings + "Thing/ThingInfo.xml", R"(<T><Item><A ID="1" ThingID="8001"/></Item><Equipment>
            <A ID="11" ThingID="20001"/><A ID="12" ThingID="20002"/><A ID="13" ThingID="20040"/></Equipment></T>)");
        // Thirty lines are more than the text areas show at once, so the rewards and the links
        // below them have to be scrolled to.
        std::string story;
        for (int line = 0; line < 30; ++line)
        {
            story += "It is a long story.&#10;";
        }
        // Words in braces become a link to the spot named after the bar. The talk of quest 101
        // also has a brace that is never closed, and the name of the second target begins with a
        // colour mark, so odd texts pass through the windows as well.
        Folder.Write(
            root + "Text/QuestLocale.xml",
            "<T><Target><A TargetID='1' String='Wolves'/><A TargetID='2' String='|cffff0000Lan'/></Target><Quest>"
            "<A ID='101' Title='A hunt whose title is longer than the panel can ever be wide' "
            "GiverTalk='Hunt {the wolves|Target0}, {please' QuestDescription='" +
                story +
                "' QuestTargetDescription2='Hunt, and tell {Lan, the keeper of the storehouse beside the "
                "square|Responder}.'/><A ID='102' Title='An errand' QuestDescription='Ask {Han|Giver}.' "
                "TalkDescription='Tell {Han|Giver}!'/>" +
                texts +
                "</Quest><Color><QuestTraceTitleCompleted Value='0xFF00FF00'/>"
                "<QuestTraceCompletedTracedTarget Value='0xFF00FF00'/>"
                "<QuestTraceCompletedTargetCount Value='0xFF00FF00'/></Color></T>");
        Folder.Write(root + "Scene/SceneMap.xml", "<T><Map ID='1' Name='Meadow'/>"
                                                  "<Map ID='2' Name='Harbour'/></T>");
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    void WalkTo(const glm::vec2& place)
    {
        bool isOver = false;
        ObjectWalk::Instance().WalkTo(place, ObjectWalk::ThisMap, [&](bool) { isOver = true; });
        // The callback writes to a local variable, so the method may not return before it has run.
        // It is called with a result that is ignored here: a walk that ends early also ends the
        // wait, and callers get no promise that he has arrived.
        while (!isOver)
        {
            PlayFor(100);
        }
    }
    static bool IsTalkOpen() { return QstViewUI::Instance().IsShown(); }

    // With one quest.
    static std::vector<QuestDescription> MakeList(uint32_t quest, QuestState state,
                                                  const std::vector<uint32_t>& targets = {})
    {
        // The order value falls as the id rises, so 101 has a higher one than 200.
        QuestDescription description{.Quest = quest, .State = state, .OrderValue = UINT32_MAX - quest};
        for (size_t i = 0; i < targets.size(); ++i)
        {
            description.Targets[i].Id = targets[i];
        }
        return {description};
    }
    static void Give(uint32_t quest, QuestState state, const std::vector<uint32_t>& targets = {})
    {
        // A list of one quest adds to those already known. TheBookHasManyQuests relies on this
        // when it gives its twenty one after another.
        TellGame(QuestList{MakeList(quest, state, targets)});
    }
    static void TellChange(uint32_t quest, QuestState state, const std::vector<uint32_t>& targets = {})
    {
        TellGame(QuestListUpdate{true, MakeList(quest, state, targets)});
    }
    static void TellState(uint32_t quest, QuestState state)
    {
        TellGame(QuestStateNotice{.Quest = quest, .State = state});
    }
    static void TellCount(uint32_t quest, uint8_t count, bool isDone = false)
    {
        TellGame(QuestProgress{.Quest = quest, .IsDone = isDone, .Count = count});
    }
    static void Offer(uint32_t npc, uint32_t quest, const ThingPlace& item = {})
    {
        TellGame(QuestOffer{.Npc = npc, .Quest = quest, .Thing = item});
    }

    // What the game asks the server within half a minute; empty for nothing.
    std::vector<std::byte> TakeAsked()
    {
        std::vector<std::byte> asked;
        for (int32_t i = 0; i < 300 && asked.empty(); ++i)
        {
            PlayFor(100);
            // The handlers fill Asked from the server's side, so the server stands still while the
            // bytes are taken. The pause ends with each round, before the next stretch of play.
            // The exchange leaves Asked empty, so no request is seen twice.
            const auto pause = Server.Pause();
            asked = std::exchange(Asked, {});
        }
        return asked;
    }
    void ScrollDown(const UI::IGUIElement& area)
    {
        const UI::GUIPoint point = Middle(area);
        // Twenty notches of 120 at once, negative for downwards, which is enough to reach the end
        // of the texts used here. The distance goes into the high word and the low word stays 0,
        // for no key held.
        Machine.OnMessage(WM_MOUSEWHEEL, uintptr_t(PackWords(0, -20 * 120)),
                          PackWords(int32_t(point.X), int32_t(point.Y)));
    }
    void ClickLink(UI::IGUIElement* link)
    {
        // A missing link is reported here and not dereferenced. The assertion leaves only this
        // method, so the test goes on and then usually finds that nothing was asked.
        ASSERT_TRUE(link);
        Click(*link);
    }

    std::vector<std::byte> Asked;
};
}

TEST_F(QuestWindowsTest, AnOfferIsOpenAsLongAsItStands)
{
    Give(Hunt, Acceptable);
    WalkTo(BesideTrainer);
    Offer(Smith, Hunt); // who is too far away
    EXPECT_FALSE(IsTalkOpen());
    EXPECT_EQ(QstViewUI::Instance().GetQuest(), 0u);
    Offer(Trainer, Nameless);
    EXPECT_FALSE(IsTalkOpen());
    Offer(0, Nameless, Token);
    // An offer that does not open must not leave the thing it came from locked.
    EXPECT_FALSE(FindThing(Token)->IsLocked());

    const std::pair<const char*, std::function<void()>> ends[] = {
        {"later", [&] { Click(Widget(LaterButton)); }},
        {"he walks off", [&] { WalkTo(Away); }},
        {"another talk", [] { NPCTalkManager::Instance().TalkTo(*GameObjectManager::Instance().FindNPC(Trainer)); }},
        {"the quest changes", [] { TellState(Hunt, InProgress); }},
    };
    for (const auto& [name, end] : ends)
    {
        SCOPED_TRACE(name);
        // Needed in every round, since one of the endings takes him out of reach.
        WalkTo(BesideTrainer);
        Offer(Trainer, Hunt);
        TellChange(Hunt, Acceptable); // the book asks for them at any time
        PlayFor(100);
        EXPECT_TRUE(IsTalkOpen());
        EXPECT_EQ(QstViewUI::Instance().GetQuest(), Hunt);
        // The giver's words name Target0, but the record sent above lists no targets, so there
        // must be no link to one.
        EXPECT_FALSE(FindQuestLink(Widget(TalkArea), Hunt, QuestSpot::FirstTarget));
        end();
        PlayFor(100);
        EXPECT_FALSE(IsTalkOpen());
    }
}

TEST_F(QuestWindowsTest, AnOfferLiesWhereTheTalkWas)
{
    constexpr int32_t talk = 170009;
    WalkTo(BesideTrainer);
    Give(Hunt, Acceptable);
    for (const UI::GUIPoint corner : {UI::GUIPoint{300, 100}, {8, 700}})
    {
        // The second corner is so low that the window would stick out at the bottom, and there it
        // is moved up. On a screen 768 high, a window of 400 would lie at 368 instead of 700.
        Widget(talk).SetPosition(corner);
        Offer(Trainer, Hunt);
        EXPECT_EQ(Widget(TalkWindow).GetPosition().X, corner.X);
        EXPECT_EQ(Widget(TalkWindow).GetPosition().Y,
                  std::min(corner.Y, Interface.GetLocalRect().Bottom - Widget(TalkWindow).GetLocalRect().GetHeight()));
    }
}

TEST_F(QuestWindowsTest, AThingThatOffersAQuestIsHeldMeanwhile)
{
    const auto isHeld = [] { return FindThing(Token)->IsLocked(); };
    Give(Hunt, Acceptable);
    Offer(0, Hunt, Token);
    EXPECT_TRUE(IsTalkOpen() && isHeld());
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(IsTalkOpen() || isHeld());
    Offer(0, Hunt, Token);
    Click(Widget(AcceptButton));
    EXPECT_FALSE(IsTalkOpen());
    // Escape has released the thing, but accepting keeps it: it stays locked while the request
    // waits for an answer, and here none comes.
    EXPECT_TRUE(isHeld());
    EXPECT_EQ(TakeAsked(), WriteRecord(AcceptQuestRequest{.Quest = Hunt, .Thing = Token}));
}

TEST_F(QuestWindowsTest, HeChoosesHisReward)
{
    WalkTo(BesideTrainer);
    Give(Hunt, InProgress, {Wolves});
    Offer(Trainer, Hunt);
    Click(Widget(CompleteButton)); // too early
    EXPECT_TRUE(IsTalkOpen());
    TellState(Hunt, Completable);
    PlayFor(100);
    // The offer was made for a quest in progress. The new state closes it, and the server has to
    // offer the quest again before he can complete it.
    EXPECT_FALSE(IsTalkOpen());

    Offer(Trainer, Hunt);
    Click(Widget(CompleteButton));
    // With nothing chosen there is only a message, and the window stays open for him to choose.
    // Return closes the message.
    EXPECT_TRUE(IsTalkOpen() && GetMessageBox().IsVisible());
    PressKey(VK_RETURN);
    ScrollDown(Widget(TalkArea));
    const auto getCell = [&](int32_t id) -> UI::IGUIElement& { return *Widget(TalkArea).FindChildByID(id); };
    // The cell of the constant thing is no choice. Of the two clicks after it the later one
    // counts, so the request carries 2.
    Click(getCell(0)); // which everybody gets
    Click(getCell(1));
    Mouse(WM_MOUSEMOVE, Middle(getCell(2)));
    EXPECT_TRUE(SuspendMng::Instance().IsVisible());
    Click(getCell(2));
    // Thing 99 gets no cell and leaves no gap, so the choices end at 3.
    EXPECT_FALSE(Widget(TalkArea).FindChildByID(4)) << "a thing that nobody knows";
    Click(Widget(CompleteButton));
    EXPECT_EQ(TakeAsked(), WriteRecord(SubmitQuestRequest{Trainer, Hunt, 2}));

    GetHero().SetRole({.Name = u"Mage", .Level = 5, .Look = {.Sex = 1, .Race = 2, .Job = 4}});
    Give(Errand, Completable);
    Offer(Trainer, Errand);
    EXPECT_FALSE(Widget(TalkArea).FindChildByID(1)) << "that of another class";
    Click(Widget(CompleteButton));
    // No cell was clicked, yet 2 is sent. That is the thing's place in the reward's list, and it
    // does not move up when the first cell is left out.
    EXPECT_EQ(TakeAsked(), WriteRecord(SubmitQuestRequest{Trainer, Errand, 2}));

    Give(FirstOfMany, Completable); // for nothing
    Offer(Trainer, FirstOfMany);
    Click(Widget(CompleteButton));
    // This quest has no reward, so nothing has to be chosen first and the request carries 0.
    EXPECT_EQ(TakeAsked(), WriteRecord(SubmitQuestRequest{Trainer, FirstOfMany, 0}));
}

TEST_F(QuestWindowsTest, LinksLeadToWhoWaitsThere)
{
    CQuestTraceUI& panel = CQuestTraceUI::Instance();
    Give(Hunt, InProgress, {Wolves, TalkToKeeper});
    Give(Errand, Acceptable);
    PlayFor(100);
    // Plays a press on the ground that is never released, so he keeps walking after the mouse. The
    // link clicked next has to take over from that walk.
    ShowLayerEventList::Instance().Notify(
        [](ShowLayerEvent& listener) {
            listener.OnMouseObject(MouseButton::LeftDown, ShowLayerEvent::NoObject, {1, 0, 1});
        });
    PlayFor(2500);
    EXPECT_TRUE(ObjectWalk::Instance().IsStillMoveActive());
    ClickLink(panel.FindLink(Hunt, QuestSpot(4)));
    EXPECT_EQ(TakeAsked(), WriteRecord(TalkRequest{Keeper}));
    // The wolves are done, which leaves the keeper as the only open target. The title in row 0
    // must now lead to him, just as row 2 does.
    TellCount(Hunt, 3, true);
    PlayFor(100);
    for (const int32_t row : {0, 2}) // the title leads to what is open, and a line also beside its link
    {
        const UI::GUIRect line = UI::As<UI::GUIListBox>(&Widget(PanelList))->GetListItem(row)->GetRect();
        // The point lies 12 units from the right edge, beside the words of the link, and has to
        // work like the link itself.
        ClickAt({line.Right - 12, line.Top + 5}); // he is there already
        EXPECT_EQ(TakeAsked(), WriteRecord(TalkRequest{Keeper})) << row;
    }
    TellGame(QuestTalk{Keeper, Errand});
    EXPECT_TRUE(NpcTalkUI::Instance().IsShown());
    const auto& talk = *UI::As<UI::GUIText>(&Widget(170010));
    // The source has braces around Han and the name of the spot; of these only the word may be
    // left for the reader.
    EXPECT_EQ(UI::GetPlainText(talk.GetText(), talk.GetRules()), u"Tell Han!");

    PressKey('Q');
    Click(*UI::As<UI::GUITabBar>(&Widget(BookTabs))->GetTabButton(1));
    EXPECT_EQ(TakeAsked(), WriteRecord(QuestListRequest()));
    ClickLink(FindQuestLink(Widget(BookTabs), Errand, QuestSpot::Giver));
    // Asked from the book, the errand leads to its giver, while the offer and the panel above led
    // to the keeper.
    EXPECT_EQ(TakeAsked(), WriteRecord(TalkRequest{Smith}));
}

TEST_F(QuestWindowsTest, ThePanelMarksWhatIsDone)
{
    struct Line : UI::GUIText
    {
        using GUIText::GetLinkColor;
    };
    // Whether the words of each line have the colour for it, and its link.
    const auto readMarks = [this]
    {
        PlayFor(100);
        std::string marks;
        const auto& list = *UI::As<UI::GUIListBox>(&Widget(PanelList));
        for (int32_t i = 0; i < list.GetListCount(); ++i)
        {
            // The text is the last child of each list item.
            const auto& line = *UI::As<UI::GUIText>(list.GetListItem(i)->GetChildren().back());
            marks += line.GetText().find(u"|cff00ff00") != std::u16string::npos ? '+' : '-';
            // Each line gives two signs and a blank: the first for the colour mark in its words,
            // the second for the colour of its link. Both look for the green that WriteTables sets
            // for what is completed.
            marks += (line.*&Line::GetLinkColor)(0) == ColorRecord(0, 1, 0) ? "+ " : "- ";
        }
        return marks;
    };
    Give(Hunt, InProgress, {Wolves, TalkToKeeper});
    EXPECT_EQ(readMarks(), "-- -- -- ");
    TellCount(Hunt, 3, true);
    EXPECT_EQ(readMarks(), "-- ++ -- ");
    TellState(Hunt, Completable);
    // The targets are gone once the quest can be handed in. Two lines remain, a green title and
    // the one that says where to go.
    EXPECT_EQ(readMarks(), "+- -- ") << "and it leads to whom he tells it";
}

TEST_F(QuestWindowsTest, ThePanelShowsPages)
{
    CQuestTraceUI& panel = CQuestTraceUI::Instance();
    const auto isShown = [&](uint32_t quest) { return panel.FindLink(quest, QuestSpot::Responder) != nullptr; };
    PlayFor(100);
    EXPECT_FALSE(Widget(NextPageButton).IsOnScreen()) << "he has nothing to do";
    for (uint32_t quest : {Hunt, FirstOfMany, FirstOfMany + 1, FirstOfMany + 2, FirstOfMany + 3, FirstOfMany + 4,
                           FirstOfMany + 5}) // two lines each
    {
        Give(quest, Completable);
    }
    PlayFor(100);
    // Six quests of two lines each fit on the first page, Hunt and 200 to 204. The seventh has to
    // wait for the second.
    EXPECT_TRUE(isShown(Hunt) && isShown(FirstOfMany + 4));
    EXPECT_FALSE(isShown(FirstOfMany + 5));
    const UI::GUIRect last = panel.FindLink(FirstOfMany + 4, QuestSpot::Responder)->GetRect();
    // That the link exists is not enough. It must also lie where the interface can be hit,
    // although Hunt's title takes more than one line.
    EXPECT_TRUE(Interface.HitTest(last.GetPosition() + UI::GUIPoint{1, 1})) << "the long title pushes it out";

    for (int32_t i = 0; i < 3; ++i) // there are two
    {
        Click(Widget(NextPageButton));
        PlayFor(100);
        // The second page is the last one, and further clicks stay there instead of starting over.
        EXPECT_TRUE(isShown(FirstOfMany + 5));
    }
    TellState(FirstOfMany + 5, Submitted);
    PlayFor(100);
    // With 205 handed in the second page would be empty, so the panel goes back to the first by
    // itself.
    EXPECT_TRUE(isShown(Hunt));
}

TEST_F(QuestWindowsTest, TheBookHasManyQuests)
{
    PressKey('Q');
    PlayFor(100);
    EXPECT_FALSE(Widget(GiveUpButton).IsEnable()) << "there is none yet";
    for (uint32_t i = 0; i < 19; ++i)
    {
        Give(FirstOfMany + i, InProgress);
    }
    Give(Hunt, InProgress, {Wolves});
    PlayFor(100);
    const QstInfoUI& book = QstInfoUI::Instance();
    // The count includes the quests that get no row in the list.
    EXPECT_EQ(Widget(BookCount).GetText(), u"20 / 20");
    EXPECT_FALSE(book.FindQuestRow(FirstOfMany + 2)) << "nobody knows the way to its map";
    auto& list = *UI::As<UI::GUIListBox>(&Widget(BookList));
    // Of the nineteen quests six wait on the unknown map 3, those with i = 2, 5, 8, 11, 14 and 17.
    // The other 13 and Hunt make 14 rows, and the names of the two known maps make 2 more.
    EXPECT_EQ(list.GetListCount(), 2 + 14);
    Click(*book.FindQuestRow(Hunt));
    Click(*list.GetListItem(0)); // the name of a map
    // A click on a map's name leaves the open quest as it was.
    EXPECT_EQ(list.GetActiveId(), int32_t(Hunt));

    // He reads on where he was while the wolves are counted.
    ScrollDown(Widget(BookArea));
    // The link is looked up again each time, because a notice may build the text anew and an
    // element kept from before might be gone.
    const auto findLink = [&] { return FindQuestLink(Widget(BookArea), Hunt, QuestSpot::Responder); };
    ASSERT_TRUE(findLink());
    const UI::GUIRect place = findLink()->GetRect();
    TellCount(Hunt, 2);
    PlayFor(100);
    // The same rectangle after the count has changed means that the text has neither jumped to its
    // start nor moved.
    EXPECT_EQ(findLink()->GetRect(), place);
    Click(*findLink());
    EXPECT_EQ(TakeAsked(), WriteRecord(TalkRequest{Keeper}));

    Click(Widget(GiveUpButton));
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeAsked(), WriteRecord(GiveUpQuestRequest{Hunt}));
    // The request alone does not remove the quest; its row goes when the server reports it as
    // dropped.
    TellState(Hunt, Dropped);
    PlayFor(100);
    EXPECT_FALSE(book.FindQuestRow(Hunt));
    EXPECT_NE(list.GetActiveId(), -1) << "another one is open";
}

// A server that says anything at any time, and a player who clicks whatever is open.
TEST_F(QuestWindowsTest, AllIsFreeAfterAnything)
{
    WalkTo(BesideTrainer);
    // Repeated entries raise the odds of the quests with full texts. The 0 and Nameless bring in
    // quests that the windows cannot show.
    const auto anyQuest = [&] { return AnyOf({Hunt, Hunt, Errand, Errand, Nameless, FirstOfMany + Any(20), 0u}); };
    const auto anyState = [&] {
        return AnyOf({Acceptable, Acceptable, Completable, Completable, InProgress, Submitted, Dropped, None});
    };
    for (int32_t i = 0; i < 3000; ++i)
    {
        switch (Any(9))
        {
        // Targets are drawn from 0 to 3 while the table knows only 1 and 2, so unknown ones come
        // up as well.
        case 0: Give(anyQuest(), anyState(), {Any(4), Any(4)}); break;
        case 1: TellChange(anyQuest(), anyState(), {Any(4), Any(4)}); break;
        case 2: TellState(anyQuest(), anyState()); break;
        case 3: TellCount(anyQuest(), uint8_t(Any(5))); break;
        case 4: Offer(AnyOf({Trainer, Smith}), anyQuest()); break;
        case 5: Offer(0, anyQuest(), Token); break;
        case 6: PressKey(AnyOf<uint32_t>({'Q', VK_RETURN})); break;
        default:
            // The window is drawn whether it is open or not, so a click may also meet whatever
            // else lies at its place.
            const UI::GUIRect window = Widget(AnyOf({TalkWindow, BookWindow, PanelWindow})).GetRect();
            ClickAt(window.GetPosition() +
                    UI::GUIPoint{float(Any(uint32_t(window.GetWidth()))), float(Any(uint32_t(window.GetHeight())))});
        }
        // Two rounds in three go on without playing a frame, so several notices and clicks can
        // fall into the same one.
        Any(3) == 0 ? PlayFor(FrameTime) : void();
    }
    // Hiding releases the thing of an offer that is still open. One that he has accepted stays
    // held until the request is given up for want of an answer, and the time played next is for
    // that.
    QstViewUI::Instance().Hide();
    PlayFor(11'000); // nobody answers
    EXPECT_FALSE(FindThing(Token)->IsLocked());
}
