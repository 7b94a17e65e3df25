/*
 * Keeps an object's place, numbers, action and behaviour, and brings its model in line with them.
 * FixedStep moves Position from step to step, and ShowStep draws the model between the last two
 * places in each frame. Action and place are kept without a model too, so ShowModel can build one
 * at any time and let it carry on. Behaviours change only through SetDeportment, and the end of an
 * action played once goes to the behaviour in force at that moment.
 */
#include "logic/world/object/GameObject.h"

#include "core/config/FrameInfo.h"
#include "logic/world/deportment/WalkDeportment.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "Show/GraphicsManager.h"

#include <glm/geometric.hpp>

using enum ObjectProperty;

constexpr float LeastSpeed = 0.001f;

GameObject::GameObject(GameObjectType type, uint32_t id) : Type(type), Id(id), UsualDeportment(new WalkDeportment)
{
    // Enter already runs here, before a derived class is constructed, so virtual calls on the
    // object reach GameObject's own versions.
    SetDeportment(nullptr);
}

GameObject::~GameObject()
{
    OnRemove();
    // A reference elsewhere may keep the behaviour alive for longer than the object, so it must
    // not go on pointing here.
    std::exchange(Deportment, nullptr)->Owner = nullptr;
}

void GameObject::OnRemove()
{
    SetDeportment(nullptr);
    ReleaseModel();
    Statuses.ClearAllStatus(); // without a model, it gets no look back
    ClearMoveSteps();
}

void GameObject::SetId(uint32_t id)
{
    if (std::exchange(Id, id) != id && Model)
    {
        ReleaseModel(); // the display knows it by its id
        ShowModel();
        Statuses.ShowEffects();
    }
}

void GameObject::SetPosition(const glm::vec3& position)
{
    ClearMoveSteps();
    Position = position;
    // Otherwise the next ShowStep could draw the model back towards the start of the last step.
    IsModelBehind = false;
    if (Model)
    {
        Model->SetGroundPosition(Position);
    }
}

void GameObject::SetDirection(float facing)
{
    Direction = facing;
    if (Model)
    {
        Model->TurnTo(facing);
    }
}

void GameObject::ChangeDirection(float facing)
{
    SetDirection(facing);
    if (Type == GameObjectType::Player)
    {
        MapManager::Instance().NotifyMainPlayerMoved();
    }
    else if (Type == GameObjectType::ProxyPlayer)
    {
        MapManager::Instance().NotifyPlayerMoved(Id);
    }
}

void GameObject::Set(ObjectProperty property, uint32_t value)
{
    struct Limit
    {
        ObjectProperty Value, Most;
        bool IsOnlyOfPlayer = false; // of others, the server alone knows the maximum
    };
    constexpr Limit limits[] = {{HP, MaxHP}, {Gauge, MaxGauge}, {MP, MaxMP, true}, {SP, MaxSP, true}};
    if (!HasProperty(Type, property))
    {
        return;
    }
    for (const Limit& limit : limits)
    {
        if (limit.Value == property && (!limit.IsOnlyOfPlayer || Type == GameObjectType::Player))
        {
            // The maximum has to be set first: while MaxHP is still 0, an HP of 500 becomes 0.
            // Lowering a maximum later leaves the value as it is until it is set again.
            value = std::min(value, Values[size_t(limit.Most)]);
        }
    }
    Values[size_t(property)] = value;
}

void GameObject::Change(ObjectProperty property, uint32_t value)
{
    Set(property, value);
    GameObjectPropertyManager::Instance().Notify(Id, property);
}

void GameObject::ChangeSpeed(float speed)
{
    SetSpeed(speed);
    GameObjectPropertyManager::Instance().Notify(Id, ObjectProperty::Speed);
}

void GameObject::ReleaseModel()
{
    Model.reset();
}

void GameObject::ShowModel()
{
    std::optional<HVObjectDesc> look = DescribeModel();
    if (!look)
    {
        ReleaseModel();
        return;
    }
    for (const LookChange& change : Looks)
    {
        if (change)
        {
            change(*look);
        }
    }
    const bool isNew = !Model;
    if (isNew)
    {
        Model = GraphicsManager::Instance().CreateObject(Id);
    }
    Model->Create(*look);
    if (!Model)
    {
        return; // a listener has ended it
    }
    PrepareModel(*Model);
    Model->SetGroundPosition(Position);
    if (isNew)
    {
        // A model that was there before keeps its running animation. A new one takes over the
        // stored action, and one that still awaits its end starts from the beginning.
        Model->SetDirection(Direction);
        IsPosing ? TakePose(Action) : BeginAction(Action, !AwaitsEnd);
    }
}

