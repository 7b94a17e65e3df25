/*
 * Plays through the guide that points a new player at one widget after another, and checks its
 * words, its place and what it reports. Begin hands the game a list in which one chain is open,
 * the test acts or lets Follow click where the guide points, and ReadTip and TakeReports tell what
 * came of it. The fixture's handler writes down the reported steps and passes them on to the
 * practice server. Quests, wolves and things come from the practice world, so a test brings them
 * into the right state before it expects a tip.
 */
#include "core/config/ClientConfig.h"
#include "core/message/MessageSubject.h"
#include "core/script/LuaSystem.h"
#include "logic/pet/PetSysManager.h"
#include "logic/prologue/PrologueSceneManager.h"
#include "logic/quest/QstManager.h"
#include "logic/world/map/MapManager.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "tests/CountAllocations.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/guide/RookieGuideManager.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/quest/CQuestTraceUI.h"
#include "UILogic/quest/QstInfoUI.h"
#include "UILogic/quest/QstViewUI.h"
#include "UILogic/quest/QuestText.h"

namespace
{
constexpr uint32_t SmithsQuest = 1, Errand = 2;
constexpr uint32_t SmithsChain = 1, WolvesChain = 4, TokenChain = 39, ActivitiesChain = 52;
// A chain at this step counts as finished and points at nothing.
constexpr uint8_t BehindTheEnd = 99;
constexpr int32_t CloseOffer = 350003, QuestTrace = 351001;
constexpr char Frame[] = "ui_huodongtishilan_00.eff", Light[] = "ui_wanchenganniutishi_00.eff",
               Arrow[] = "ui_xiajiantou_00.eff";

class RookieGuideTest : public WorkGame
{
protected:
    RookieGuideTest()
    {
        Begin(SmithsChain, BehindTheEnd);
        Server.On(GuideStepRequest::Identifier,
                  [this](const NetMessage& record)
                  {
                      const GuideStepRequest& request = *record.As<GuideStepRequest>();
                      Reports += Format(" %u/%u", request.Chain, request.Step);
                      // Without this the practice server would not learn of the step, and after a
                      // reconnect it could not go on from there.
                      World->Answer(record);
                  });
    }

    // This one alone.
    void Begin(uint32_t chain, uint8_t step = 0)
    {
        PlayFor(Settled); // the server has its own list for who arrives
        GuideList list;
        // The four chains are first listed as finished. If the chosen one is among them it stands
        // twice, for example {1, 99} and then {1, 0}, and the later entry has to win.
        for (const uint32_t other : {SmithsChain, WolvesChain, TokenChain, ActivitiesChain})
        {
            list.Chains.push_back({other, BehindTheEnd});
        }
        list.Chains.push_back({chain, step});
        TellGame(std::move(list));
        PlayFor(Settled);
    }
    // Gives what was reported since the last call and starts afresh. The server's handler writes
    // Reports, so the server is paused while the text is taken; the result is built before pause
    // goes out of scope.
    std::string TakeReports()
    {
        PlayFor(Settled);
        const auto pause = Server.Pause();
        return std::exchange(Reports, {});
    }

    UI::IGUIElement* FindPlaying(std::string_view effect) { return FindPlaying(Interface, effect); }
    // Looks through the tree depth first, a child before its own children, and gives null if
    // nothing matches. An element that plays the effect but is off the screen is not taken, though
    // its children are still searched.
    static UI::IGUIElement* FindPlaying(const UI::IGUIElement& parent, std::string_view effect)
    {
        for (UI::IGUIElement* child : parent.GetChildren())
        {
            UI::IGUIElement* found =
                child->GetEffectName() == effect && child->IsOnScreen() ? child : FindPlaying(*child, effect);
            if (found)
            {
                return found;
            }
        }
        return nullptr;
    }
    // The words of the frame; "->" for an arrow without words, nothing for neither.
    std::u16string ReadTip()
    {
        PlayFor(Settled);
        const UI::IGUIElement* frame = FindPlaying(Frame);
        if (!frame)
        {
            return FindPlaying(Arrow) ? u"->" : u"";
        }
        std::u16string words;
        for (const UI::IGUIElement* child : frame->GetChildren())
        {
            words += child->GetText();
        }
        return words;
    }
    // The effect is played by the widget it marks, so what is found can be clicked. The light
    // comes before the arrow; null means that nothing is marked.
    UI::IGUIElement* FindTarget() { return FindPlaying(Light) ? FindPlaying(Light) : FindPlaying(Arrow); }
    // He does as he is told.
    void Follow(std::u16string_view tip)
    {
        // Reading the tip lets Settled pass, so this waits up to 50 times 200 before the check
        // fails. A failed ASSERT leaves just this method, and the test goes on.
        for (int32_t i = 0; i < 50 && ReadTip() != tip; ++i)
        {
        }
        ASSERT_EQ(ReadTip(), tip);
        ASSERT_TRUE(FindTarget());
        Click(*FindTarget());
    }

