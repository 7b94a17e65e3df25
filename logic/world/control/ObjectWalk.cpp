/*
 * Turns clicks, a held button and requests into steps. An errand is one walk of the player: WalkTo
 * finds the chain of maps, SetOut fills in the steps for the present map, Step notices the
 * arrival, and a change of map sets out again for the next part. Current is emptied or replaced
 * before a notice is called, since the notice may begin another walk. HeldFor measures a press on
 * the ground, which becomes a click, following the cursor or, held longer, StillMove.
 */
#include "logic/world/control/ObjectWalk.h"

#include "core/config/FrameInfo.h"
#include "gui/input/PreUIMessage.h"
#include "gui/input/UIWindowsMessage.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "logic/route/CRouteCalc.h"
#include "logic/world/deportment/StallDeportment.h"
#include "logic/world/deportment/WalkCloseState.h"
#include "logic/world/map/MapManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t TimeToFollow = 300, TimeToStillMove = 2000; // milliseconds
constexpr uint64_t MarkTime = 2000;

bool IsWalkingAllowed()
{
    return BehaviorMutexRegistry::Instance().GetList(GuardedAction::Walk).IsEmpty();
}
}

void ObjectWalk::SetUp()
{
    Receive(&ObjectWalk::OnWalkNotice);
    Receive(&ObjectWalk::OnMapDescribed);
    ShowLayerEventList::Instance().Add(this);
    PreUIMessage::Instance().Add(this);
    MapManager::Instance().AddListener(this);
}

void ObjectWalk::Release()
{
    StopWalk(GetMainPlayer());
}

bool ObjectWalk::CanMainPlayerWalk() const
{
    const Player& player = GetMainPlayer();
    return player.CanAct() && !player.GetStatusManager().CannotAct();
}

bool ObjectWalk::LeadTo(const glm::vec2& place, int32_t map, Notice notice)
{
    MapManager::Instance().NotifyMainPlayerLed();
    // WalkTo refuses while he follows the cursor, so that has to stop first.
    StopWalk(GetMainPlayer());
    const bool isOnTheWay = WalkTo(place, map, std::move(notice));
    if (isOnTheWay && Current) // who hears that there is no way may have begun another
    {
        Current->IsLed = true;
    }
    return isOnTheWay;
}

bool ObjectWalk::WalkTo(const glm::vec2& place, int32_t map, Notice notice)
{
    const auto here = uint32_t(MapManager::Instance().GetCurMapID());
    std::optional<std::vector<RouteLink>> links;
    // When one of these fails, the errand before goes on untouched, and just the new notice hears
    // of it.
    if (CanMainPlayerWalk() && IsWalkingAllowed() && !GetMainPlayer().IsFollowingCursor())
    {
        links = CRouteCalc::Instance().FindMapChain(here, map == ThisMap ? here : uint32_t(map));
    }
    if (!links)
    {
        if (notice)
        {
            notice(false);
        }
        return false;
    }
    // The next link must be at the back, where pop_back takes it: a way over map 8 and then 9 is
    // kept as 9, 8.
    std::ranges::reverse(*links);
    const std::optional<Errand> before = std::exchange(Current, Errand{place, std::move(*links), std::move(notice)});
    const bool isOnTheWay = SetOut();
    // Heard last, when the new errand is in place: a walk that this notice begins then replaces it
    // and is not overwritten.
    if (before && before->Heard)
    {
        before->Heard(false);
    }
    return isOnTheWay;
}

// On this map. False, and the errand has ended, when there is no way.
bool ObjectWalk::SetOut()
{
    Player& player = GetMainPlayer();
    const glm::vec2 goal = Current->Links.empty() ? Current->Goal : Current->Links.back().Place;
    const std::vector<glm::vec2> way = CRouteCalc::Instance().CalcRoute(player.GetGroundPosition(), goal);
    player.ClearMoveSteps();
    if (way.empty() || !std::ranges::all_of(way, [&](const glm::vec2& place) { return player.WalkOnTo(place); }))
    {
        EndErrand(false);
        return false;
    }
    const MoveSteps& steps = player.GetMoveSteps();
    // The steps may end short of the goal, so arrival is measured against their end. Without steps
    // he is there already, and on the last map the next Step reports it.
    Current->End = steps.IsEmpty() ? player.GetGroundPosition() : steps.GetEnd();
    return true;
}

