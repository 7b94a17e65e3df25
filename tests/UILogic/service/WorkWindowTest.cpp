/*
 * Uses the jeweller's window for setting gems to check how work windows hold and release things.
 * What lies in the window is locked in the bag, so ListLocked shows its contents without asking
 * the window. The tests move things in and out, end the visit at awkward moments, delay or repeat
 * the server's answer, and drop the connection. Keep holds the request back wherever the moment of
 * the answer matters.
 */
#include "logic/service/BijouAppendManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "practice/server/Neighbours.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/service/WorkGame.h"

namespace
{
constexpr int32_t PieceCell = 210500, SettingCell = 210501, SetButton = 210506, FirstGemCell = 210508;
constexpr uint32_t Sword = 20002, Potion = 8001, Setting = 8112, Jade = 9201, Ruby = 9301;

// What all windows of this kind have in common, shown by the one that has the most cells: the jeweller sets gems.
class WorkWindowTest : public WorkGame
{
protected:
    void Open()
    {
        // He has to stand near her, as the visit ends when he walks off. The window is opened
        // through its manager, without a talk.
        GoTo(MeadowPlaces::Jeweller - glm::vec2(2, 3));
        BijouAppendManager::Instance().Open(int32_t(BijouAppKind::Append), Jeweller);
    }
    bool IsOpen() { return Widget(PieceCell).IsOnScreen(); }
};
}

TEST_F(WorkWindowTest, ThingsGoInAndOutAsHeLikes)
{
    constexpr int32_t piece = 0, jade = 1, ruby = 2, setting = 3, potion = 4, other = 5;
    Open();
    Carry({MakePiece(Sword, 3), Make(Jade, 3), Make(Ruby), Make(Setting, 2), Make(Potion), MakePiece(Sword, 1)});
    const auto drag = [&](int32_t slot, int32_t cell) { Drag(PointAt(Bag(slot)), PointAt(cell)); };
    // Each step goes on from the one before and names the locks that must be left. The ruby
    // dropped on the jade's cell takes its place, so slot 1 is freed and slot 2 locked.
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[&] { drag(piece, PieceCell); }, " 1/0"},
        {[&] { drag(jade, FirstGemCell + 2); }, " 1/0 1/1"},
        {[&] { drag(potion, FirstGemCell); }, " 1/0 1/1"},
        {[&] { drag(ruby, FirstGemCell + 2); }, " 1/0 1/2"}, // in its place
        {[&] {
             // The first click puts the jade into the first free cell; the second adds nothing,
             // though there are three jades.
             Fill({jade, jade, setting});
         },
         " 1/0 1/1 1/2 1/3"}, // into free cells; once
        {[&]
         {
             // Dragging takes the jade out of its cell into his hand, and the click on the ground
             // lets go of it, which frees slot 1.
             Drag(PointAt(FirstGemCell), Ground);
             ClickAt(Ground);
         },
         " 1/0 1/2 1/3"},
        {[&] { Drag(PointAt(FirstGemCell + 2), PointAt(Bag(20 - 1))); }, " 1/0 1/3"},
        {[&] { RightClick(PointAt(SettingCell)); }, " 1/0"},
        {[&] {
             // The sword in slot 5 replaces the one in slot 0, and the gem and setting put in for
             // that one go too.
             Fill({jade, setting, other});
         },
         " 1/5"}, // each piece has its own
        {[&] { World->Get<PracticeThings>().Change(Bag(other), ThingRecord()); }, ""},
    };
    for (const auto& [act, locked] : steps)
    {
        SCOPED_TRACE(locked);
        act();
        PlayUntil([&, expected = locked] { return ListLocked() == expected; });
    }
}