    void Hunt(uint32_t count)
    {
        // The numbers go on from call to call: Hunt(3) twice makes 3101 to 3106, so no wolf takes
        // the number of an earlier one.
        for (uint32_t i = 0; i < count; ++i)
        {
            std::vector<std::unique_ptr<PracticeFigure>> wolf;
            wolf.push_back(std::make_unique<PracticeMonster>(++LastWolf, PracticeMonster::Kind{1, 2, 60},
                                                             MeadowPlaces::Wolves[0]));
            World->Get<PracticeNeighbours>().Add(std::move(wolf));
            World->Get<PracticeFighters>().Hurt(LastWolf, 1000);
        }
    }
    // A quest without an entry counts as None, and that is also what the tests wait for once a
    // quest has been completed.
    static QuestState GetState(uint32_t quest)
    {
        const QuestEntry* entry = QstManager::Instance().FindQuest(quest);
        return entry ? entry->State : QuestState::None;
    }
    void AwaitState(uint32_t quest, QuestState state)
    {
        PlayUntil([=] { return GetState(quest) == state; });
    }

    static constexpr int32_t Settled = 200;
    std::string Reports;
    uint32_t LastWolf = 3100;
};
}

TEST_F(RookieGuideTest, AFrameLeadsFromTheSmithsFirstWordToTheSword)
{
    GoTo(MeadowPlaces::Smith + glm::vec2(3, 0));
    Begin(SmithsChain);
    EXPECT_EQ(ReadTip(), u"");
    TalkTo(Smith);
    Follow(u"Click the yellow line");
    EXPECT_EQ(ReadTip(), u"Take the quest");
    // The tip is up and nothing changes, so neither the update nor the slow tick may allocate.
    EXPECT_EQ(CountAllocations(
                  []
                  {
                      RookieGuideManager::Instance().Update();
                      RookieGuideManager::Instance().SlowTick();
                  }),
              0u);
    Follow(u"Take the quest");
    AwaitState(SmithsQuest, QuestState::InProgress);
    Follow(u"This leads you to the wolves");
    EXPECT_EQ(ReadTip(), u"");
    ObjectWalk::Instance().StopWalk(GetHero());
    EXPECT_EQ(ReadTip(), u"This leads you to the wolves") << "he has thought better of it";
    Hunt(3);
    Follow(u"This leads you back to the smith");
    Follow(u"Tell him that it is done");
    Follow(u"Take what you have earned");
    PlayUntil([] { return BagManage::Instance().CountThings(20101) == 1; });
    EXPECT_EQ(ReadTip(), u"");
    // Six tips were followed, and six steps are reported, each once and in order.
    EXPECT_EQ(TakeReports(), " 1/1 1/2 1/3 1/4 1/5 1/6");
}

