/*
 * Measures a frame of a battle between a hundred heroes and a hundred wolves, against posing two
 * hundred figures plainly. Battle brings the arrival of each pair as records, and PlayFight lets a
 * share of the fighters use a skill before it plays a frame. Fighters have the identifiers 1 to
 * 200: heroes the odd ones, each with his wolf at the next even one, and UseSkill depends on this.
 * PlayBattle checks the view, empties OpenGL's functions and plays three seconds before it
 * measures.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PlainPoses.h"
#include "benchmarks/PracticeMeadow.h"
#include "logic/world/effect/FloatText.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/People.h"
#include "records/SkillRecords.h"
#include "Show/GraphicsManager.h"
#include "tests/EmptyOpenGl.h"

#include <memory>

namespace
{
constexpr uint32_t FightCount = 100, FighterCount = 2 * FightCount;
constexpr uint32_t FramesPerSecond = 1000 / FrameInfo::StepTime;

// As many heroes as wolves, each in front of his enemy, and all in view of the player. Everybody uses a skill in each
// second.
class Battle : public PracticeMeadow
{
public:
    Battle()
    {
        std::vector<std::unique_ptr<PracticeFigure>> heroes = MakeCrowd(FightCount);
        for (uint32_t i = 0; i < FightCount; ++i)
        {
            // Ten pairs to a row, 2.6 apart, and rows 2.4 apart. Pair 37 stands 5.9 to the side of
            // the arrival place and 7.2 along the other axis.
            const glm::vec2 place =
                MeadowPlaces::Arrival + glm::vec2(float(i % 10) * 2.6f - 12.3f, float(i / 10) * 2.4f);
            const auto& like = static_cast<const PracticePerson&>(*heroes[i]);
            const PracticePerson hero(1 + 2 * i, like.Role, place, place + glm::vec2(1, 0));
            const PracticeMonster wolf(2 + 2 * i, {1 + i % 2, 5, 1'000'000}, place + glm::vec2(1.3f, 0));
            Bring(WriteRecord(hero.DescribeArrival(0)));
            Bring(WriteRecord(wolf.DescribeArrival(0)));
            // Kept by pair: hero 1 + 2 * i finds his job at index i, since halving his identifier
            // drops the remainder.
            Jobs.push_back(like.Role.Look.Job);
        }
        PlayFrame(); // links the programs, too
    }

    bool IsAllInView() const
    {
        const QZ3D::Frustum& view = GraphicsManager::Instance().GetCamera().GetCamera().GetFrustum();
        for (uint32_t fighter = 1; fighter <= FighterCount; ++fighter)
        {
            const glm::vec3 place = Objects().FindObject(fighter)->GetModel()->GetPosition();
            // A box without size tests only the point where the figure stands.
            if (view.Test({place, place}) == QZ3D::FrustumTest::Outside)
            {
                return false;
            }
        }
        return true;
    }

    void PlayFight()
    {
        // Spreads the skills evenly over a second. With 25 frames in a second, say, the fourth
        // frame calls fighters 4, 29, 54 and so on, and each has his next turn 25 frames later.
        for (uint32_t fighter = Frame++ % FramesPerSecond; fighter < FighterCount; fighter += FramesPerSecond)
        {
            UseSkill(1 + fighter);
        }
        PlayFrame();
    }

private:
    void UseSkill(uint32_t fighter)
    {
        constexpr uint16_t bite = 1001, fire = 101;
        // Jobs 1, 2, 4 and 8 have a blow. The job is the index, so it must not exceed 8.
        constexpr uint16_t blows[] = {0, 1, 2, 0, 3, 0, 0, 0, 4}; // by job
        constexpr int32_t loss = 12;
        const bool isHero = fighter % 2 == 1;
        // Partners aim at each other: 1 at 2, and 2 at 1.
        const uint32_t target = isHero ? fighter + 1 : fighter - 1;
        const uint16_t blow = isHero ? blows[Jobs[fighter / 2]] : bite;
        Bring(WriteRecord(SkillCast{.Caster = fighter,
                                    .Targets = {target},
                                    .Skill = isHero && Frame / FramesPerSecond % 3 == 0 ? fire : blow,
                                    .Level = 1,
                                    .Hits = {{.Target = target, .What = HitKind::Normal, .Value = loss}}}));
        // The game writes the losses of the player and his enemy only.
        ShowFloatText(*Objects().FindObject(target), u"-12", FloatTextLane::Rising, 0xFFFFFFFF);
    }

    std::vector<uint8_t> Jobs;
    uint32_t Frame = 0;
};

void PlayBattle(benchmark::State& state)
{
    Battle battle;
    if (!battle.IsAllInView())
    {
        state.SkipWithError("not all fighters are in view");
    }
    EmptyOpenGl empty;
    // Three seconds contain one whole round of fire and blows.
    for (uint32_t i = 0; i < 3 * FramesPerSecond; ++i) // until all skills have been seen
    {
        battle.PlayFight();
    }
    for (auto _ : state)
    {
        battle.PlayFight();
    }
}

const bool Registered = Compare("fight", PlayBattle, PosePlainly<FighterCount>);
}
