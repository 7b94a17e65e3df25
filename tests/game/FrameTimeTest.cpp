/*
 * Lets a missile fly from one object to another with the clock set by hand, and checks that it
 * moves by the same amount in each frame. Each round sets the time, runs a frame of the state
 * machine and reads the place of the missile from the scene, so the whole path from clock to
 * picture takes part.
 */
#include "engine/scene/node/qzNode.h"
#include "game/StateMachineManager.h"
#include "platform/Clock.h"
#include "tests/Show/effect/CardEffect.h"
#include "tests/Show/WorldTest.h"

using namespace QZ3D;

// More frames come than steps of the rules.
TEST_F(WorldTest, AMissileFliesOnInEachFrame)
{
    constexpr uint32_t framesPerSecond = 144, source = 1, target = 2;
    constexpr float speed = 32; // in a second
    Clock::SetByHand(1000, 0);
    StartView(0, 0);
    WriteCardEffect("Card.eff", std::vector<PracticeAnimation::Frame>(30));
    const HVObjectPtr thrower = View().CreateObject(source), struck = View().CreateObject(target);
    thrower->SetPosition({-5, 0, 0});
    struck->SetPosition({5, 0, 0});
    StateMachineManager& machine = StateMachineManager::Instance();
    machine.Frame();
    ASSERT_TRUE(View().GetEffects().CreateEffect(1, "Card.eff", {EffectMotion::Fly, source, target}));

    ScenePipeline& pipeline = *View().GetPipeline();
    float before = thrower->GetPosition().x;
    // 40 frames take 277 ms, in which the missile flies about 8.9 of the 10 units, so it is still
    // on its way at the end.
    for (uint32_t frame = 1; frame <= 40; ++frame)
    {
        // Computed from the start, so that rounding does not add up: the frames are 6 or 7 ms
        // apart.
        Clock::SetByHand(1000 + frame * 1000 / framesPerSecond, 0);
        machine.Frame();
        const std::vector<qzEntity*>& seen = pipeline.GetScene().CullEntities(pipeline.GetCamera());
        // The missile is the one entity in view; the two objects bring none.
        ASSERT_EQ(seen.size(), 1u);
        const float place = seen.front()->GetAttachedNode()->GetPosition().x;
        EXPECT_NEAR(place - before, speed / framesPerSecond, speed / 1000) << frame; // the clock has milliseconds
        before = place;
    }
}