TEST_F(RookieGuideTest, WhoGoesHisOwnWayIsLedOnFromThere)
{
    QstManager& quests = QstManager::Instance();
    GoTo(MeadowPlaces::Smith + glm::vec2(3, 0));
    Begin(SmithsChain);

    TalkTo(Smith);
    Follow(u"Click the yellow line");
    PlayUntil([] { return QstViewUI::Instance().IsShown(); });
    Click(Widget(CloseOffer));
    EXPECT_EQ(ReadTip(), u"");
    TalkTo(Smith);
    EXPECT_EQ(ReadTip(), u"Click the yellow line") << "he has closed the offer";

    // The quest is taken without its windows, and the guide skips the tip for taking it: it goes
    // by the state of the quest.
    quests.AcceptQuest(Smith, SmithsQuest);
    AwaitState(SmithsQuest, QuestState::InProgress);
    EXPECT_EQ(ReadTip(), u"This leads you to the wolves") << "also while the smith still speaks";
    Widget(QuestTrace).SetVisible(false);
    EXPECT_EQ(ReadTip(), u"");
    Widget(QuestTrace).SetVisible(true);
    PressKey('Q');
    EXPECT_EQ(ReadTip(), u"") << "he reads what lies there";
    PressKey('Q');
    EXPECT_EQ(ReadTip(), u"This leads you to the wolves");
    Hunt(3);
    AwaitState(SmithsQuest, QuestState::Completable);
    EXPECT_EQ(TakeReports(), " 1/1 1/2 1/3 1/4") << "he stands before the smith already";

    // Giving up takes the tips back to the first one, but the steps up to 1/4 were reported
    // already and are not reported again, hence the empty reports below.
    quests.GiveUpQuest(SmithsQuest);
    AwaitState(SmithsQuest, QuestState::Acceptable);
    NpcTalkUI::Instance().Hide();
    EXPECT_EQ(ReadTip(), u"");
    TalkTo(Smith);
    Follow(u"Click the yellow line");
    Follow(u"Take the quest");
    EXPECT_EQ(ReadTip(), u"This leads you to the wolves");
    Hunt(3);
    EXPECT_EQ(ReadTip(), u"This leads you back to the smith");
    EXPECT_EQ(TakeReports(), "");
    quests.CompleteQuest(Smith, SmithsQuest, 0);
    AwaitState(SmithsQuest, QuestState::None);
    EXPECT_EQ(TakeReports(), " 1/5 1/6");
    EXPECT_EQ(ReadTip(), u"");
    // Begun at step 5, the chain reports 1/5 again and, as the quest is over, 1/6 at once.
    Begin(SmithsChain, 5);
    EXPECT_EQ(TakeReports(), " 1/5 1/6") << "the server has yet to hear of it";
}

TEST_F(RookieGuideTest, AdviceGoesOnceItHasBeenFollowed)
{
    GoTo(MeadowPlaces::Smith + glm::vec2(3, 0));
    QstManager::Instance().AcceptQuest(Smith, SmithsQuest);
    AwaitState(SmithsQuest, QuestState::InProgress);
    Begin(WolvesChain);
    // This link opens the advice, which goes away when the third wolf completes the quest, without
    // a click on it.
    Click(*CQuestTraceUI::Instance().FindLink(SmithsQuest, QuestSpot::FirstTarget));
    PlayFor(Settled);
    EXPECT_TRUE(Widget("RookieGuidePopup").IsOnScreen());
    Hunt(3);
    AwaitState(SmithsQuest, QuestState::Completable);
    PlayFor(Settled);
    EXPECT_FALSE(Widget("RookieGuidePopup").IsOnScreen());
}

