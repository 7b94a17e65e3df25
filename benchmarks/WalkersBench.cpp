#include "benchmarks/Compare.h"
#include "benchmarks/PlainPoses.h"
#include "benchmarks/PracticeMeadow.h"
#include "logic/world/MiniMapLogic.h"
#include "practice/People.h"
#include "tests/EmptyOpenGl.h"

#include <glm/geometric.hpp>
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
            PracticeRecord arrival = player->DescribeArrival(0);
            const std::span<const std::byte> record = arrival.Finish();
            Arrivals.emplace_back(record.begin(), record.end());
        }
    }

    void Arrive() { std::ranges::for_each(Arrivals, Bring); }
    void Leave() { Objects().ClearAll(); }

    void PlaySecond()
    {
        constexpr uint32_t slowTickTime = 50;
        for (uint32_t step = 1; step <= StepsPerSecond; ++step)
        {
            Clock::Advance(FrameInfo::StepTime);
            Machine.GetMainState().Step();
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
            if (walkers[i]->GetMoveSteps().GetLineCount() < 2)
            {
                walkers[i]->WalkOnTo(routes.GoOn(i));
            }
        }
        meadow.PlaySecond();
    }
}

void MovePoints(benchmark::State& state)
{
    struct Point
    {
        glm::vec2 Place{0.0f}, Stride{0.0f};
        uint32_t StepsLeft = 0;
    };
    std::vector<Point> points(PlayerCount);
    Routes routes;
    for (auto _ : state)
    {
        for (uint32_t step = 0; step < StepsPerSecond; ++step)
        {
            for (size_t i = 0; i < points.size(); ++i)
            {
                Point& point = points[i];
                if (point.StepsLeft == 0)
                {
                    const glm::vec2 line = routes.GoOn(i) - point.Place;
                    const float length = glm::length(line);
                    point.StepsLeft = uint32_t(length / WalkSpeed) + 1;
                    point.Stride = line / float(point.StepsLeft);
                }
                point.Place += point.Stride;
                --point.StepsLeft;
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
        meadow.Leave();
        state.ResumeTiming();
    }
}

const bool Registered =
    Compare("walkers", PlayWalkers, MovePoints) && Compare("arrival", Arrive, PosePlainly<(PlayerCount + 1) * 2 / 3>);
}