// Whatever he is about: nothing stays held, and what he agrees to afterwards does not happen.
TEST_F(WorkWindowTest, ItEndsWithTheVisit)
{
    // Four ways to end a visit, each tried with the three deeds below, which makes twelve rounds.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"he walks off", [] { ObjectWalk::Instance().WalkTo(MeadowPlaces::Jeweller - glm::vec2(12, 5)); }},
        {"she leaves", [this] { World->Get<PracticeNeighbours>().Hide(Jeweller); }},
        {"he is elsewhere", [this] { World->MovePlayer(1, MeadowPlaces::Arrival); }},
        {"he closes it",
         [this]
         {
             while (IsOpen())
             {
                 PressKey(VK_ESCAPE); // for the question first
             }
         }},
    };
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"a gem in his hand", [this] { Drag(PointAt(FirstGemCell), Ground); }},
        {"an answer to come", [this] { Click(Widget(SetButton)); }},
        {"a question",
         [this]
         {
             // The bound ruby goes in as well, and with it the button brings a question.
             Fill({3});
             PlayFor(500); // or it is a double click
             Click(Widget(SetButton));
             EXPECT_TRUE(IsAsked());
         }},
    };
    auto bound = std::get<ItemRecord>(Make(Ruby));
    bound.IsBound = true;
    // Without this the server could answer before the visit ends, and no round would have an
    // answer still to come.
    Keep(SetGemRequest::Identifier);
    for (const auto& [deed, begin] : deeds)
    {
        for (const auto& [end, leave] : ends)
        {
            SCOPED_TRACE(std::string(deed) + ", " + end);
            // An earlier round may have sent her away or moved him, so both are brought back
            // before the window opens.
            World->Get<PracticeNeighbours>().Show(Jeweller);
            Open();
            Carry({MakePiece(Sword, 1), Make(Ruby), Make(Setting, 2), bound});
            Fill({0, 1, 2});
            EXPECT_EQ(ListLocked(), " 1/0 1/1 1/2");
            begin();
            leave();
            PlayUntil([&] { return !IsOpen(); });
            // If a question is still there, agreeing to it must send nothing; a request sent by it
            // would be found in Kept below.
            if (IsAsked())
            {
                PressKey(VK_RETURN);
            }
            // The answer comes after the window has closed. It has to end the wait without locking
            // anything, and the next round needs the manager free.
            if (BijouAppendManager::Instance().IsWaiting())
            {
                Answer(TakeKept());
                PlayUntil([&] { return !BijouAppendManager::Instance().IsWaiting(); });
            }
            PlayFor(60);
            EXPECT_FALSE(Kept || IsAsked() || HandShow::Instance().IsHolding());
            EXPECT_EQ(ListLocked(), "");
        }
    }
}

TEST_F(WorkWindowTest, AnAnswerMayComeLateTwiceOrNever)
{
    Open();
    Carry({MakePiece(Sword, 3), Make(Ruby), Make(Setting, 9), Make(Jade), Make(Ruby, 2)});
    Fill({0, 1, 2});
    Keep(SetGemRequest::Identifier);
    Click(Widget(SetButton));
    // The request is kept as a value, so that it can be answered late and then a second time.
    const NetMessage first = TakeKept();
    Click(Widget(SetButton)); // he is in a hurry
    // The second click sent nothing: the button is off while the answer is awaited, and Kept is
    // still empty afterwards.
    EXPECT_FALSE(Widget(SetButton).IsEnable());
    // After a little more than ten seconds without an answer the button works again, and the
    // request was not repeated by itself.
    PlayFor(10'100);
    EXPECT_TRUE(Widget(SetButton).IsEnable());
    EXPECT_FALSE(Kept);
    Answer(first);
    ExpectTold("BijouApp_AppendSuc");
    // The late answer still counts. The one ruby is used up, while the sword and the remaining
    // settings stay in the window.
    EXPECT_EQ(ListLocked(), " 1/0 1/2");
    Answer(first); // the hole has a gem by now
    PlayFor(60);
    EXPECT_EQ(TakeTold(), u"");

    // A new request after all this shows that the double answer left the window usable.
    Fill({3});
    Click(Widget(SetButton));
    Answer(TakeKept());
    ExpectTold("BijouApp_AppendSuc");
    EXPECT_TRUE(Widget(SetButton).IsEnable());
}

TEST_F(WorkWindowTest, TheNextGameKnowsNothingOfIt)
{
    const std::vector<ThingRecord> things{MakePiece(Sword, 1), Make(Ruby), Make(Setting)};
    Open();
    Carry(things);
    Fill({0, 1, 2});
    Keep(SetGemRequest::Identifier);
    Click(Widget(SetButton));
    // The request is taken and dropped, so the connection ends while the window still waits for an
    // answer.
    TakeKept();
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    PlayUntil(HasArrived);
    Open();
    // The unanswered request changed nothing, so the bag comes back as it was.
    PlayUntil([&] { return GetBag() == things; });
    Fill({0, 1, 2});
    // A wait left over from the last game would keep the button from sending. The ruby's slot
    // empties when this new request is answered.
    Click(Widget(SetButton));
    Answer(TakeKept());
    PlayUntil([] { return !FindThing(Bag(1)); });
}