TEST_F(RookieGuideTest, AThingForAQuestIsShownWhereItIsKnown)
{
    const ThingPlace token = Quest(0);
    ASSERT_EQ(Describe(token), "101x1");
    QstManager& quests = QstManager::Instance();
    // The errand becomes acceptable after the smith's first quest is done, so that one is played
    // through here without its windows.
    quests.AcceptQuest(Smith, SmithsQuest);
    AwaitState(SmithsQuest, QuestState::InProgress);
    Hunt(3);
    AwaitState(SmithsQuest, QuestState::Completable);
    quests.CompleteQuest(Smith, SmithsQuest, 0);
    AwaitState(Errand, QuestState::Acceptable);
    GoTo(MeadowPlaces::Smith + glm::vec2(3, 0));
    TalkTo(Smith);
    ChooseEntry(Errand, quests);
    PlayUntil([] { return QstViewUI::Instance().IsShown(); });
    quests.AcceptQuest(Smith, Errand);
    AwaitState(Errand, QuestState::InProgress);

    GoTo(MeadowPlaces::Trainer);
    Begin(TokenChain);
    TakeReports();
    EXPECT_EQ(ReadTip(), u"");
    BagManage::Instance().UseThing(token);
    PlayFor(500);
    EXPECT_EQ(GetState(Errand), QuestState::InProgress) << "nobody here knows it";

    World->MovePlayer(PrologueSceneManager::Map, MeadowPlaces::BeforeKeeper);
    PlayUntil([] { return MapManager::Instance().GetCurMapID() == PrologueSceneManager::Map; });
    PlayFor(1000);
    Begin(TokenChain);
    EXPECT_EQ(TakeReports(), "") << "that place is on another map";

    GoTo(MeadowPlaces::BeforeKeeper);
    Begin(TokenChain);
    // These five characters are the first report, made once he stands at the right place; what may
    // follow it is not compared.
    EXPECT_EQ(TakeReports().substr(0, 5), " 39/1");
    Follow(u"->");
    EXPECT_EQ(ReadTip(), u"Things for quests lie here");
    // The tips follow the bag: closing it takes him back to the arrow, and opening it by key
    // instead of a click takes him on.
    ItemBagsUI::Instance().Hide();
    EXPECT_EQ(ReadTip(), u"->") << "he has closed the bag";
    PressKey('B');
    Follow(u"Things for quests lie here");
    EXPECT_EQ(ReadTip(), u"Right-click the token to show it");
    EXPECT_EQ(FindTarget(), ItemBagsUI::Instance().FindCell(token).Get());
    RightClick(Middle(*FindTarget()));
    AwaitState(Errand, QuestState::Completable);
    EXPECT_TRUE(IsTalking());
    EXPECT_EQ(ReadTip(), u"");
    EXPECT_EQ(TakeReports(), " 39/2 39/3 39/4");
}

TEST_F(RookieGuideTest, TheServerKnowsHowFarHeIs)
{
    Begin(ActivitiesChain);
    Follow(u"What there is to do today");
    Begin(SmithsChain);
    QstManager::Instance().AcceptQuest(Smith, SmithsQuest);
    AwaitState(SmithsQuest, QuestState::InProgress);
    // Begin told these chains to the game alone. What the server knows after the break comes from
    // the reports passed on to it, so the guide resumes at 1/2, and the game reports that step
    // once more.
    EXPECT_EQ(TakeReports(), " 52/1 1/1 1/2");
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    PlayUntil(HasArrived);
    EXPECT_EQ(ReadTip(), u"This leads you to the wolves");
    EXPECT_EQ(TakeReports(), " 1/2");
}

// The picture is 1024 x 768. The frame lies towards its middle, and its size follows from the words.
TEST_F(RookieGuideTest, TheFrameLiesBesideItsWidget)
{
    using UI::GUIRect;
    // The first three frames keep a gap of 10: the first target ends at 90 and its frame begins at
    // 100, the second begins at 700 and its frame ends at 690. The last keeps 4. The sizes are 96
    // x 36, 144 x 54 and 192 x 72, and six wide signs take as much room as twelve narrow ones.
    const struct
    {
        GUIRect Target;
        const char16_t* Words;
        GUIRect Frame;
    } cases[] = {
        {GUIRect::FromEdges(100, 50, 140, 90), u"Ten letter", GUIRect::FromEdges(123, 100, 219, 136)},
        {GUIRect::FromEdges(900, 700, 950, 740), u"Twelve signs", GUIRect::FromEdges(773, 636, 917, 690)},
        {GUIRect::FromEdges(900, 50, 950, 90), u"\u4E94\u4E2A\u5B57\u7B26\u591A\u4E00",
         GUIRect::FromEdges(688, 100, 832, 154)}, // beside the round map
        {GUIRect::FromEdges(500, 370, 520, 390), u"Words with thirty-eight letters in them",
         GUIRect::FromEdges(495, 394, 687, 466)},
    };
    for (const auto& [place, words, expected] : cases)
    {
        RookieGuideSuspend tip;
        const UI::ElementRef<> target = Interface.AddButton(place, &Interface, -1);
        tip.Show(words, *target);
        ASSERT_TRUE(FindPlaying(Frame));
        EXPECT_EQ(FindPlaying(Frame)->GetRect(), expected);
        target->SetPosition(place.MovedBy({0, 5}).GetPosition());
        tip.Follow();
        // A target that covers the middle of the picture, 512, 384, as the last one does, leaves
        // the frame in place; with the others the frame moves 5 down along with its target.
        const float moved = place.Contains({512, 384}) ? 0 : 5;
        EXPECT_EQ(FindPlaying(Frame)->GetRect(), expected.MovedBy({0, moved}));
        EXPECT_FALSE(Interface.HitTest(Middle(*FindPlaying(Frame)))->IsInside(*FindPlaying(Frame)))
            << "clicks go through it";
        target->SetVisible(false);
        tip.Follow();
        EXPECT_FALSE(FindPlaying(Frame));
        target->Close();
    }
}

