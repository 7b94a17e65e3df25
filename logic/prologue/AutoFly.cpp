/*
 * Turns a few points of a path into one position for each step, and carries the player along them
 * on a dragon until he jumps off. Start builds all steps in advance and gives the player a carrier
 * that calls TakeStep; from then on Now decides what TakeStep answers. SlowTick ends the take-off
 * and watches the time limit, Step begins the jump once the last step is used up, and the end of
 * the jump animation finishes the scene. Stop must follow Start, because it removes the carrier,
 * the look and the trail.
 */
#include "logic/prologue/AutoFly.h"

#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/world/deportment/OncePerformState.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "Show/GraphicsManager.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr char Clouds[] = "t_feixingqichengchuxian_00.eff", Dragon[] = "long_00.idx", JumpTrail[] = "guiji_00.idx";
constexpr uint32_t DragonSeat = 21;
constexpr std::array SeatOffset = {-0.053382f, 3.222696f, -0.015816f};
constexpr float FlightHeight = 6.503118991851807f; // over the path
constexpr auto JumpAction = ObjectAction::Jump;

// Only x and z count; the given height is replaced by that of the terrain.
glm::vec3 PutOnGround(const glm::vec3& place)
{
    return {place.x, GraphicsManager::Instance().GetTerrainHeight(place.x, place.z), place.z};
}

// The order of the rows is the order of the flight.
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
        point.Place.y += FlightHeight;
        path.push_back(point);
    }
    if (path.size() == 1) // it has no height of its own
    {
        path[0].Place.y = PutOnGround(path[0].Place).y + FlightHeight;
    }
    return path;
}

// On the way along a line: where, which way, and how far the dragon looks up.
struct Moment
{
    // Way is the movement of one step, not a unit vector.
    glm::vec3 Place, Way;
    float Angle;
};

// Each one becomes the mean of those around it. Before the first and after the last, he stays there.
std::vector<Moment> Smooth(const std::vector<Moment>& line)
{
    constexpr ptrdiff_t reach = 30;
    const auto last = ptrdiff_t(line.size()) - 1;
    std::vector<Moment> smooth;
    // The result is longer by twice the reach: 100 moments become 160, and 220 after a second
    // pass. At the first middle, -30, the whole window is clamped to the first moment, and at the
    // last one to the last, so both ends stay exactly where they were.
    for (ptrdiff_t middle = -reach; middle <= last + reach; ++middle)
    {
        Moment mean{};
        for (ptrdiff_t i = middle - reach; i <= middle + reach; ++i)
        {
            const Moment& each = line[size_t(std::clamp<ptrdiff_t>(i, 0, last))];
            // The window holds 61 moments, 30 on each side and the middle.
            constexpr float part = 1.0f / (2 * reach + 1);
            mean.Place += each.Place * part;
            mean.Way += each.Way * part;
            mean.Angle += each.Angle * part;
        }
        smooth.push_back(mean);
    }
    return smooth;
}
}

std::vector<CarriedStep> MakeFlight(const glm::vec3& start, std::span<const FlyPoint> path)
{
    constexpr float leastSpeed = 0.001f, longest = 15'000; // steps: five minutes
    constexpr float lean = 8;                              // for each radian that a step turns
    std::vector<Moment> line;
    // The start acts as a point of its own, with a level dragon and the speed of the first real
    // point.
    FlyPoint from{0, path.empty() ? 0 : path.front().Speed, start};
    for (const FlyPoint& to : path)
    {
        const glm::vec3 way = to.Place - from.Place;
        // Only the distance over the ground counts, not the climb. Rounding up makes the last step
        // land on the point: 10 units at 0.3 give 34 steps of about 0.294.
        const float count = std::ceil(glm::length(glm::vec2(way.x, way.z)) / from.Speed);
        // Both tests are negated so that NaN fails them too, as does the infinite count from a
        // speed of 0. One bad point refuses the whole flight.
        if (!(from.Speed >= leastSpeed) || !(float(line.size()) + count < longest))
        {
            return {};
        }
        // A point straight above or below the last gives a count of 0: no step is made and nothing
        // is divided by it, but its angle and speed hold from there on.
        for (float i = 1; i <= count; ++i)
        {
            line.push_back({from.Place + way * (i / count), way / count, from.Angle});
        }
        from = to;
    }
    if (line.empty())
    {
        return {};
    }
    // The loop above begins one step after the start, so the start itself is put in front, facing
    // the way of the first step.
    line.insert(line.begin(), {start, line.front().Way, 0});
    std::vector<CarriedStep> steps;
    for (const Moment& moment : Smooth(Smooth(line)))
    {
        const float facing = GetFacing({moment.Way.x, moment.Way.z});
        // The remainder picks the shorter way round: from 3.1 to -3.1 the difference is -6.2,
        // which becomes about 0.083 instead of nearly a full circle. The roll is then about -0.67.
        const float turn = steps.empty() ? 0 : std::remainder(facing - steps.back().Facing, QZ3D::TwoPi);
        steps.push_back({.Place = moment.Place, .Facing = facing, .Pitch = moment.Angle, .Roll = -turn * lean});
    }
    return steps;
}

