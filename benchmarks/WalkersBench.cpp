/*
 * Times a second of the game with 500 other players walking about, and the arrival of those
 * players. Meadow encodes the arrival records once, hands them to the game as messages and drives
 * clock and main state by hand. Routes supplies the same corners to the game's walkers and to
 * WalkPlainly, which only moves points over a height map. The arrival is compared with posing
 * figures from plain arrays.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PlainPoses.h"
#include "benchmarks/PracticeMeadow.h"
#include "logic/minimap/MiniMapLogic.h"
#include "practice/server/People.h"
#include "tests/EmptyOpenGl.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <memory>
#include <random>

namespace
{
constexpr size_t PlayerCount = 500;
constexpr uint32_t StepsPerSecond = 1000 / FrameInfo::StepTime;

class Meadow : public PracticeMeadow
{
public:
    Meadow()
    {
        for (const std::unique_ptr<PracticeFigure>& player : MakeCrowd(PlayerCount))
        {
            // The cast is unchecked: MakeCrowd has to return nothing but PracticePerson.
            Arrivals.push_back(WriteRecord(static_cast<const PracticePerson&>(*player).DescribeArrival(0)));
        }
    }

    void Arrive() { std::ranges::for_each(Arrivals, Bring); }
    void Leave() { Objects().ClearAll(); }

    void PlaySecond()
    {
        constexpr uint32_t slowTickTime = 50;
        for (uint32_t step = 1; step <= StepsPerSecond; ++step)
        {
            // The clock moves first, so that the step already sees the new time.
            Clock::Advance(FrameInfo::StepTime);
            Machine.GetMainState().Step();
            // True for the first step at or after each multiple of 50 ms. With steps of 20 ms
            // those are 60, 100, 160 and 200 ms, so 20 slow ticks come to a second.
            if (step * FrameInfo::StepTime % slowTickTime < FrameInfo::StepTime)
            {
                Machine.GetMainState().SlowTick();
            }
        }
    }

private:
    std::vector<std::vector<std::byte>> Arrivals;
};

// Each walks from corner to corner for ever.
class Routes
{
public:
    Routes()
    {
        // A fixed seed, so that both benchmarks walk the same routes.
        std::mt19937 random(1);
        std::uniform_real_distribution<float> place(-30.0f, 30.0f);
        for (Route& route : All)
        {
            for (glm::vec2& corner : route.Corners)
            {
                corner = {place(random), place(random)};
            }
        }
    }
    const glm::vec2& GoOn(size_t walker)
    {
        Route& route = All[walker];
        // The counter only grows, and the remainder leads from the sixteenth corner back to the
        // first. Its overflow does no harm, since 16 divides 2^32.
        return route.Corners[route.Next++ % std::size(route.Corners)];
    }

private:
    struct Route
    {
        glm::vec2 Corners[16];
        uint32_t Next = 0;
    };
    std::vector<Route> All{PlayerCount};
};

void PlayWalkers(benchmark::State& state)
{
    Meadow meadow;
    meadow.Arrive();
    Routes routes;
    std::vector<GameObject*> walkers;
    meadow.Objects().ForEach(GameObjectType::ProxyPlayer, [&](GameObject& player) { walkers.push_back(&player); });
    if (walkers.size() != PlayerCount || !walkers.back()->GetModel())
    {
        state.SkipWithError("not all players have come");
    }
    MiniMapLogic::Instance().SetOption(MiniMapLogic::Option::OtherPlayers,
                                       false); // drawing them there is not what is measured
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        for (size_t i = 0; i < walkers.size(); ++i)
        {
            // The next corner is added while a line is still left, so that walkers do not stop
            // between two calls. At most one is added for each second played.
            if (walkers[i]->GetMoveSteps().GetLineCount() < 2)
            {
                walkers[i]->WalkOnTo(routes.GoOn(i));
            }
        }
        meadow.PlaySecond();
    }
}

// Hills in squares of a metre.
class PlainGround
{
public:
    PlainGround()
    {
        std::mt19937 random(2);
        std::uniform_real_distribution<float> height(0.0f, 1.0f);
        std::ranges::generate(Heights, [&] { return height(random); });
    }
    float GetHeight(const glm::vec2& place) const
    {
        const glm::vec2 corner = glm::floor(place), part = place - corner;
        // The origin is in the middle of the square: (1.25, -3) reads row 29, column 33, and
        // blends a quarter of the way to the next column. Corners lie within 30 of the origin, so
        // the neighbours at row[Side + 1] exist, too.
        const float* row = &Heights[size_t(corner.y + Side / 2) * Side + size_t(corner.x + Side / 2)];
        return glm::mix(glm::mix(row[0], row[1], part.x), glm::mix(row[Side], row[Side + 1], part.x), part.y);
    }

private:
    static constexpr size_t Side = 64;
    std::array<float, Side * Side> Heights;
};

// They go from corner to corner, too, over hills, and look where they go; but nobody else knows of them.
void WalkPlainly(benchmark::State& state)
{
    struct Walker
    {
        glm::vec2 Place{0.0f}, Stride{0.0f};
        uint32_t StepsLeft = 0;
        glm::mat4 Seen{1.0f};
    };
    std::vector<Walker> walkers(PlayerCount);
    const PlainGround ground;
    Routes routes;
    for (auto _ : state)
    {
        for (uint32_t step = 0; step < StepsPerSecond; ++step)
        {
            for (size_t i = 0; i < walkers.size(); ++i)
            {
                Walker& walker = walkers[i];
                if (walker.StepsLeft == 0)
                {
                    const glm::vec2 line = routes.GoOn(i) - walker.Place;
                    // Adding one keeps the divisor above zero even for a line of no length, and
                    // the stride no longer than WalkSpeed: 2.5 strides become 3 shorter ones,
                    // which end at the corner.
                    walker.StepsLeft = uint32_t(glm::length(line) / WalkSpeed) + 1;
                    walker.Stride = line / float(walker.StepsLeft);
                }
                walker.Place += walker.Stride;
                --walker.StepsLeft;
                const glm::vec3 place(walker.Place.x, ground.GetHeight(walker.Place), walker.Place.y);
                // The second coordinate becomes z, and an angle of 0 looks along it; a stride of
                // (1, 0) gives a quarter turn.
                const float facing = std::atan2(walker.Stride.x, walker.Stride.y);
                walker.Seen = glm::rotate(glm::translate(glm::mat4(1.0f), place), facing, glm::vec3(0, 1, 0));
            }
            benchmark::ClobberMemory();
        }
    }
}

// Their files have been read before.
void Arrive(benchmark::State& state)
{
    Meadow meadow;
    meadow.Arrive();
    meadow.Leave();
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        meadow.Arrive();
        state.PauseTiming();
        // Leaving happens during the pause, so only the arrival is measured.
        meadow.Leave();
        state.ResumeTiming();
    }
}

// The arrival is set against 334 posed figures: 501 * 2 / 3.
const bool Registered =
    Compare("walkers", PlayWalkers, WalkPlainly) && Compare("arrival", Arrive, PosePlainly<(PlayerCount + 1) * 2 / 3>);
}
