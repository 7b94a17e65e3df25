/*
 * Plays short fights and a way home in the practice world: the fixture sets the hero near a wolf,
 * a test asks SkillMgr to use a skill, then frames run until the objects show the result. UseSkill
 * answers at once with what the request led to, while hit points, chanting and position change
 * only as the frames pass.
 */
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "tests/UILogic/InterfaceGame.h"

namespace
{
// The player has come into the view of a young wolf.
class SkillRoadTest : public InterfaceGame
{
protected:
    SkillRoadTest()
    {
        EnterWorld();
        const glm::vec2 place = MeadowPlaces::YoungWolves[0] + glm::vec2(9, 0);
        World->MovePlayer(1, place);
        // The move takes effect in later frames. A test that began sooner could have no wolf to
        // aim at or a hero who cannot act yet.
        PlayUntil([&] { return GetHero().GetGroundPosition() == place && FindWolf() && GetHero().CanAct(); });
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static GameObject* FindWolf() { return GameObjectManager::Instance().FindObject(3001); }
};
}

TEST_F(SkillRoadTest, AClickLeadsToTheWolfAndThroughTheFight)
{
    SkillMgr& skills = SkillMgr::Instance();
    const SkillAim click = {.Target = FindWolf(), .WalksCloser = true};
    for (int clicks = 0; clicks < 2; ++clicks) // the second one finds him on the way
    {
        EXPECT_EQ(skills.UseSkill(skills.GetAttackSkillId(), click), SkillUse::WalksCloser);
    }
    // The wolf is looked up anew in each frame, as he may leave the view, and 3000 frames bound
    // the wait if he does not die.
    for (int frame = 0; frame < 3000 && FindWolf() && FindWolf()->GetHP() != 0; ++frame)
    {
        PlayFor(FrameTime);
    }
    EXPECT_TRUE(FindWolf() && FindWolf()->GetHP() == 0);
}

TEST_F(SkillRoadTest, AChantComesBeforeTheMissile)
{
    constexpr uint16_t fireMissile = 101;
    SkillMgr& skills = SkillMgr::Instance();
    const auto use = [&] { return skills.UseSkill(fireMissile, {.Target = FindWolf()}); };
    EXPECT_EQ(use(), SkillUse::Sent);
    PlayUntil([] { return GetHero().GetIntonate().IsIntoning(); });
    EXPECT_EQ(use(), SkillUse::Chants);
    PlayUntil([] { return FindWolf()->GetHP() < FindWolf()->GetMaxHP(); });
    EXPECT_FALSE(GetHero().GetIntonate().IsIntoning());
    // The chant is over by now, so it is the cooldown that holds back the third use.
    EXPECT_EQ(use(), SkillUse::CoolsDown);
}

TEST_F(SkillRoadTest, AScriptLeadsHome)
{
    EXPECT_EQ(SkillMgr::Instance().UseSkill(5001, {}), SkillUse::Sent);
    PlayUntil([] { return GetHero().GetGroundPosition() == MeadowPlaces::Arrival; });
}