// Whom he was led to: nobody walks into him.
bool ObjectWalk::HasMetSomebody() const
{
    constexpr float talkingDistance = 3, samePlace = 1;
    const auto isThere = [&](const GameObject& object)
    { return glm::distance(object.GetGroundPosition(), Current->Goal) < samePlace; };
    // This holds for a led walk alone: with an NPC at the goal he stops within 3 units of it,
    // while a click beside one takes him to the place itself.
    return Current->IsLed && glm::distance(GetMainPlayer().GetGroundPosition(), Current->Goal) <= talkingDistance &&
           GameObjectManager::Instance().FindNearest({GameObjectType::NPC, GameObjectType::ProxyPlayer}, isThere);
}

void ObjectWalk::EndErrand(bool arrived)
{
    // Taken out first, so that a notice is heard once and may itself call WalkTo.
    const std::optional<Errand> ended = std::exchange(Current, std::nullopt);
    if (ended && ended->Heard)
    {
        ended->Heard(arrived);
    }
}

void ObjectWalk::StopWalk(GameObject& object)
{
    object.ClearMoveSteps();
    if (&object == &GetMainPlayer())
    {
        if (dynamic_cast<const WalkCloseState*>(object.GetCurrentDeportment()))
        {
            object.SetDeportment(nullptr); // it would set out again
        }
        StopFollowing();
        EndErrand(false);
    }
}

void ObjectWalk::Step()
{
    Player& player = GetMainPlayer();
    if (!CanMainPlayerWalk())
    {
        StopWalk(player);
        return;
    }
    FollowHeldButton();
    // Read after FollowHeldButton, which may have ended the errand.
    const bool isOnLastMap = Current && Current->Links.empty();
    if (isOnLastMap && HasMetSomebody())
    {
        player.ClearMoveSteps();
        EndErrand(true);
    }
    else if (isOnLastMap && player.GetMoveSteps().IsEmpty())
    {
        // Empty steps alone do not prove an arrival, as something else may have cleared them; then
        // he stands elsewhere than at End, and the notice hears false. On the maps before the last
        // he just waits for the change.
        EndErrand(player.GetGroundPosition() == Current->End);
    }
}

void ObjectWalk::SlowTick()
{
    if (!IsWalkingAllowed())
    {
        // An errand under way is kept; just following the cursor ends.
        StopFollowing();
    }
    if (MarkedSince && Clock::Milliseconds() - *MarkedSince > MarkTime)
    {
        MarkedSince.reset();
        GraphicsManager::Instance().ShowCursorMark(false);
    }
}

void ObjectWalk::OnMapLoaded(const glm::vec3&)
{
    if (Current)
    {
        Current->HasChangedMap = true;
    }
}

// A place where this map leads to the next one is the end of no errand: it goes on there.
void ObjectWalk::OnMapDescribed(const MapDescribed&)
{
    // Acts once per change of map, and not before OnMapLoaded has noted it; other descriptions
    // leave the errand alone.
    if (!Current || Current->Links.empty() || !std::exchange(Current->HasChangedMap, false))
    {
        return;
    }
    const uint32_t expected = Current->Links.back().Map;
    // With links 9, 8 he has come to map 8: that one goes, and SetOut heads for the place that
    // leads to 9. With none left, it heads for the goal.
    Current->Links.pop_back();
    if (MapManager::Instance().GetCurMapID() == int32_t(expected))
    {
        SetOut();
    }
    else
    {
        EndErrand(false);
    }
}

