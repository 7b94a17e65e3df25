/*
 * Plays through clicks on things lying on the ground and checks which requests reach the server.
 * The fixture enters the world, has the practice server lay out three things at distances 2.9, 2.5
 * and 8.0 from the arrival point, and waits until they are there. A click goes to the show layer's
 * listeners; the PickRequest that follows lands in the server's handler, which fills Requests and
 * Wanted, and the tests poll these while the game plays on.
 */
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "records/DropRecords.h"
#include "Show/ShowLayerEvent.h"
#include "tests/session/PracticeGame.h"

#include <atomic>

namespace
{
class PickUpTest : public PracticeGame
{
protected:
    static constexpr uint32_t Near = 9001, Beside = 9002, Far = 9003;

    PickUpTest()
    {
        EnterWorld();
        Server.SetKnownIds({}); // nobody has left what lies there
        Server.On<PickRequest>(
            [this](const PickRequest& request)
            {
                ++Requests;
                Wanted = request.Drop;
            });
        DropNotice notice{.CanPick = true, .Things = {}};
        for (auto [id, distance] : {std::pair(Near, 2.9f), std::pair(Beside, 2.5f), std::pair(Far, 8.0f)})
        {
            const glm::vec2 place = MeadowPlaces::Arrival + glm::vec2(0, distance);
            notice.Things.push_back({.Id = id, .Position = {place.x, 0, place.y}});
        }
        Server.Send(notice);
        PlayUntil([] { return Objects().FindObject(Far); });
    }

    static GameObjectManager& Objects() { return GameObjectManager::Instance(); }
    static void Click(uint32_t object)
    {
        ShowLayerEventList::Instance().Notify(
            [&](ShowLayerEvent& listener)
            { listener.OnMouseObjects(MouseButton::LeftDown, std::span(&object, 1), {}); });
    }

    std::atomic<uint32_t> Requests = 0, Wanted = 0;
};
}

TEST_F(PickUpTest, HeTakesWhatIsNearAndWalksToTheRest)
{
    Click(Near);
    Click(Near);
    PlayUntil([this] { return Wanted == Near; });
    Click(Far);
    PlayUntil([this] { return Wanted == Far; });
    EXPECT_EQ(Requests, 2u) << "the second click meant the same";
    // Far lay 8.0 from where he arrived, so a distance of 2.5 proves that he walked.
    EXPECT_LE(GetGroundDistance(Objects().GetMainPlayer(), *Objects().FindObject(Far)), 2.5f);
}

TEST_F(PickUpTest, WhatHeWantsTooSoonWaits)
{
    const uint64_t start = Clock::Milliseconds();
    Click(Near);
    Click(Far); // which would lead him away
    Click(Beside);
    // Wanted keeps just the latest request, so Near has to be awaited before Beside.
    PlayUntil([this] { return Wanted == Near; });
    PlayUntil([this] { return Wanted == Beside; });
    EXPECT_GE(Clock::Milliseconds() - start, 500u);
}

TEST_F(PickUpTest, WhoMayNotActTakesNothing)
{
    constexpr uint16_t frozen = 3;
    Player& hero = Objects().GetMainPlayer();
    const auto playOn = [this]
    { PlayUntil([end = Clock::Milliseconds() + 1000] { return Clock::Milliseconds() >= end; }); };
    Click(Near);
    Click(Beside);
    hero.GetStatusManager().AddStatus({.Status = frozen, .Level = 1, .Seconds = -1});
    playOn();
    EXPECT_EQ(Wanted, Near) << "what he had wanted before waits for him no longer";
    // The first pass finds him frozen. Its end lifts the status and sets HP to 0, so the second
    // pass finds him dead, and that one ends with full HP for the last click.
    for (const bool isHeld : {true, false})
    {
        Click(Beside);
        Click(Far);
        playOn();
        EXPECT_EQ(Requests, 1u);
        hero.GetStatusManager().RemoveStatus(frozen);
        hero.Set(ObjectProperty::HP, isHeld ? 0 : hero.GetMaxHP());
    }
    Click(Beside);
    PlayUntil([this] { return Wanted == Beside; });
}
