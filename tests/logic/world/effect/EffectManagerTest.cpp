/*
 * Plays chains of effects between two figures and checks how long each is playing, what ends it
 * early, and that listeners may start and stop effects while an end is being told. Time moves by
 * hand: Play advances the clock, the manager and the graphics together in steps of 20 ms. Ends
 * arrive in OnEffectFinished, which records them in order and then runs OnEnd if a test has set
 * it.
 */
#include "logic/world/effect/EffectManager.h"
#include "platform/Clock.h"
#include "tests/GameFolder.h"
#include "tests/Show/effect/CardEffect.h"

#include <gtest/gtest.h>

namespace
{
// Two figures without models, and "Card.eff", which lasts for 300 ms.
class EffectManagerTest : public testing::Test, protected ShowLayerEvent
{
protected:
    EffectManagerTest()
    {
        Clock::SetByHand(1000, 0);
        WriteCardEffect("Card.eff", std::vector<PracticeAnimation::Frame>(9));
        ShowLayerEventList::Instance().Add(this); // hears of each end before the manager does
        Effects.SetUp();
    }
    ~EffectManagerTest() override { EffectManager::Destroy(); }

    // Rounds up to whole steps: 90 plays for 100 ms, and 0 does nothing.
    void Play(uint32_t milliseconds)
    {
        for (uint32_t time = 0; time < milliseconds; time += 20)
        {
            Clock::Advance(20);
            Effects.SlowTick();
            GraphicsManager::Instance().Render(20);
        }
    }

    void OnEffectFinished(uint32_t effect, uint32_t) override
    {
        Ended.push_back(effect);
        if (OnEnd)
        {
            OnEnd();
        }
    }

    // The ids given to Source and Target below.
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
    // Times add up along a chain, 300 + 300 = 600, and a file that does not exist takes none of
    // it. A third field of 1 holds the effect for 1000 ms, while -2 leaves it at a single run.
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
        const uint32_t number = Effects.CreateEffectChain(chain, Between);
        EXPECT_EQ(number != 0, time != 0);
        // Looks 60 ms before the end and 60 after it: for 600 that is at 540 and 660. The minimum
        // keeps the unsigned subtraction from wrapping when the time is 0.
        Play(time - std::min(time, 60u));
        EXPECT_EQ(Effects.IsPlaying(number), time != 0) << time;
        Play(120);
        EXPECT_FALSE(Effects.IsPlaying(number)) << time;
    }
}

TEST_F(EffectManagerTest, WhoeverLeavesOrStopsItEndsAllOfTheChain)
{
    const Effect endless{"Card.eff", EffectKind::Follow, Effect::Endless};
    const uint32_t left = Effects.CreateEffectChain({endless, endless}, Between);
    const uint32_t stopped = Effects.CreateEffectChain({endless, endless}, {2});
    Play(3000);
    EXPECT_TRUE(Effects.IsPlaying(left) && Effects.IsPlaying(stopped));
    Effects.StopEffect(stopped);
    Source.reset();
    Play(1000);
    EXPECT_FALSE(Effects.IsPlaying(left) || Effects.IsPlaying(stopped));
    // One entry for each chain, as the second effects never begin. The stopped chain is heard of
    // last, although StopEffect was called before Source left.
    EXPECT_EQ(Ended, (std::vector{left, stopped}));
}

TEST_F(EffectManagerTest, AtAnEndOthersBeginAndEnd)
{
    const Effect card{"Card.eff", EffectKind::Follow};
    const uint32_t first = Effects.CreateEffectChain({card, card}, Between);
    const uint32_t second = Effects.CreateEffect(card, Between);
    uint32_t third = 0;
    OnEnd = [&]
    {
        Effects.StopEffect(first);
        Effects.StopEffect(second);
        // Creates one effect and no more; otherwise the end of each new effect would begin another
        // without end.
        third = third ? third : Effects.CreateEffect(card, Between);
    };
    Play(1000);
    // The first chain is stopped while its first card ends, so its second card is not played, and
    // stopping the second effect repeatedly still gives one end.
    EXPECT_EQ(Ended, (std::vector{first, second, third}));
    EXPECT_FALSE(Effects.IsPlaying(first) || Effects.IsPlaying(third));
}
