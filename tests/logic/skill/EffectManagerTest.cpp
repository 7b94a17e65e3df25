/*
 * Checks when chains of effects end and who is told of it. The fixture sets the clock by hand and
 * is itself the listener: Play moves time, the manager and the graphics on together, and
 * OnEffectEnd notes the number of what has ended. Figures are held by handles, so a test makes one
 * leave by dropping its handle.
 */
#include "logic/skill/EffectManager.h"
#include "platform/Clock.h"
#include "tests/GameFolder.h"
#include "tests/Show/effect/CardEffect.h"

#include <gtest/gtest.h>

namespace
{
// Two figures without models, and "Card.eff", which lasts for 300 ms.
class EffectManagerTest : public testing::Test, protected IEffectEvent
{
protected:
    EffectManagerTest()
    {
        Clock::SetByHand(1000, 0);
        WriteCardEffect("Card.eff", std::vector<PracticeAnimation::Frame>(9));
        Effects.SetUp();
    }
    ~EffectManagerTest() override { EffectManager::Destroy(); }

    void Play(uint32_t milliseconds)
    {
        for (uint32_t time = 0; time < milliseconds; time += 20)
        {
            Clock::Advance(20);
            Effects.SlowTick();
            GraphicsManager::Instance().Render(20);
        }
    }

    void OnEffectEnd(uint32_t effect) override
    {
        Ended.push_back(effect);
        // Runs inside the manager's call, so a test can start and stop effects at just that
        // moment.
        if (OnEnd)
        {
            OnEnd();
        }
    }

    static constexpr EffectPlace Between{1, 2};

    GameFolder Folder;
    HVObjectPtr Source = GraphicsManager::Instance().CreateObject(1);
    HVObjectPtr Target = GraphicsManager::Instance().CreateObject(2);
    EffectManager& Effects = EffectManager::BeginAnew();
    std::vector<uint32_t> Ended;
    std::function<void()> OnEnd;
};
}

TEST_F(EffectManagerTest, AChainEndsWithItsLastEffect)
{
    // An effect that cannot be shown takes no time: with the lost file first the chain lasts 300
    // ms, not 600.
    const struct
    {
        std::vector<Effect> Chain;
        uint32_t Time; // 0: nothing is seen
    } cases[] = {
        {{{"Card.eff", EffectKind::Follow}, {"Card.eff", EffectKind::Stand}}, 600},
        {{{"Lost.eff", EffectKind::Follow}, {"Card.eff", EffectKind::FollowTarget}}, 300},
        {{{"Card.eff", EffectKind::Follow, 1}}, 1000},
        {{{"Card.eff", EffectKind::Follow, -2}}, 300},
        {{{"Card.eff", EffectKind::Follow}, {"", EffectKind::Follow}, {"Card.eff", EffectKind::Follow}}, 300},
        {{{"Card.eff", EffectKind(7)}, {"", EffectKind::Follow}}, 0},
        {{}, 0},
    };
    for (const auto& [chain, time] : cases)
    {
        Ended.clear();
        const uint32_t number = Effects.CreateEffectChain(chain, Between, this);
        EXPECT_EQ(number != 0, time != 0);
        // Stops 60 ms before the end and then goes 60 ms past it, which leaves room for steps of
        // 20 ms. The min keeps a time of 0 from wrapping around.
        Play(time - std::min(time, 60u));
        EXPECT_TRUE(Ended.empty()) << time;
        Play(120);
        EXPECT_EQ(Ended, time ? std::vector{number} : std::vector<uint32_t>{}) << time;
    }
}

TEST_F(EffectManagerTest, WhoLeavesEndsItAndWhoStopsItHearsNothing)
{
    const Effect endless{"Card.eff", EffectKind::Follow, Effect::Endless};
    const uint32_t follows = Effects.CreateEffectChain({endless, endless}, Between, this);
    const uint32_t stopped = Effects.CreateEffectChain({endless, endless}, {2}, this);
    Play(3000);
    // Stopped by hand, this one reports nothing; the other loses figure 1 and reports its end,
    // though both were endless.
    Effects.StopEffect(stopped);
    Source.reset();
    Play(40);
    EXPECT_EQ(Ended, std::vector{follows});
}

TEST_F(EffectManagerTest, AtAnEndOthersBeginAndEnd)
{
    const Effect card{"Card.eff", EffectKind::Follow};
    struct Leaver final : IEffectEvent
    {
        void OnEffectEnd(uint32_t) override { FAIL(); }
    };
    auto leaver = std::make_unique<Leaver>();
    const uint32_t first = Effects.CreateEffect(card, Between, this);
    const uint32_t second = Effects.CreateEffect(card, Between, this);
    Effects.CreateEffect(card, Between, leaver.get());
    uint32_t third = 0;
    // The three last equally long. As the first ends, a listener is deleted, the ending effect and
    // one still due are stopped, and a new one begins. When that ends this runs again, and third
    // keeps it from starting another.
    OnEnd = [&]
    {
        leaver.reset();
        Effects.StopEffect(first);
        Effects.StopEffect(second);
        third = third ? third : Effects.CreateEffect(card, Between, this);
    };
    Play(1000);
    EXPECT_EQ(Ended, (std::vector{first, third}));
}
