#pragma once

#include "logic/world/deportment/DeportmentState.h"
#include "logic/world/object/MoveSteps.h"
#include "logic/world/object/ObjectProperty.h"
#include "logic/world/status/ObjectIntonate.h"
#include "logic/world/status/StatusManager.h"
#include "Show/object/CHVAnimationEvent.h"
#include "Show/object/HVObjectDesc.h"

#include <array>
#include <functional>
#include <glm/vec3.hpp>
#include <memory>
#include <string>

class HVObject;

// The causes that change the look of an object for a time, the later over the earlier.
enum class LookLayer
{
    Status,
    Stall,
    Mount,
    Flight
};
constexpr size_t LookLayerCount = 4;
using LookChange = std::function<void(HVObjectDesc&)>;

// Something that stands in the world: who and where it is, its numbers, its model and its behaviour. GameObjectManager
// makes and ends them. Nobody keeps a pointer to one across a frame: the id finds it again, or nothing once it has
// left.
class GameObject : public CHVAnimationEvent
{
public:
    GameObject(GameObjectType type, uint32_t id);
    GameObject(const GameObject&) = delete;
    GameObject& operator=(const GameObject&) = delete;
    virtual ~GameObject();

    GameObjectType GetType() const { return Type; }
    uint32_t GetId() const { return Id; }
    // Another one for each object, also when it takes the id of one that has left.
    uint64_t GetLife() const { return Life; }
    const std::u16string& GetName() const { return Name; }
    void SetName(std::u16string name) { Name = std::move(name); }

    // Where the server and the walk have it. Walking leaves the height as it is: the model stands on the ground.
    const glm::vec3& GetPosition() const { return Position; }
    glm::vec2 GetGroundPosition() const { return {Position.x, Position.z}; }
    // At once; it gives up its walk.
    void SetPosition(const glm::vec3& position);

    // In radians, as MoveStep has it. Changing it tells those who follow players on the map.
    float GetDirection() const { return Direction; }
    void SetDirection(float facing);
    void ChangeDirection(float facing);

    // In units for each step of 20 ms, also in a walk that has begun.
    virtual float GetSpeed() const { return Speed; }
    void SetSpeed(float speed) { Speed = speed; }

    // A property that the object does not have is 0, and stays so. One with a maximum is set to that at most.
    virtual uint32_t Get(ObjectProperty property) const { return Values[size_t(property)]; }
    virtual void Set(ObjectProperty property, uint32_t value);
    // Sets it and tells the listeners of GameObjectPropertyManager.
    void Change(ObjectProperty property, uint32_t value);
    void ChangeSpeed(float speed);

    uint32_t GetHP() const { return Get(ObjectProperty::HP); }
    uint32_t GetMaxHP() const { return Get(ObjectProperty::MaxHP); }
    uint32_t GetMP() const { return Get(ObjectProperty::MP); }
    uint32_t GetMaxMP() const { return Get(ObjectProperty::MaxMP); }
    uint32_t GetSP() const { return Get(ObjectProperty::SP); }
    uint32_t GetMaxSP() const { return Get(ObjectProperty::MaxSP); }
    uint32_t GetExp() const { return Get(ObjectProperty::Exp); }
    uint32_t GetNextExp() const { return Get(ObjectProperty::NextExp); }
    uint32_t GetLevel() const { return Get(ObjectProperty::Level); }
    uint32_t GetEnergy() const { return Get(ObjectProperty::Energy); }
    uint32_t GetMaxEnergy() const { return Get(ObjectProperty::MaxEnergy); }
    uint32_t GetPKValue() const { return Get(ObjectProperty::PKValue); }
    uint32_t GetPKMode() const { return Get(ObjectProperty::PKMode); }
    bool HasPKFlag() const { return Get(ObjectProperty::PKFlag) != 0; }

    // The dead cannot.
    bool CanAct() const { return GetHP() != 0; }

    // Null while it has none, as when its type is unknown.
    HVObject* GetModel() const { return Model.get(); }
    // Brings the model in line with what the object looks like now. The object keeps its place and what it does.
    void ShowModel();
    void ReleaseModel();
    // In place of that layer's change before; an empty one ends it.
    void SetLook(LookLayer layer, LookChange change);