void GameObject::SetLook(LookLayer layer, LookChange change)
{
    Looks[size_t(layer)] = std::move(change);
    if (Model)
    {
        ShowModel();
    }
}

void GameObject::BeginAction(ObjectAction action, bool loop)
{
    Action = action;
    AwaitsEnd = !loop;
    IsPosing = false;
    if (!Model)
    {
        return;
    }
    const auto number = uint32_t(action);
    if (!loop)
    {
        Model->AddTrackEvent(*this, number);
    }
    Model->PlayAction(number, loop);
    // Makes an action that is already playing start over.
    Model->SetAnimationTime(0);
    Model->SetSubMeshFlag(false);
}

void GameObject::PlayAction(ObjectAction action)
{
    BeginAction(action, true);
}

void GameObject::PlayActionOnce(ObjectAction action)
{
    BeginAction(action, false);
}

void GameObject::TakePose(ObjectAction action)
{
    constexpr uint32_t longAfter = INT32_MAX;
    Action = action;
    AwaitsEnd = false;
    IsPosing = true;
    if (Model)
    {
        Model->PlayAction(uint32_t(action), false);
        // A time far beyond the end holds the action, which is not looped, at its last picture.
        Model->SetAnimationTime(longAfter);
    }
}

void GameObject::OnAnimationEvent(uint32_t, uint32_t action)
{
    // The end of an action that another has replaced in the meantime carries the old number and is
    // ignored.
    if (AwaitsEnd && action == uint32_t(Action))
    {
        EndAction();
    }
}

void GameObject::EndAction()
{
    // Cleared before the call, since the behaviour may start another single action there, whose
    // wait must not be lost.
    AwaitsEnd = false;
    // This reference keeps the behaviour alive while it runs, even if it puts another one in its
    // own place.
    const Ref<DeportmentState> current = Deportment;
    current->OnActionEnded(Action);
}

bool GameObject::WalkOnTo(const glm::vec2& place)
{
    const bool accepted = GetSpeed() >= LeastSpeed && Deportment->AcceptsMoveSteps();
    if (accepted)
    {
        Steps.AddLine(Steps.IsEmpty() ? GetGroundPosition() : Steps.GetEnd(), place);
    }
    return accepted;
}

void GameObject::SetDeportment(Ref<DeportmentState> deportment)
{
    const Ref<DeportmentState> next = deportment ? deportment : UsualDeportment;
    const Ref<DeportmentState> before = std::exchange(Deportment, next);
    // One without an owner was never entered and gets no Exit. If the Exit of A brings in C while
    // B is about to follow, B is dropped here that way.
    if (before && before->Owner)
    {
        before->Exit();
        before->Owner = nullptr;
    }
    if (Deportment == next) // else the end of the one before has brought another one
    {
        next->Owner = this;
        next->Enter();
    }
}

bool GameObject::IsOnTheWay() const
{
    return !Steps.IsEmpty() && GetSpeed() >= LeastSpeed;
}

bool GameObject::Walk()
{
    if (Steps.IsEmpty())
    {
        return false;
    }
    const MoveStep step = Steps.Take(GetSpeed());
    MoveTo(step.Place, step.Facing);
    return true;
}

void GameObject::MoveTo(const glm::vec3& place, float facing)
{
    StepStart = std::exchange(Position, place);
    IsModelBehind = true;
    if (facing != Direction)
    {
        ChangeDirection(facing);
    }
}

void GameObject::FixedStep()
{
    // Below the least speed Walk is not called, so the steps remain for later. One step taken
    // resets the count to 0, and three calls without one bring it to 3.
    StepsStood = GetSpeed() >= LeastSpeed && Walk() ? 0 : StepsStood + 1;
    // Without a model no animation can report the end, and the behaviour would wait forever.
    if (AwaitsEnd && !Model)
    {
        EndAction();
    }
    // Fetched only now, as EndAction may have brought in another behaviour.
    const Ref<DeportmentState> current = Deportment;
    current->OnFixedStep();
}

void GameObject::ShowStep()
{
    if (!IsModelBehind)
    {
        return;
    }
    // With a StepPart of 0.25, a step from x = 10 to x = 14 shows the model at 11.
    const glm::vec3 place = IsMoving() ? glm::mix(StepStart, Position, CurrentFrame.StepPart) : Position;
    // Once the object stands, the model is put exactly on Position one last time, and later frames
    // return early.
    IsModelBehind = IsMoving();
    if (Model)
    {
        Model->SetGroundPosition(place);
    }
}

void GameObject::SlowTick()
{
    const Ref<DeportmentState> current = Deportment;
    current->OnSlowTick();
    OnSlowTick();
}

float GetGroundDistance(const GameObject& first, const GameObject& second)
{
    return glm::distance(first.GetGroundPosition(), second.GetGroundPosition());
}