TEST_F(RookieGuideTest, OneAfterTheOtherPointsAtAWidget)
{
    GuideEffectMark arrow;
    RookieGuideSuspend tip, other;
    const UI::ElementRef<> target = Interface.AddButton(UI::GUIRect::FromEdges(100, 50, 140, 90), &Interface, -1);
    // All three want the same widget. Whoever holds it keeps it, so the arrow wins the first
    // round; after it stops, the tip is asked first and wins the second, though the arrow tries
    // again before it.
    const auto point = [&]
    {
        arrow.Attach(*target);
        tip.Show(u"Here", *target);
        other.Show(u"There", *target);
    };
    point();
    EXPECT_EQ(ReadTip(), u"->");
    arrow.Stop();
    tip.Show(u"Here", *target);
    point();
    EXPECT_EQ(ReadTip(), u"Here");
    EXPECT_FALSE(FindPlaying(Arrow));
    tip.Hide();
    other.Show(u"There", *target);
    EXPECT_EQ(ReadTip(), u"There");
}

// Each step follows from the one before. Where nothing is pointed at, what he does ends the step.
TEST_F(RookieGuideTest, EachKindOfStepPointsAtItsWidget)
{
    constexpr uint32_t book = 101, artifact = 7, dragon = 8, pet = 19, ride = 29, fight = 47;
    Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "Text/RookieGuide.xml", R"(<Guides>
        <Chain ID="101" Module="Quest" BindID="1"><Step Type="6"/><Step Type="7" Tips="a"/><Step Type="8" Tips="a"/>
            <Step Type="9" Tips="a"/><Step Type="77"/></Chain>
        <Chain ID="4"><Step BindID="1" StringParam="ui_xiajiantou_00.eff" Tips="Strike!"/></Chain>
        <Chain ID="7"><Step BindID="1" StringParam="-9,5"/></Chain>
        <Chain ID="8"><Step BindID="1" StringParam="UI/Icon/Icons.dds" Tips="Look around!"/></Chain>
        <Chain ID="19"><Step BindID="8200"/><Step BindID="8200" Tips="a"/><Step BindID="8200" Tips="a"/>
            <Step Tips="a"/><Step/><Step Tips="a"/><Step Tips="a"/></Chain>
        <Chain ID="29"><Step BindID="8200"/><Step/><Step Tips="a"/><Step BindID="1" Tips="a"/></Chain>
        <Chain ID="47"><Step BindID="1" StringParam="-33,17"/><Step StringParam="UI/Icon/Icons.dds" Tips="a"/><Step/></Chain>
        </Guides>)");
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    PlayUntil(HasArrived);

    // These give functions and not widgets, because a widget may not be there until an earlier
    // case has opened its window.
    const auto open = [](const char* window) { return [window] { LuaSystem::Instance().Call(window); }; };
    const auto widget = [this](int32_t id) { return [this, id] { return &Widget(id); }; };
    const auto tab = [this](int32_t bar, int32_t index)
    { return [=, this] { return dynamic_cast<UI::GUITabBar&>(Widget(bar)).GetTabButton(index); }; };
    const auto cell = [](int32_t slot) { return [slot] { return ItemBagsUI::Instance().FindCell(Bag(slot)).Get(); }; };
    const auto nowhere = [] { return nullptr; };
    const auto accept = [] { QstManager::Instance().AcceptQuest(Smith, SmithsQuest); };
    const auto closePopUp = [this] { Click(Widget("RookieGuidePopup")); };
    const auto carryEgg = [this]
    {
        // The egg lies in slot 25, the last of 26, so he has to turn to the second tab of the bag
        // to reach its cell.
        std::vector<ThingRecord> things(26);
        things[25] = Make(8200);
        Carry(things);
    };
    // A case whose target is nowhere must bring its own Act, since otherwise a null target would
    // be clicked. The order counts: the quest accepted for artifact 0 is the one whose link the
    // wolves' case clicks next.
    const struct
    {
        uint32_t Chain;
        uint8_t Step;
        std::function<void()> Before;
        std::function<UI::IGUIElement*()> Target;
        std::function<void()> Act = nullptr; // in place of a click there
    } cases[] = {
        {book, 0, nullptr, nowhere, open("UIShow.ShowQuestInfo")},
        {book, 1, nullptr, tab(360002, 1)},
        {book, 3, nullptr, [this] { return FindQuestLink(Widget(360006), SmithsQuest, QuestSpot::Giver); }},
        {artifact, 0, accept, [] { return BottomBarUI::Instance().FindCell(2).Get(); }},
        {WolvesChain, 0, nullptr, nowhere,
         [&]
         {
             Click(*CQuestTraceUI::Instance().FindLink(SmithsQuest, QuestSpot::FirstTarget));
             PlayFor(Settled);
             closePopUp();
         }},
        {dragon, 0, nullptr, nowhere, [] { Clock::Advance(31'000); }},
        {fight, 0, nullptr, nowhere, [this] { GoTo(MeadowPlaces::BeforeCave); }},
        {fight, 1, nullptr, nowhere, closePopUp},
        {fight, 2, nullptr, widget(442055)},
        {pet, 0, carryEgg, widget(442051)},
        {pet, 1, nullptr, tab(110060, 1)},
        {pet, 2, nullptr, cell(25), [&] { RightClick(Middle(*cell(25)())); }},
        {pet, 3, nullptr, widget(415002)},
        {pet, 4, [] { PetSysManager::Instance().RequestRecall(); }, widget(442006)},
        {pet, 5, nullptr, widget(410017)},
        {pet, 6, nullptr, widget(410001)},
        {ride, 1, nullptr, widget(442002)},
        {ride, 2, nullptr, tab(120031, 1)},
        {ride, 3, nullptr, widget(120201)},
    };
    for (const auto& [chain, step, before, target, act] : cases)
    {
        SCOPED_TRACE(Format("%u/%u", chain, step));
        if (before)
        {
            before();
            PlayFor(1000);
        }
        Begin(chain, step);
        // Drops what Begin itself gave rise to, so that the next report is the one caused by the
        // act.
        TakeReports();
        EXPECT_EQ(FindTarget(), target());
        act ? act() : Click(*target());
        // Steps count from 0 in the table and from 1 in the reports: book 0 waits for " 101/1".
        // The handler shares Reports, so it is read under a pause.
        PlayUntil(
            [&, next = Format(" %u/%u", chain, step + 1)]
            {
                const auto pause = Server.Pause();
                return Reports.starts_with(next);
            });
        Begin(chain, BehindTheEnd);
        EXPECT_FALSE(FindTarget());
    }
    TakeReports();
    // By now he rides, and his pet is with him: nobody has to tell him how.
    Begin(ride, 1);
    // What the steps ask for is done already, so the chain runs to its end by itself: to the
    // fourth step of four here, to the seventh of seven for the pet.
    EXPECT_EQ(TakeReports(), " 29/1 29/2 29/3 29/4");
    Begin(pet, 4);
    EXPECT_EQ(TakeReports(), " 19/4 19/5 19/6 19/7");
}
