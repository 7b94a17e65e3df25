#include "logic/prologue/AutoFly.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/object/GameObjectManager.h"
#include "logic/skill/EffectManager.h"
#include "Show/GraphicsManager.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr char TakeOff[] = "t_feixingqichengchuxian_00.eff", Dragon[] = "long_00.idx", JumpTrail[] = "guiji_00.idx";
constexpr uint32_t DragonSeat = 21;
constexpr std::array SeatOffset = {-0.053382f, 3.222696f, -0.015816f};
constexpr float FlightHeight = 6.503118991851807f; // over the path
constexpr float TrailScale = 1.620002f;
constexpr auto JumpAction = ObjectAction::Jump;

std::vector<FlyPoint> ReadPath()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "MainPlayFlyPath.xml");
    std::vector<FlyPoint> path;
    for (XMLRow row : table.GetRows("Point"))
    {
        FlyPoint point;
        row.Read("Angle", point.Angle);
        row.Read("Speed", point.Speed);
        row.Read("X", point.Place.x);
        row.Read("Y", point.Place.y);
        row.Read("Z", point.Place.z);
        path.push_back(point);
    }
    return path;
}

float GetGround(const glm::vec3& place)
{
    return GraphicsManager::Instance().GetTerrainHeight(place.x, place.z);
}
}

std::vector<CarriedStep> MakeFlight(const FlyPoint& start, std::span<const FlyPoint> path)
{
    constexpr float leastSpeed = 0.001f;
    constexpr size_t longest = 15'000; // steps: five minutes
    std::vector<CarriedStep> steps;
    FlyPoint from = start;
    for (const FlyPoint& to : path)
    {
        const glm::vec3 way = to.Place - from.Place;
        const float distance = glm::length(glm::vec2(way.x, way.z));
        if (!(from.Speed >= leastSpeed) || !(distance / from.Speed < float(longest)))
        {
            return {};
        }
        const auto count = size_t(std::ceil(distance / from.Speed));
        for (size_t i = 1; i <= count && steps.size() < longest; ++i)
        {
            steps.push_back({.Place = from.Place + way * (float(i) / float(count)),
                             .Facing = GetFacing({way.x, way.z}),
                             .Pitch = from.Angle});
        }
        from = to;
    }
    return steps;
}

// He rises with the first steps.
void AutoFly::Start()
{
    constexpr float rising = 100; // steps
    Player& player = GetMainPlayer();
    const glm::vec3 place = player.GetPosition();
    std::vector<FlyPoint> path = ReadPath();
    if (path.size() == 1)
    {
        path[0].Place.y = GetGround(path[0].Place);
    }
    Steps = MakeFlight({.Speed = player.GetSpeed(), .Place = {place.x, GetGround(place), place.z}}, path);
    if (Steps.empty() || !player.GetModel())
    {
        Now = Phase::Over;
        return;
    }
    for (size_t i = 0; i < Steps.size(); ++i)
    {
        Steps[i].Place.y += FlightHeight * std::sin(std::min(float(i) / rising, 1.0f) * QZ3D::TwoPi / 4);
    }
    Next = 0;
    Now = Phase::TakesOff;
    TakeOffEffect = EffectManager::Instance().CreateEffect({TakeOff, EffectKind::Follow}, {player.GetId()});
    player.StopActing();
    player.SetLook(LookLayer::Flight,
                   [](HVObjectDesc& look)
                   {
                       look.MountFile = Dragon;
                       look.SeatBone = DragonSeat;
                       look.SeatOffset = SeatOffset;
                   });
    player.SetCarrier([this] { return TakeStep(); });
}

void AutoFly::Stop()
{
    if (std::exchange(Now, Phase::Over) == Phase::Over && Steps.empty())
    {
        return;
    }
    EffectManager::Instance().StopEffect(std::exchange(TakeOffEffect, 0));
    Steps.clear();
    Trail.reset();
    Player& player = GetMainPlayer();
    player.SetLook(LookLayer::Flight, {});
    player.SetCarrier({});
}

void AutoFly::SlowTick()
{
    if (Now == Phase::TakesOff && !EffectManager::Instance().IsPlaying(TakeOffEffect))
    {
        Now = Phase::Flies;
    }
}

void AutoFly::Step()
{
    if (Now == Phase::Flies && Next == Steps.size())
    {
        Jump();
    }
}

std::optional<CarriedStep> AutoFly::TakeStep()
{
    if (Now == Phase::Flies && Next < Steps.size())
    {
        return Steps[Next++];
    }
    const std::optional<QZ3D::MatrixParts> seat = Now == Phase::Jumps ? Trail->GetSeatTransform() : std::nullopt;
    if (!seat)
    {
        return std::nullopt;
    }
    const glm::vec3 place = seat->Translation;
    return CarriedStep{.Place = {place.x, std::max(place.y, GetGround(place)), place.z},
                       .Facing = GetMainPlayer().GetDirection()};
}

// Somebody like him rides on a trail that nobody sees, and he is where that one is.
void AutoFly::Jump()
{
    Player& player = GetMainPlayer();
    const HVObject* model = player.GetModel();
    if (!model)
    {
        Now = Phase::Over;
        return;
    }
    HVObjectDesc look = model->GetDesc();
    look.MountFile = JumpTrail;
    look.SeatBone = 1;
    look.SeatOffset = {};
    GraphicsManager& graphics = GraphicsManager::Instance();
    Trail = graphics.CreateObject(graphics.MakePreviewId());
    Trail->Create(look);
    Trail->SetGroundSnap(false);
    Trail->SetPosition(model->GetPosition());
    Trail->SetDirection(player.GetDirection());
    Trail->SetScale(TrailScale);
    Trail->SetEntityFlag(false);
    Trail->AddTrackEvent(*this, uint32_t(JumpAction));
    Trail->PlayAction(uint32_t(JumpAction), false);
    Now = Phase::Jumps;
    player.SetLook(LookLayer::Flight, {});
    player.PlayActionOnce(JumpAction);
}

void AutoFly::OnAnimationEvent(uint32_t, uint32_t)
{
    Now = Phase::Over;
}
