/*
 * Checks what the field tells its client about time, Lin's walk, a role's place, who hears a word
 * and whom the player may fight. Four tests talk to the server in messages through
 * PracticeFieldTest; the last runs the game itself and asks its objects. A change made on the
 * server shows on the other side after frames have been played, so the tests play some before they
 * look.
 */
#include "logic/fight/PKSysLogic.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/Feuds.h"
#include "practice/server/Neighbours.h"
#include "practice/server/social/Chat.h"
#include "practice/server/World.h"
#include "records/WorldRecords.h"
#include "tests/practice/PracticeFieldTest.h"
#include "tests/records/RawRecord.h"
#include "tests/session/PracticeGame.h"

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

TEST_F(PracticeFieldTest, TheServersTimeGoesOnWithTheFramesOfItsClient)
{
    // The inner function runs after this one has returned, so it keeps a copy of the identifier.
    auto sendLater = [&](uint32_t milliseconds, uint16_t identifier)
    { Server.After(milliseconds, [=, this] { Server.Send(RawRecord(identifier).Finish()); }); };
    sendLater(1, 1); // in real time, as nobody has told of a frame yet
    EXPECT_EQ(Receive().GetIdentifier(), 1);

    PlayFrame();
    // Asked for in reverse, to show that the due time decides. The first frame brings nothing, the
    // second number 2 after 40 milliseconds, the third number 3 after 60, which fits 20
    // milliseconds a frame.
    sendLater(60, 3);
    sendLater(40, 2);
    EXPECT_EQ(PlayFrame().size(), 0u);
    for (uint16_t identifier : {2, 3})
    {
        const std::vector<NetMessage> received = PlayFrame();
        ASSERT_EQ(received.size(), 1u);
        EXPECT_EQ(received[0].GetIdentifier(), identifier);
    }
}

// As the game shows her, who takes a step in each frame.
TEST_F(PracticeFieldTest, LinNeverStopsAndIsWhereSheWouldBeWheneverSheIsDescribed)
{
    uint32_t lin = 0;
    glm::vec2 place{};
    MoveSteps steps;
    constexpr int minute = 3000, often = 170;
    for (int frame = 0; frame < minute; ++frame)
    {
        // Has her described anew at 18 moments, from frame 0 to frame 2890, wherever her walk has
        // taken her by then.
        if (frame % often == 0)
        {
            Arrive();
        }
        // Frame 1500 is no multiple of 170, so this description comes apart from the others.
        if (frame == minute / 2)
        {
            Field->Get<PracticeNeighbours>().Hide(lin);
            Field->Get<PracticeNeighbours>().Show(lin);
        }
        for (const NetMessage& message : PlayFrame())
        {
            const auto* arrival = message.As<PlayerArrival>();
            if (arrival && arrival->Name == u"Lin")
            {
                const glm::vec2 described(arrival->Place.x, arrival->Place.z);
                // The old id is 0 the first time, and then the description sets the place. Later
                // ones are just compared with where the steps have led, so an error cannot be
                // hidden by starting afresh.
                place = std::exchange(lin, arrival->Id) == 0 ? described : place;
                ASSERT_LT(glm::distance(place, described), 0.5f) << frame;
            }
            else if (const auto* walk = message.As<WalkNotice>(); walk && walk->Id == lin)
            {
                // A new line goes on from the end of the last, or from where she is if no steps
                // are left.
                steps.AddLine(steps.IsEmpty() ? place : steps.GetEnd(), walk->Place);
            }
        }
        // No steps left would mean that she stands still in this frame.
        ASSERT_FALSE(steps.IsEmpty()) << frame;
        place = steps.Take(WalkSpeed).Place;
    }
}

