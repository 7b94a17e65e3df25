/*
 * Sends the player of a running game towards a point or a monster and checks where he stops,
 * whether the callback comes, and what makes him give up. SetOut gives him the deportment with a
 * callback that counts in Arrivals; the game is then played until a condition holds or for a fixed
 * time. A count that stays at 0 shows that a walk was called off and did not arrive.
 */
#include "logic/minimap/MiniMapLogic.h"
#include "logic/skill/SkillMgr.h"
#include "logic/skill/WalkCloseToAttackState.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "tests/UILogic/InterfaceGame.h"

#include <glm/geometric.hpp>

namespace
{
// The player has somewhere to go in the meadow.
class WalkCloseStateTest : public InterfaceGame
{
protected:
    // Five from where he enters, so with the usual distance of 2 he has about 3 to walk.
    static constexpr glm::vec2 Goal = MeadowPlaces::Arrival + glm::vec2(0, 5);

    WalkCloseStateTest()
    {
        EnterWorld();
        PlayUntil([] { return GetHero().CanAct(); });
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static float GetDistance() { return glm::distance(GetHero().GetGroundPosition(), Goal); }
    void SetOut(const glm::vec2& goal, float distance = 2)
    {
        GetHero().SetDeportment(Ref(new WalkCloseState(goal, distance, [this] { ++Arrivals; })));
    }

    int Arrivals = 0;
};
}

TEST_F(WalkCloseStateTest, HeActsWhenHeIsNear)
{
    SetOut(Goal);
    PlayUntil([&] { return Arrivals != 0; });
    EXPECT_NEAR(GetDistance(), 2, 0.3f);
    PlayFor(500);
    EXPECT_EQ(GetHero().GetAction(), ObjectAction::Idle);
    EXPECT_EQ(Arrivals, 1);

    // He stands about 3 from this point, farther than the 2 he needs, so he does set out. The
    // callback comes even though his way is cut short.
    SetOut(MeadowPlaces::Arrival);
    PlayFor(100);
    GetHero().ClearMoveSteps(); // something holds him
    PlayFor(100);
    EXPECT_EQ(Arrivals, 2);
    EXPECT_FALSE(GetHero().GetCurrentDeportment());
}

TEST_F(WalkCloseStateTest, OthersMayCallHimOff)
{
    const auto click = [](uint32_t object)
    {
        ShowLayerEventList::Instance().Notify(
            [=](ShowLayerEvent& listener) {
                listener.OnMouseObject(MouseButton::LeftDown, object, {1, 0, 1});
            });
    };
    SetOut(Goal);
    PlayFor(100);
    // A click on an object leaves him walking, while one on no object calls him off.
    click(7);
    EXPECT_TRUE(GetHero().GetCurrentDeportment());
    click(ShowLayerEvent::NoObject);
    EXPECT_FALSE(GetHero().GetCurrentDeportment());
    PlayFor(3000);
    EXPECT_GT(GetDistance(), 4);

    const MiniMapLogic& map = MiniMapLogic::Instance();
    SetOut(Goal);
    PlayFor(100);
    map.WalkToPoint(map.GetOffset(MeadowPlaces::Arrival), 50);
    PlayFor(3000);
    EXPECT_LT(glm::distance(GetHero().GetGroundPosition(), MeadowPlaces::Arrival), 0.5f);
    EXPECT_EQ(Arrivals, 0) << "he has gone somewhere else";

    // The deportment is gone as soon as SetDeportment returns, and the callback is not made.
    SetOut({500, 500}); // there is no way
    EXPECT_FALSE(GetHero().GetCurrentDeportment());
    EXPECT_EQ(Arrivals, 0);
}

TEST_F(WalkCloseStateTest, HeFollowsWhomHeMeansToFight)
{
    constexpr float reach = 3;
    GameObject* wolf = nullptr;
    PlayUntil(
        [&]
        {
            GameObjectManager::Instance().ForEach(GameObjectType::Monster, [&](GameObject& each) { wolf = &each; });
            return wolf != nullptr;
        });
    // Six is twice the reach. The second call moves the wolf while he is on his way, so the path
    // to its first place no longer serves.
    const auto flee = [&] { wolf->SetPosition(GetHero().GetPosition() + glm::vec3(0, 0, 6)); };
    flee();
    const uint16_t attack = SkillMgr::Instance().GetAttackSkillId();
    CDConfiguration::Instance().Start(CDConfiguration::FirstOfSkill + attack, 5000); // after a blow at somebody else
    // The skill cannot strike while it cools down, yet the walk to the wolf begins.
    EXPECT_EQ(SkillMgr::Instance().UseSkill(attack, {.Target = wolf, .WalksCloser = true}), SkillUse::CoolsDown);
    PlayFor(500);
    flee();
    // The cast gives null for no deportment as well as for another one; either ends the wait.
    PlayUntil([] { return !dynamic_cast<WalkCloseToAttackState*>(GetHero().GetCurrentDeportment()); });
    EXPECT_NEAR(GetGroundDistance(GetHero(), *wolf), 0.9f * reach, 0.4f);
}