    ObjectAction GetAction() const { return Action; }
    // From its beginning, again and again.
    void PlayAction(ObjectAction action);
    // Its end reaches the behaviour that is in force then. Without the action, or a model, it comes with the next step.
    void PlayActionOnce(ObjectAction action);
    // As at the end of that action, and for good.
    void TakePose(ObjectAction action);

    // Whether it has taken a step in the last 20 ms.
    bool IsMoving() const { return StepsStood == 0; }
    // How many have passed since then.
    uint32_t GetStepsStood() const { return StepsStood; }
    // Whether it goes on walking if nothing stops it.
    virtual bool IsOnTheWay() const;
    const MoveSteps& GetMoveSteps() const { return Steps; }
    // Straight on from where its steps end, or from where it stands. False when its behaviour or its speed does not let
    // it walk.
    bool WalkOnTo(const glm::vec2& place);
    void ClearMoveSteps() { Steps.Clear(); }

    // Null for the usual behaviour.
    void SetDeportment(Ref<DeportmentState> deportment);
    DeportmentState* GetCurrentDeportment() const { return IsUsual() ? nullptr : Deportment.Get(); }
    // Whether a behaviour of that number may take the place of the current one.
    bool MayTake(uint32_t type) const { return IsUsual() || Deportment->GetType() >= type; }

    ObjectIntonate& GetIntonate() { return Intonate; }
    StatusManager& GetStatusManager() { return Statuses; }
    const StatusManager& GetStatusManager() const { return Statuses; }

    // Its soul comes to the player when it falls.
    bool HasSoulMark() const { return SoulMark; }
    void SetSoulMark(bool mark) { SoulMark = mark; }

    // Whether the texts over its head are shown [yes].
    bool IsHeadTextShown() const { return HeadTextShown; }
    void SetHeadTextShown(bool shown) { HeadTextShown = shown; }

    // Every 20 ms, and more than 50 ms apart.
    void FixedStep();
    void SlowTick();
    // In each frame: the model is on the way to where the last step has led.
    void ShowStep();
    // Ends its behaviour, its model and its walk. After that nothing of it is left but the numbers.
    void OnRemove();

protected:
    // Its looks; nothing when they are unknown.
    virtual std::optional<HVObjectDesc> DescribeModel() const { return {}; }
    // Scale, bounds and the like of a new one.
    virtual void PrepareModel(HVObject&) const {}
    virtual void OnSlowTick() {}
    // One step of its walk. False when it stands.
    virtual bool Walk();

    void SetId(uint32_t id);
    // Where a step has led it, on the ground or with a height of its own.
    void MoveTo(const glm::vec2& place, float facing) { MoveTo(glm::vec3(place.x, Position.y, place.y), facing); }
    void MoveTo(const glm::vec3& place, float facing);

private:
    bool IsUsual() const { return Deportment == UsualDeportment; }
    void BeginAction(ObjectAction action, bool loop);
    void EndAction();
    void OnAnimationEvent(uint32_t object, uint32_t action) override;

    static inline uint64_t Lives = 0;

    // The members that each step of a walk needs lie together: with hundreds on their way, that saves time.
    const GameObjectType Type;
    uint32_t Id;
    glm::vec3 Position{0.0f};
    float Direction = 0.0f;
    float Speed = 0.09f;
    uint32_t StepsStood = 1;
    glm::vec3 StepStart{0.0f};
    ObjectAction Action = ObjectAction::Idle;
    bool AwaitsEnd = false;     // of an action that is played once
    bool IsPosing = false;      // at the end of one
    bool IsModelBehind = false; // it has yet to follow the last step
    bool HeadTextShown = true, SoulMark = false;
    MoveSteps Steps;
    Ref<DeportmentState> UsualDeportment, Deportment;
    std::unique_ptr<HVObject> Model;

    const uint64_t Life = ++Lives;
    std::u16string Name;
    std::array<uint32_t, ObjectPropertyCount> Values{};
    std::array<LookChange, LookLayerCount> Looks;
    ObjectIntonate Intonate{*this};
    StatusManager Statuses{*this};
};

// As the crow flies over the ground.
float GetGroundDistance(const GameObject& first, const GameObject& second);
