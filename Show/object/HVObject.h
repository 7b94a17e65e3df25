#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "Show/asset/IDXModel.h"
#include "Show/object/CHVAnimationEvent.h"
#include "Show/object/FigureModels.h"

#include <glm/vec2.hpp>
#include <map>

class HVObjectTable;

// How a thing of the game is seen in the world or in a window: an avatar of exchangeable parts, which may ride and hold
// things, or a whole model. Its owner holds it and lets go of an old one before a new one with its id is made; all
// others keep the id. Without a stage nothing is shown, and all else goes on. GraphicsManager makes them, and when it
// ends before them they are left without a world.
class HVObject final : public PoolBase<HVObject, 64>
{
public:
    // The stage outlives it.
    HVObject(uint32_t id, HVObjectTable& table, const FigureStage* stage);
    HVObject(const HVObject&) = delete;
    HVObject& operator=(const HVObject&) = delete;
    ~HVObject();

    uint32_t GetId() const { return Id; }
    // Another one for each object, also when it takes the id of one that has ended.
    uint64_t GetLife() const { return Life; }

    // Loads what has changed since the last call. Place, facing and action stay.
    void Create(const HVObjectDesc& description);
    const HVObjectDesc& GetDesc() const { return Desc; }
    // Exchanges one part of an avatar that is loaded. False without one.
    bool ChangeHead(uint16_t id, uint16_t level) { return ChangePart(AvatarPart::Head, id, level); }
    bool ChangeCap(uint16_t id, uint16_t level) { return ChangePart(AvatarPart::Top, id, level); }

    // Where it is. On the ground it stands at the height of the terrain, unless that is switched off [on].
    void SetPosition(const glm::vec3& position);
    void SetGroundPosition(const glm::vec3& position);
    const glm::vec3& GetPosition() const { return Position; }
    void SetGroundSnap(bool snap) { GroundSnap = snap; }
    void SetHeightOffset(float offset) { HeightOffset = offset; }
    void SetScale(float scale);

    // Radians about the up axis, from 0 to 2 pi. A figure turns to a far direction little by little.
    void SetDirection(float facing);
    void TurnTo(float facing);
    float GetDirection() const { return Facing; }
    // Added by the next SetDirection.
    void SetPitch(float angle) { Pitch = angle; }
    void SetRoll(float angle) { Roll = angle; }
    // Turned anyhow, until the next direction.
    void SetOrientation(const glm::quat& orientation);
    const glm::quat& GetOrientation() const { return Orientation; }

    // Goes on when it loops and plays already. While riding, the mount plays it, and the rider sits.
    void PlayAction(uint32_t action, bool loop);
    // 0 starts the action anew.
    void SetAnimationTime(uint32_t milliseconds);
    // The listener hears of each end of that action. One that the model lacks is over in the next frame.
    void AddTrackEvent(CHVAnimationEvent& listener, uint32_t action);
    void RemoveTrackEvent(CHVAnimationEvent& listener, uint32_t action);

    void SetEntityFlag(bool visible);    // all of it [on]
    void SetSubMeshFlag(bool visible);   // the trails of its weapons [off]
    void SetRootEntityFlag(bool culled); // left out while it is out of view [on]
    void UseHighlightMaterial() { SetHighlighted(true); }
    void UseNormalMaterial() { SetHighlighted(false); }

    // What the mouse has to meet, in the space of the model [the model's own].
    void SetBoundingBox(const QZ3D::qzBoundingBox& box);
    glm::vec3 GetBoxCenter() const; // in the world
    float GetLength() const;        // of the box over the ground, on its longer side

    float GetNameHeight() const { return Desc.NameHeight; }
    float GetBodyHeight() const { return Desc.BodyHeight; }
    // The pixel below its name; nothing while that is behind the camera.
    std::optional<glm::vec2> GetScreenPosition() const;
    // Where a rider sits; nothing on foot.
    std::optional<QZ3D::MatrixParts> GetSeatTransform() const;
    // The mount's while riding, else the body's; null for what is not shown.
    ModelInstance* GetRoot() const { return GetActor().GetRoot(); }
    // Whether it is the entity of its body or mount.
    bool IsMadeOf(const QZ3D::qzEntity& entity) const;

    // Once in a frame. The object may end inside, when a listener lets go of it.
    void Update(uint32_t elapsedMilliseconds);
    // Those of its models that were read ahead are in memory.
    void OnFilesRead();
    // The world ends: nothing is shown from now on.
    void LeaveWorld();

private:
    using TrackEvents = std::map<uint32_t, Register<CHVAnimationEvent>>; // by action

    IDXModel& At(FigureSlot slot) { return Models[size_t(slot)]; }
    const IDXModel& At(FigureSlot slot) const { return Models[size_t(slot)]; }
    bool IsRiding() const { return At(FigureSlot::Mount).IsLoaded(); }
    const IDXModel& GetActor() const { return At(IsRiding() ? FigureSlot::Mount : FigureSlot::Body); }

    bool ChangePart(AvatarPart part, uint16_t id, uint16_t level);
    void LoadParts();
    bool Load(FigureSlot slot, const FigureModel& model);
    void RequestModel() const;
    void Clear(FigureSlot first);
    void ApplyState();
    void PlaceRoot();
    glm::vec3 FindBack() const;
    void IncludeRider();
    void SetHighlighted(bool highlighted);
    template <typename Call>
    void ForEachPart(Call call) const;

    void Turn(uint32_t elapsedMilliseconds);
    void ApplyMoment();
    void TellEnds();

    static inline uint64_t Lives = 0;

    const uint32_t Id;
    const uint64_t Life = ++Lives;
    HVObjectTable* Table; // null without a world
    HVObjectDesc Desc;

    glm::vec3 Position{0.0f};
    glm::quat Orientation;
    float Scale = 1.0f, HeightOffset = 0.0f;
    float Facing = 0.0f, TurnLeft = 0.0f, Pitch = 0.0f, Roll = 0.0f; // it turns upwards while TurnLeft is positive
    bool GroundSnap = true, Visible = true, TrailsVisible = false, Culled = true, Highlighted = false;
    std::optional<QZ3D::qzBoundingBox> Box;
    std::optional<glm::vec3> Back; // of clothes that nobody wears, in the space of the model: they lie on it

    uint32_t Action = 0, ActionTime = 0;
    bool Loop = true, Over = false;
    std::vector<uint32_t> Lacking; // actions that were asked for and that the model does not have
    std::shared_ptr<TrackEvents> Listeners = std::make_shared<TrackEvents>(); // shared with the walk over them

    bool AwaitsFiles = false; // something stands in for it meanwhile
    FigureModels Shown;       // those that are loaded
    std::array<IDXModel, FigureSlotCount> Models;
};
using HVObjectPtr = std::unique_ptr<HVObject>;
