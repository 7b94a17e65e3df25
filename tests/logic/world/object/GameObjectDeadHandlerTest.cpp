/*
 * Tells a running game of deaths, HP changes and revivals as the server would, and checks that the
 * fallen stay down until something brings them back. The player is killed in the midst of various
 * activities and then revived in several ways; a wolf shows when others fall. The Tell methods
 * deliver the notices, and PlayFor and PlayUntil let the game act on them. HP and death are
 * separate notices: having HP again does not raise the player.
 */
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/deportment/OncePerformState.h"
#include "logic/world/deportment/WalkCloseState.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/status/PreattackModeManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "session/ChangeLineLogic.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/InterfaceGame.h"

namespace
{
// The player in the meadow, and what the server says of him and a wolf.
class GameObjectDeadHandlerTest : public InterfaceGame
{
protected:
    static constexpr int32_t FallTime = 3000;

    GameObjectDeadHandlerTest()
    {
        EnterWorld();
        PlayUntil([] { return GetHero().CanAct(); });
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static bool IsDead() { return GameObjectDeadHandler::Instance().HasMainPlayerFallen(); }

    // A killer of 0 stands for none, and the notice then says so.
    static void TellDeath(uint32_t id, uint32_t killer = 0)
    {
        TellGame(DeathNotice{.Object = id, .HasKiller = killer != 0, .Killer = killer});
    }
    static void TellHP(uint32_t id, uint32_t hp) { TellGame(HPChange{id, hp}); }
    static void TellRevival(uint32_t id, const glm::vec2& place) { TellGame(Revival{id, place}); }

    // The same action in all four places makes the blow look alike whether he walks or is armed.
    // The caller has to put the result into a Ref.
    static OncePerformState* MakeBlow()
    {
        constexpr auto blow = ObjectAction::Attack;
        return new OncePerformState({blow, blow, blow, blow});
    }
};
}

TEST_F(GameObjectDeadHandlerTest, WhateverThePlayerDoesHeFallsAndStaysDown)
{
    const glm::vec2 ahead = MeadowPlaces::Arrival + glm::vec2(3, -3);
    // Each entry starts something that death has to break off. The walk up to somebody fails the
    // test if it reports an arrival, since dying on the way is none. In the last entry he is
    // already falling when the death is told again.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"stands", [] {}},
        {"walks", [&] { ObjectWalk::Instance().WalkTo(ahead); }},
        {"follows the cursor", [] { GetHero().FollowCursor(true); }},
        {"chants", [] { GetHero().GetIntonate().Start(1, 2); }},
        {"chants without standing for it", [] { GetHero().GetIntonate().Start(999, 2); }},
        {"strikes", [] { GetHero().SetDeportment(Ref(MakeBlow())); }},
        {"flinches", [] { OncePerformState::BeHit(GetHero()); }},
        {"walks up to somebody",
         [&] { GetHero().SetDeportment(Ref(new WalkCloseState(ahead, 1, [] { ADD_FAILURE() << "arrives"; }))); }},
        {"looks like somebody else",
         [] { GetHero().SetLook(LookLayer::Status, [](HVObjectDesc& look) { look.SubKind = 2; }); }},
        {"rides", [] { GetHero().GetStatusManager().AddStatus({.Status = 21, .Level = 1, .Seconds = -1}); }},
        {"falls", [] { TellDeath(GetHero().GetId()); }},
    };
    for (const auto& [name, begin] : cases)
    {
        SCOPED_TRACE(name);
        Player& hero = GetHero();
        const uint32_t id = hero.GetId();
        begin();
        // Gives the activity time to get under way before he dies.
        PlayFor(100);
        TellHP(id, 0);
        TellDeath(id);
        // Taken right after the death, so any later step of a walk that was not broken off shows
        // as a difference.
        const glm::vec3 place = hero.GetPosition();
        for (bool hasFallen : {false, true}) // then he has HP again, but may not get up yet
        {
            // These calls all try to change what he does while he lies: a flinch, the end of a
            // chant, the ready pose, another line and a walk.
            OncePerformState::BeHit(hero);
            hero.GetIntonate().Finish();
            PreattackModeManager::Instance().Begin(id);
            ChangeLineLogic::Instance().RequestChangeLine(9); // which the server refuses
            EXPECT_FALSE(ObjectWalk::Instance().WalkTo(ahead));
            PlayFor(hasFallen ? 200 : FallTime);
            TellHP(id, 60);
        }
        // Takes back the look that one of the cases has set; changing the figure must not make him
        // stand up either.
        hero.SetLook(LookLayer::Status, {});
        EXPECT_TRUE(IsDead());
        EXPECT_EQ(hero.GetAction(), ObjectAction::Dead);
        EXPECT_FALSE(hero.GetIntonate().IsIntoning());
        EXPECT_FALSE(hero.IsFollowingCursor());
        EXPECT_FALSE(hero.GetStatusManager().IsRiding()) << "though the server has not said so";
        EXPECT_EQ(hero.GetPosition(), place);

        // Also puts him back at the place from which the next case starts.
        TellRevival(id, MeadowPlaces::Arrival);
        EXPECT_FALSE(IsDead());
        // Lets the six seconds of the ready pose begun above run out.
        Clock::Advance(6000); // he stands ready to fight on
        PlayFor(200);
        EXPECT_FALSE(hero.GetCurrentDeportment());
    }
}