void ObjectWalk::OnLineChanged(uint8_t)
{
    StopWalk(GetMainPlayer());
}

void ObjectWalk::OnWalkNotice(const WalkNotice& notice)
{
    constexpr size_t mostLines = 64; // who is so far behind takes a short cut
    GameObject* object = GameObjectManager::Instance().FindObject(notice.Id);
    // The player's own steps come from SetOut, and a notice about him must not add to them.
    if (!object || object == &GetMainPlayer())
    {
        return;
    }
    if (object->GetMoveSteps().GetLineCount() >= mostLines)
    {
        object->ClearMoveSteps();
    }
    if (IsAtStall(*object))
    {
        object->SetDeportment(nullptr); // he gets up, whatever his board says
    }
    object->WalkOnTo(notice.Place);
}

// Before any widget: the button may go down or up over one, and then the world does not hear of it.
bool ObjectWalk::OnWindowMessage(uint32_t message, uintptr_t, intptr_t)
{
    if (message == WM_LBUTTONDOWN)
    {
        // OnMouseObject sets it again if this press reaches the ground. A press on a widget leaves
        // it false, so letting go over the ground starts no walk.
        GroundPressed = false;
    }
    else if ((message == WM_LBUTTONUP || message == WM_KILLFOCUS) && !StillMove)
    {
        // Has to come before OnMouseObject hears of the release, as WalkTo would refuse the click
        // while he follows the cursor.
        StopFollowing();
    }
    return false;
}

void ObjectWalk::OnMouseObject(MouseButton button, uint32_t object, const glm::vec3& ground)
{
    if (UIWindowsMessage::Instance().GetLastEvent().Shift)
    {
        return; // he speaks of the place
    }
    const bool isGround = ground != glm::vec3(0.0f); // and not the sky
    if (button == MouseButton::LeftDown)
    {
        // Read before StopFollowing clears it. A press during StillMove sends him to the new place
        // at once; other presses wait for the release.
        const bool wasFollowing = StillMove;
        StopFollowing();
        GroundPressed = object == NoObject && isGround;
        if (GroundPressed)
        {
            HeldFor = 0;
        }
        if (GroundPressed && wasFollowing)
        {
            WalkToClick(ground);
        }
    }
    else if (button == MouseButton::LeftUp && GroundPressed && isGround && !StillMove)
    {
        WalkToClick(ground);
    }
}

void ObjectWalk::WalkToClick(const glm::vec3& ground)
{
    // WalkTo may succeed and yet leave no errand, when the notice of the one before has ended it.
    if (!WalkTo({ground.x, ground.z}) || !Current)
    {
        return;
    }
    GraphicsManager& graphics = GraphicsManager::Instance();
    const glm::vec2 end = Current->End; // on the shore, when he has clicked on the water
    graphics.PlaceCursorMark({end.x, graphics.GetTerrainHeight(end.x, end.y), end.y});
    graphics.ShowCursorMark(true);
    MarkedSince = Clock::Milliseconds();
}

void ObjectWalk::FollowHeldButton()
{
    if (!HeldFor)
    {
        return;
    }
    Player& player = GetMainPlayer();
    *HeldFor += FrameInfo::StepTime;
    constexpr uint32_t leisure = 6; // a behaviour in which he walks and stands as he likes
    // Counting goes on while MayTake refuses, so he can still begin later in the same press.
    if (*HeldFor >= TimeToFollow && !player.IsFollowingCursor() && player.MayTake(leisure))
    {
        player.FollowCursor(true);
        EndErrand(false);
    }
    else if (*HeldFor >= TimeToStillMove && player.IsFollowingCursor())
    {
        StillMove = true;
        // The count has done its work: from here on, letting go of the button no longer stops him.
        HeldFor.reset();
    }
}

void ObjectWalk::StopFollowing()
{
    StillMove = false;
    HeldFor.reset();
    if (GetMainPlayer().IsFollowingCursor())
    {
        GetMainPlayer().FollowCursor(false);
    }
}