TEST_F(PracticeFieldTest, ARoleStaysWhereItHasWalkedAndNowhereElse)
{
    // Gives the place in the WorldEntry, or (0, 0) if the frame brought something else or more
    // than one message.
    const auto enter = [&](uint32_t role)
    {
        Field->Enter(role, {});
        const std::vector<NetMessage> received = PlayFrame();
        const WorldEntry* entry = received.size() == 1 ? received[0].As<WorldEntry>() : nullptr;
        return entry ? glm::vec2(entry->Place.x, entry->Place.z) : glm::vec2();
    };
    PlayFrame();
    EXPECT_EQ(enter(1), MeadowPlaces::Arrival);
    constexpr float nan = std::numeric_limits<float>::quiet_NaN();
    glm::vec2 last = MeadowPlaces::Arrival;
    // Another place, something that is no number and a huge number have to be refused alike.
    for (const glm::vec2& wrong : {glm::vec2(20, 20), glm::vec2(nan, 0), glm::vec2(0, 1e30f)})
    {
        Arrive();
        // A step that is accepted. After three rounds they add up to 1.08, so each correction must
        // lead to the latest good place and not back to the arrival.
        last.y += 0.36f;
        ReportPlace(last);
        ReportPlace(wrong);
        ReportPlace(wrong); // before he has heard of it
        std::vector<NetMessage> corrections = PlayFrame();
        std::erase_if(corrections,
                      [](const NetMessage& message) { return message.GetIdentifier() != MapPlacement::Identifier; });
        // Two wrong reports bring a single correction, as the second came before the player could
        // know of the first.
        ASSERT_EQ(corrections.size(), 1u);
        EXPECT_EQ(corrections[0].As<MapPlacement>()->Place, glm::vec3(last.x, 0, last.y));
    }
    EXPECT_EQ(enter(2), MeadowPlaces::Arrival);
    // His place was kept while another role was played.
    EXPECT_EQ(enter(1), last);

    Field->MovePlayer(ShorePlaces::Map, ShorePlaces::Arrival);
    // No Arrive follows the move, so the role does not stay at the shore. It does not return to
    // its last place in the meadow either, but to the arrival.
    PlayFrame();
    EXPECT_EQ(enter(1), MeadowPlaces::Arrival) << "his game could not get that map";
}

// Neither does somebody there answer, nor is there a word about who waits for him there.
TEST_F(PracticeFieldTest, NobodyInTheMeadowIsHeardAtTheShore)
{
    constexpr uint32_t role = 1;
    Field->Enter(role, {});
    const auto countWords = [this]
    {
        Arrive();
        const ChatRecord question = {.Channel = ChatChannel::Local, .Text = u"sword", .Time = 1'000'000'000};
        Client.Send(WriteRecord(ChatMessage{question, role}));
        size_t count = 0;
        // Greetings and answers may come some frames later, so the next frame alone would not do.
        for (int frame = 0; frame < 200; ++frame)
        {
            count += size_t(std::ranges::count_if(PlayFrame(), [](const NetMessage& message)
                                                  { return message.As<ScriptNote>() || message.As<ChatMessage>(); }));
        }
        return count;
    };
    Field->MovePlayer(ShorePlaces::Map, ShorePlaces::Arrival);
    EXPECT_EQ(countWords(), 1u) << "his own";
    Field->MovePlayer(MeadowPlaces::Map, MeadowPlaces::Arrival);
    EXPECT_EQ(countWords(), 4u) << "the note, Lin's greeting, his own and her answer";
}

TEST_F(PracticeGame, TheServerSaysWhomThePlayerMayFight)
{
    EnterWorld();
    GameObjectManager& objects = GameObjectManager::Instance();
    PlayUntil([&] { return objects.FindProxyPlayerByName(u"Lin"); });
    const uint32_t lin = objects.FindProxyPlayerByName(u"Lin")->GetId();
    PKSysLogic& rules = PKSysLogic::Instance();
    // Looks her up anew at each call, as hiding takes her object away. She has to be there, since
    // the result is used without a check.
    const auto isFriendly = [&] { return IsFriendly(*objects.FindObject(lin)); };
    EXPECT_TRUE(isFriendly());

    rules.SetPKMode(PKMode::Secure);
    // The mode has to reach the player before it can be judged. Lin is still spared then, as she
    // has no flag yet.
    PlayUntil([&] { return objects.GetMainPlayer().GetPKMode() == uint32_t(PKMode::Secure); });
    EXPECT_TRUE(isFriendly());
    World->Get<PracticeFeuds>().SetPK(lin, {.Flag = true});
    PlayUntil([&] { return !isFriendly(); });
    // Protection outweighs the flag, and the flag counts again as soon as it ends.
    World->Get<PracticeFeuds>().Protect(ProtectionNotice::Reason::Region, true);
    PlayUntil(isFriendly);
    World->Get<PracticeFeuds>().Protect(ProtectionNotice::Reason::Region, false);
    PlayUntil([&] { return !isFriendly(); });

    World->Get<PracticeNeighbours>().Hide(lin);
    PlayUntil([&] { return !objects.FindObject(lin); });
    World->Get<PracticeNeighbours>().Show(lin);
    // The flag was set before she was hidden and must come back with her. The first half keeps the
    // second from looking up somebody who is not there.
    PlayUntil([&] { return objects.FindObject(lin) && !isFriendly(); });
}