TEST_F(GameObjectDeadHandlerTest, EachRoadLeadsHimBack)
{
    const glm::vec2 here = MeadowPlaces::Arrival, elsewhere = here + glm::vec2(2, -2);
    // End is where he must stand afterwards, compared exactly.
    struct Road
    {
        const char* Name;
        std::function<void()> Take;
        glm::vec2 End;
    };
    const Road roads[] = {
        {"on another line",
         [&]
         {
             // The pause lasts until the lambda returns, so the line is entered within it.
             const auto pause = Server.Pause();
             World->OnLineEntered();
         },
         here},
        {"where the map is loaded anew", [&] { World->MovePlayer(1, here); }, here},
        {"where he lies", [] { TellGame(OwnRevival()); }, here},
        {"elsewhere", [&] { TellRevival(GetHero().GetId(), elsewhere); }, elsewhere},
    };
    for (const Road& road : roads)
    {
        SCOPED_TRACE(road.Name);
        TellHP(GetHero().GetId(), 0);
        TellDeath(GetHero().GetId());
        PlayFor(FallTime);
        EXPECT_TRUE(IsDead());
        TellHP(GetHero().GetId(), 60);
        road.Take();
        // Some roads take the game a while, so this waits until he is up and can act again.
        PlayUntil([] { return !IsDead() && GetHero().CanAct(); });
        PlayFor(200);
        EXPECT_EQ(GetHero().GetGroundPosition(), road.End);
        // A walk was refused while he lay; that it is accepted now and shows as Walk proves that
        // he is free again.
        EXPECT_TRUE(ObjectWalk::Instance().WalkTo(here + glm::vec2(1, 0)));
        PlayFor(100);
        EXPECT_EQ(GetHero().GetAction(), ObjectAction::Walk);
        ObjectWalk::Instance().StopWalk(GetHero());
        // The next road starts from here. Reviving where he lies would otherwise end where this
        // walk has led him.
        GetHero().SetPosition({here.x, 0, here.y});
    }
}

// Those whom somebody in view has killed fall with his blow.
TEST_F(GameObjectDeadHandlerTest, OthersFallWhenTheirTimeHasCome)
{
    constexpr uint32_t wolf = 5000, killer = 5001;
    const auto bring = [](uint32_t id, uint32_t hp) { TellGame(MonsterArrival{.Id = id, .HP = hp, .MaxHP = 100}); };
    // Plays for 60 ms before it looks, so it gives the state a few frames after a notice and not
    // in the same moment.
    const auto see = [&]
    {
        PlayFor(60);
        const GameObject& object = *GameObjectManager::Instance().FindObject(wolf);
        return std::pair(object.GetAction(), object.GetCurrentDeportment() != nullptr);
    };
    const std::pair lies(ObjectAction::Dead, true), stands(ObjectAction::Idle, false);
    bring(killer, 100);
    bring(wolf, 100);
    TellHP(wolf, 0);
    TellDeath(wolf, killer);
    // The killer is in view, so the wolf stands on although it has no HP and its death has been
    // told.
    EXPECT_EQ(see(), stands);
    PlayFor(3000);
    EXPECT_EQ(see(), lies); // by a blow that the tables do not show
    bring(wolf, 100);
    TellGame(EnergyGain{.Foe = wolf, .Energy = 7, .Winner = GetHero().GetId()});
    EXPECT_EQ(GetHero().GetEnergy(), 7u);
    // With a killer who cannot be found there is no blow to wait for, and the wolf falls at once.
    TellDeath(wolf, 77); // who is not there
    EXPECT_EQ(see(), lies);
    EXPECT_FALSE(GameObjectManager::Instance().FindObject(wolf)->HasSoulMark()); // it is on its way to him
    // An arrival under a known id replaces its state: with 100 HP the wolf stands again, with 0 it
    // lies without a death notice.
    bring(wolf, 100);
    EXPECT_EQ(see(), stands);
    bring(wolf, 0);
    EXPECT_EQ(see(), lies);
    // The same must hold for a wolf that is created anew and not just updated.
    GameObjectManager::Instance().RemoveObject(wolf);
    bring(wolf, 0);
    EXPECT_EQ(see(), lies);
    TellRevival(wolf, {});
    // The revival shows its own action at once, and a few frames later the wolf stands without a
    // deportment.
    EXPECT_EQ(GameObjectManager::Instance().FindObject(wolf)->GetAction(), ObjectAction::Relive);
    EXPECT_EQ(see(), stands);
}