void AutoFly::Start()
{
    constexpr uint64_t patience = 10'000; // for all but the way
    Player& player = GetMainPlayer();
    Steps = MakeFlight(PutOnGround(player.GetPosition()), ReadPath());
    if (Steps.empty() || !player.GetModel())
    {
        // Over at once, so the next SlowTick of the control moves on without a flight.
        Now = Phase::Over;
        return;
    }
    Next = 0;
    Now = Phase::TakesOff;
    // A thousand steps of 20 ms make 20 seconds, and the limit is then 30 seconds from now.
    End = Clock::Milliseconds() + Steps.size() * FrameInfo::StepTime + patience;
    TakeOffEffect = EffectManager::Instance().CreateEffect({Clouds, EffectKind::Follow}, {player.GetId()});
    player.SetLook(LookLayer::Flight,
                   [](HVObjectDesc& look)
                   {
                       look.MountFile = Dragon;
                       look.SeatBone = DragonSeat;
                       look.SeatOffset = SeatOffset;
                   });
    // The carrier holds this object, so Stop has to take it away before the object is gone.
    player.SetCarrier([this] { return TakeStep(); });
}

void AutoFly::Stop()
{
    Now = Phase::Over;
    // Steps tell whether there is anything to undo; they are cleared below, so a second call does
    // nothing more.
    if (Steps.empty())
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
    if (!GetMainPlayer().CanAct() || Clock::Milliseconds() >= End)
    {
        Now = Phase::Over;
    }
    else if (Now == Phase::TakesOff && !EffectManager::Instance().IsPlaying(TakeOffEffect))
    {
        Now = Phase::Flies;
    }
}

void AutoFly::Step()
{
    // TakeStep has handed out the last step by then. Jump leaves this phase in each case, so it is
    // called once for a flight.
    if (Now == Phase::Flies && Next == Steps.size())
    {
        Jump();
    }
}

std::optional<CarriedStep> AutoFly::TakeStep()
{
    // Nothing is handed out during the take-off, so the path begins only when its effect has
    // ended.
    if (Now == Phase::Flies && Next < Steps.size())
    {
        return Steps[Next++];
    }
    // The trail is touched only in this phase, which Jump enters after creating it.
    const std::optional<QZ3D::MatrixParts> seat = Now == Phase::Jumps ? Trail->GetSeatTransform() : std::nullopt;
    if (!seat)
    {
        return std::nullopt;
    }
    const glm::vec3 place = seat->Translation;
    // The animation may lead below the terrain: at height 3 over ground at 5 he is put at 5.
    return CarriedStep{.Place = {place.x, std::max(place.y, PutOnGround(place).y), place.z},
                       .Facing = GetMainPlayer().GetDirection()};
}

// Somebody like him rides on a trail that nobody sees, and he is where that one is. The dragon leaves as it has come.
void AutoFly::Jump()
{
    constexpr int8_t cloudSeconds = 1;
    Player& player = GetMainPlayer();
    const HVObject* dragon = player.GetModel();
    // The seat and the description must be read while the dragon is still there; the change of
    // look further down removes it.
    const std::optional<QZ3D::MatrixParts> back = dragon ? dragon->GetSeatTransform() : std::nullopt;
    if (!back)
    {
        Now = Phase::Over;
        return;
    }
    const glm::vec3 place = back->Translation;
    HVObjectDesc look = dragon->GetDesc();
    look.MountFile = JumpTrail;
    look.SeatBone = 1;
    look.SeatOffset = {};
    GraphicsManager& graphics = GraphicsManager::Instance();
    Trail = graphics.CreateObject(graphics.MakePreviewId());
    Trail->Create(look);
    Trail->SetGroundSnap(false);
    Trail->SetDirection(player.GetDirection());
    Trail->SetEntityFlag(false);
    // The event of this action is what ends the scene, so it is registered before the action
    // plays.
    Trail->AddTrackEvent(*this, uint32_t(JumpAction));
    Trail->PlayAction(uint32_t(JumpAction), false);
    if (const std::optional<QZ3D::MatrixParts> start = Trail->GetSeatTransform())
    {
        // Moves the trail by the gap between the two seats: if its own is at height 2 and the
        // dragon's back at 10, it rises by 8.
        Trail->SetPosition(Trail->GetPosition() + place - start->Translation); // it begins on the dragon's back
    }
    Now = Phase::Jumps;
    // The height is passed as the distance from the ground: a back at 30 over terrain at 22 gives
    // 8.
    EffectManager::Instance().CreateEffect(
        {Clouds, EffectKind::Stand, cloudSeconds},
        {player.GetId(), ShowLayerEvent::NoObject, {place.x, place.y - PutOnGround(place).y, place.z}});
    player.SetLook(LookLayer::Flight, [](HVObjectDesc& look) { look.MountFile = ""; }); // his own mount waits below
    player.SetPosition(place);
    player.SetDeportment(Ref<DeportmentState>(
        new OncePerformState({.Standing = JumpAction, .ArmedStanding = JumpAction}))); // whoever moves would only walk
}

// Only the trail's jump is registered, so the arguments need no check. Should the event not come,
// the time limit in SlowTick ends the scene.
void AutoFly::OnAnimationEvent(uint32_t, uint32_t)
{
    Now = Phase::Over;
}
