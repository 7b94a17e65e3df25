/*
 * Walks the player to a goal and performs a deed there. Enter sets out; each slow tick asks for
 * the goal again, since it may move or vanish, and tries the deed once he is near or has halted.
 * Exit undoes both things that Enter began: the listening and the steps.
 */
#include "logic/world/deportment/WalkCloseState.h"

#include "gui/input/UIWindowsMessage.h"
#include "logic/world/control/ObjectWalk.h"

#include <glm/geometric.hpp>

WalkCloseState::WalkCloseState(const glm::vec2& place, float distance, std::function<void()> act)
    : WalkCloseState([place] { return std::optional(place); }, distance,
                     [act = std::move(act)]
                     {
                         act();
                         return true;
                     })
{
}

void WalkCloseState::Enter()
{
    ShowLayerEventList::Instance().Add(this);
    // Held as a reference because GetOwner() may turn null during the calls below.
    GameObject& player = *GetOwner();
    const std::optional<glm::vec2> goal = FindGoal();
    const bool isOnTheWay = goal && SetOut(*goal);
    if (!isOnTheWay && GetOwner()) // who hears that the walk before has ended may have begun something else
    {
        player.SetDeportment(nullptr);
    }
}

bool WalkCloseState::SetOut(const glm::vec2& goal)
{
    Sought = goal;
    return ObjectWalk::Instance().WalkTo(goal);
}

void WalkCloseState::Exit()
{
    StopListening();
    GetOwner()->ClearMoveSteps();
}

void WalkCloseState::OnSlowTick()
{
    GameObject& player = *GetOwner();
    const std::optional<glm::vec2> goal = FindGoal();
    if (!goal)
    {
        player.SetDeportment(nullptr);
        return;
    }
    const bool isWalking = player.IsOnTheWay();
    const bool isNear = glm::distance(player.GetGroundPosition(), *goal) <= Distance;
    // Act is not called while he is still walking and too far away.
    const bool isDone = (isNear || !isWalking) && Act();
    if (!GetOwner())
    {
        return; // what he does there is another behaviour
    }
    // Say he halts 5 away with a Distance of 2, and Act returns false. If the goal has moved since
    // he set out, he sets out again; if it has not, he gives up, as another walk to the same place
    // would bring him no nearer.
    const bool goesOn = !isDone && (isWalking || (*goal != Sought && SetOut(*goal)));
    if (!goesOn && GetOwner())
    {
        player.SetDeportment(nullptr);
    }
}

void WalkCloseState::OnMouseObject(MouseButton button, uint32_t object, const glm::vec3&)
{
    const bool speaksOfIt = UIWindowsMessage::Instance().GetLastEvent().Shift;
    if (button == MouseButton::LeftDown && object == NoObject && !speaksOfIt)
    {
        GetOwner()->SetDeportment(nullptr);
    }
}
