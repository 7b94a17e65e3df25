#include "Show/object/HVObject.h"

#include "core/config/ClientConfig.h"
#include "engine/scene/qzCamera.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Show/asset/IDXResourceManager.h"
#include "Show/GraphicsManager.h"
#include "Show/object/HVObjectTable.h"
#include "Show/ShowLayerEvent.h"

#include <algorithm>
#include <cmath>

using namespace QZ3D;

// Shown in place of a normal model that cannot be loaded, while the listeners are asked for the
// real one.
constexpr char FallbackModel[] = "monster_ceshi_0001_00.idx";
constexpr float Pi = TwoPi / 2;

static glm::quat MakeOrientation(float facing)
{
    return MakeAxisRotation(AxisY, facing + Pi); // models look along -z
}

HVObject::HVObject(uint32_t id, HVObjectTable& table, const FigureStage* stage)
    : Id(id), Table(&table), Orientation(MakeOrientation(0.0f))
{
    for (IDXModel& model : Models)
    {
        model.SetStage(stage);
    }
    Table->Add(*this);
}

HVObject::~HVObject()
{
    LeaveWorld();
    // TellEnds may still hold this table when a listener has ended the object. With the lists
    // emptied, the ends that are left to tell reach nobody.
    for (auto& [action, listeners] : *Listeners)
    {
        listeners.Clear();
    }
}

void HVObject::LeaveWorld()
{
    if (Table)
    {
        // The pointer is cleared before the call, so leaving twice, as when the destructor
        // follows, removes the object only once.
        std::exchange(Table, nullptr)->Remove(*this);
    }
    Clear(FigureSlot::Mount);
    for (IDXModel& model : Models)
    {
        model.SetStage(nullptr);
    }
}

void HVObject::Create(const HVObjectDesc& description)
{
    // The listeners get the copy first; what is compared and kept below is the copy as they leave
    // it.
    HVObjectDesc look = description;
    ShowLayerEventList::Instance().Notify([&](ShowLayerEvent& listener) { listener.OnObjectCreated(look, Id); });
    // The same look again is no work while its files are on their way or when all of it is shown.
    // If a part could not be loaded, Shown differs from the list, and the call tries once more.
    if (look == Desc && (AwaitsFiles || Shown == ListModelFiles(look)))
    {
        return;
    }
    Desc = look;
    HeightOffset = look.HeightOffset;
    // A preview loads its files at once: the window that shows it asks for its seat and its actions in the same call.
    AwaitsFiles = Table && !GraphicsManager::Instance().IsPreview(Id) && Table->ReadAhead(*this, ListModelFiles(look));
    LoadParts();
}

void HVObject::OnFilesRead()
{
    if (std::exchange(AwaitsFiles, false))
    {
        LoadParts();
    }
}

static HVObjectDesc DescribeStandIn()
{
    // LoadParts uses this instead of Desc while files are awaited. If it cannot be loaded itself,
    // the body stays empty, without fallback or request, as those are for the real model.
    HVObjectDesc look;
    look.Kind = HVObjectDesc::NormalModel;
    look.ModelFile = "99_9999_9999_00.idx";
    return look;
}

bool HVObject::ChangePart(AvatarPart part, uint16_t id, uint16_t level)
{
    if (!At(FigureSlot::Body).IsLoaded())
    {
        return false;
    }
    Desc[part] = {id, level};
    LoadParts();
    return true;
}

// What an avatar wears while his own clothes are still on their way.
static FigureModel FindPlainModel(HVObjectDesc look, size_t slot)
{
    look.Parts = {};
    return ListModelFiles(look)[slot];
}

// Only what is another one now. All that hang from somebody go with him.
void HVObject::LoadParts()
{
    const FigureModels wanted = ListModelFiles(AwaitsFiles ? DescribeStandIn() : Desc);
    // Clearing a carrier also clears all slots after it, and so they are loaded anew below.
    // Another mount takes everything along, another body leaves the mount, and another cap touches
    // neither.
    for (FigureSlot carrier : {FigureSlot::Mount, FigureSlot::Body})
    {
        if (wanted[size_t(carrier)] != Shown[size_t(carrier)])
        {
            Clear(carrier);
        }
    }
    // Turns false only when neither the body nor its plain form can be loaded. From then on held
    // parts are skipped, for they have nothing to hang from.
    bool isComplete = true;
    for (size_t i = 0; i < FigureSlotCount; ++i)
    {
        const FigureModel& model = wanted[i];
        const bool isHeld = model.At == FigureModel::Place::Held, isBody = FigureSlot(i) == FigureSlot::Body;
        if (model == Shown[i] || (isHeld && !isComplete))
        {
            continue;
        }
        const bool isThere = Load(FigureSlot(i), model);
        // What could not be loaded is noted as empty, even if the plain model is worn instead. So
        // the next call sees a difference and tries the real file again.
        Shown[i] = isThere ? model : FigureModel();
        const auto wearsPlain = [&]
        { return !isHeld && model.Folder == AvatarModels && Load(FigureSlot(i), FindPlainModel(Desc, i)); };
        isComplete &= isThere || wearsPlain() || !isBody; // without a mount he stands, and without a cap he is bald
    }
    const bool isMissing = !isComplete && !AwaitsFiles && Desc.Kind == HVObjectDesc::NormalModel;
    if (!isComplete)
    {
        Clear(FigureSlot::Body);
    }
    if (isMissing)
    {
        // Loaded past Shown, which stays empty for the body, so a later Create with the same look
        // does not take the fallback for the real model.
        At(FigureSlot::Body).LoadIDXFile(NormalModels, FallbackModel);
    }
    ApplyState();
    if (isMissing)
    {
        RequestModel();
    }
}

bool HVObject::Load(FigureSlot slot, const FigureModel& model)
{
    IDXModel& target = At(slot);
    target.Clear();
    // Nothing wanted counts as success: taking off a cap is not a failure that calls for a plain
    // one.
    if (model.Folder.empty())
    {
        return true;
    }
    // Worn and held parts are loaded against the body, so its slot has to be filled before theirs.
    // The order of FigureSlot sees to that.
    const IDXModel& body = At(FigureSlot::Body);
    if (model.At == FigureModel::Place::Worn)
    {
        return target.LoadBase(model.File, body);
    }
    if (model.At == FigureModel::Place::Held)
    {
        const bool isThere = target.LoadAttached(model.File, {body, model.Bone, model.Offset});
        if (model.IsScaled)
        {
            target.ApplyKindScale(Desc.Kind);
        }
        return isThere;
    }
    // Only the body of a living avatar goes on to the animations of its kind and to the seat.
    // Mounts, normal models and clothes are loaded by themselves.
    if (model.Folder != AvatarModels || Desc.IsClothes())
    {
        return target.LoadIDXFile(model.Folder, model.File);
    }
    const IDXModel::Grip seat{At(FigureSlot::Mount), model.Bone, model.Offset};
    return target.LoadBody(model.File, IDXResourceManager::Instance().GetAvatarAnimations(Desc.Kind, Desc.SubKind),
                           IsRiding() ? &seat : nullptr);
}

// Last in a call: a listener may have the model, and create this object anew or another one in its place.
void HVObject::RequestModel() const
{
    // Name and number are copied, because a listener may create this object anew and change Desc,
    // or end it, while others are still to be told.
    const std::string missing(Desc.ModelFile.Get());
    ShowLayerEventList::Instance().Notify([&, id = Id](ShowLayerEvent& listener)
                                          { listener.OnModelRequested(missing, id); });
}

// This one and all after it: what hangs from others goes first.
void HVObject::Clear(FigureSlot first)
{
    // Counts down to the first one inclusive: Clear(Body) empties the slots 12 to 1 and leaves the
    // mount in slot 0. The test comes before the decrement, so it also ends properly when first is
    // 0.
    for (size_t i = FigureSlotCount; i-- > size_t(first);)
    {
        Models[i].Clear();
        Shown[i] = {};
    }
}

template <typename Call>
void HVObject::ForEachPart(Call call) const
{
    for (const IDXModel& model : Models)
    {
        for (const std::unique_ptr<ModelInstance>& part : model.GetParts())
        {
            call(*part);
        }
    }
}

// People are known from afar by their faces and hats, and a fan is nothing without its ribs.
static float GetCoarseness(FigureSlot slot)
{
    switch (slot)
    {
    case FigureSlot::Head:
    case FigureSlot::Cap:
    case FigureSlot::Shield: return 0.5f;
    case FigureSlot::Weapon:
    case FigureSlot::SecondWeapon: return 0;
    default: return 1;
    }
}

void HVObject::ApplyState()
{
    // Back is worked out before PlaceRoot, which shifts the root by it. Most setters below get
    // their own stored value, only to hand it to the models just loaded. A box set from outside
    // comes after IncludeRider and so wins over the box of mount and rider.
    const bool showsClothes = Desc.IsClothes() && Shown[size_t(FigureSlot::Body)].Folder == AvatarModels;
    Back = showsClothes && GetRoot() ? std::optional(FindBack()) : std::nullopt;
    PlaceRoot();
    SetScale(Scale);
    SetEntityFlag(Visible);
    SetSubMeshFlag(TrailsVisible);
    SetRootEntityFlag(Culled);
    SetHighlighted(Highlighted);
    IncludeRider();
    for (size_t i = 0; i < FigureSlotCount; ++i)
    {
        for (const std::unique_ptr<ModelInstance>& part : Models[i].GetParts())
        {
            part->GetEntity().Coarseness = GetCoarseness(FigureSlot(i));
        }
    }
    if (Box)
    {
        SetBoundingBox(*Box);
    }
    ApplyMoment();
}

// Hats and weapons lie as they are worn and held.
static bool LiesOnBack(const HVObjectDesc& clothes)
{
    using enum AvatarPart;
    return std::ranges::any_of(std::array{Body, Gloves, Boots, Shoulder, Back},
                               [&](AvatarPart part) { return clothes[part].Id != 0; });
}

void HVObject::PlaceRoot()
{
    ModelInstance* root = GetRoot();
    if (!root)
    {
        return;
    }
    glm::quat rotation = Orientation;
    glm::vec3 position = Position;
    if (Back)
    {
        rotation = LiesOnBack(Desc) ? Multiply(MakeAxisRotation(AxisX, HalfPi), Orientation) : Orientation;
        // Moves the root so that the point Back comes to lie on Position. A hat whose lowest point
        // is 1.2 above its origin has its root 2.4 below Position at scale 2, and so rests on the
        // ground.
        position -= RotateVector(rotation, Scale * *Back);
    }
    root->GetNode().SetRotation(rotation);
    root->GetNode().SetPosition(position);
}

// The middle of the side on which all parts lie together.
glm::vec3 HVObject::FindBack() const
{
    // The caller makes sure that there is a root. The box of each part is moved by its offset
    // before it is added, as held parts keep their boxes in their own space.
    qzBoundingBox all = GetRoot()->GetEntity().GetBoundingBox();
    for (size_t i = 0; i < FigureSlotCount; ++i)
    {
        if (ModelInstance* part = Models[i].GetRoot())
        {
            const qzBoundingBox& own = part->GetEntity().GetBoundingBox();
            all.Include({own.Min + Shown[i].Offset, own.Max + Shown[i].Offset});
        }
    }
    const glm::vec3 middle = (all.Min + all.Max) * 0.5f;
    // For a box from (-1, 0, -0.5) to (1, 2, 0.5) this is (0, 1, 0.5) when the clothes lie, the
    // side that the quarter turn in PlaceRoot lays down, and (0, 0, 0), the middle of the bottom,
    // when they do not.
    return LiesOnBack(Desc) ? glm::vec3(middle.x, middle.y, all.Max.z) : glm::vec3(middle.x, all.Min.y, middle.z);
}

// The mouse meets both in one box, and both are in view with it.
void HVObject::IncludeRider()
{
    using enum FigureSlot;
    ModelInstance* mount = At(Mount).GetRoot();
    if (!mount)
    {
        return;
    }
    // The offset of the seat alone stands for the place of the rider; the movement of the bone is
    // not followed.
    const glm::vec3& seat = Shown[size_t(Body)].Offset;
    qzBoundingBox both = mount->GetEntity().GetBoundingBox();
    for (FigureSlot slot : {Body, Gloves, Boots, Head, Cap})
    {
        if (ModelInstance* part = At(slot).GetRoot())
        {
            const qzBoundingBox& own = part->GetEntity().GetBoundingBox();
            both.Include({own.Min + seat, own.Max + seat});
        }
    }
    mount->GetEntity().SetBoundingBox(both);
}

void HVObject::SetPosition(const glm::vec3& position)
{
    Position = position;
    PlaceRoot();
}

void HVObject::SetGroundPosition(const glm::vec3& position)
{
    glm::vec3 place = position;
    if (GroundSnap)
    {
        const GraphicsManager& graphics = GraphicsManager::Instance();
        // On a loaded map the given height is ignored: ground at 12 and an offset of 0.5 make
        // 12.5. Without a map the offset is added to the given height. Without GroundSnap the
        // place is taken as it is.
        place.y = HeightOffset + (graphics.IsMapLoaded() ? graphics.GetTerrainHeight(place.x, place.z) : place.y);
    }
    SetPosition(place);
}

void HVObject::SetScale(float scale)
{
    Scale = scale;
    // Only the body is scaled, not the mount. The root is placed again because the shift for
    // clothes grows with the scale.
    if (ModelInstance* body = At(FigureSlot::Body).GetRoot())
    {
        body->GetNode().SetScale(glm::vec3(Scale));
    }
    PlaceRoot();
}

void HVObject::SetOrientation(const glm::quat& orientation)
{
    Orientation = orientation;
    PlaceRoot();
}

// What is no angle would stay with the figure for ever.
static float Wrap(float angle)
{
    // fmod keeps the sign, so -1 stays -1 and is lifted to about 5.28. The result lies within one
    // turn from 0.
    const float wrapped = std::isfinite(angle) ? std::fmod(angle, TwoPi) : 0.0f;
    return wrapped < 0.0f ? wrapped + TwoPi : wrapped;
}

void HVObject::SetDirection(float facing)
{
    Facing = Wrap(facing);
    // Ends a turn that is still going on, which would otherwise carry the figure past the new
    // direction.
    TurnLeft = 0.0f;
    SetOrientation(Multiply(MakeOrientation(Facing), MakeYawPitchRoll(0.0f, Pitch, Roll)));
}

void HVObject::TurnTo(float facing)
{
    constexpr float atOnce = 0.5f;
    // The remainder is the shorter way round, between minus and plus half a turn. From 6.0 to 0.2
    // it is about 0.48 and not -5.8, and as that is less than 0.5 the turn is done at once. Larger
    // ones are left to Update.
    TurnLeft = std::remainder(Wrap(facing) - Facing, TwoPi);
    if (std::fabs(TurnLeft) < atOnce)
    {
        // So much time allows a step far larger than any angle, and the whole rest is taken.
        Turn(UINT32_MAX);
    }
}

void HVObject::Turn(uint32_t elapsedMilliseconds)
{
    constexpr float speed = 0.025f; // radians in a millisecond
    if (TurnLeft == 0.0f)
    {
        return;
    }
    // Half a turn takes about 126 milliseconds. The last step is exactly what is left, so TurnLeft
    // becomes 0 and the test above ends the turn.
    const float most = speed * float(elapsedMilliseconds), step = std::clamp(TurnLeft, -most, most);
    TurnLeft -= step;
    Facing = Wrap(Facing + step);
    SetOrientation(MakeOrientation(Facing));
}

void HVObject::PlayAction(uint32_t action, bool loop)
{
    const uint32_t count = GetActor().GetActionCount();
    if (action >= count && !AwaitsFiles)
    {
        Lacking.push_back(action);
        if (count != 0)
        {
            return; // it goes on with what it does
        }
    }
    // The same looping action asked for again runs on without a jump; anything else starts from 0.
    // This has to come before Action and Loop are overwritten.
    SetAnimationTime(action == Action && loop && Loop ? ActionTime : 0);
    Action = action;
    Loop = loop;
    for (FigureSlot weapon : {FigureSlot::Weapon, FigureSlot::SecondWeapon})
    {
        for (const std::unique_ptr<ModelInstance>& part : At(weapon).GetParts())
        {
            // Otherwise the trail of the last action would be drawn on into the new one.
            part->ResetTrails();
        }
    }
}

void HVObject::SetAnimationTime(uint32_t milliseconds)
{
    // Setting the time also makes an action that was over able to end, and to be told, once more.
    ActionTime = milliseconds;
    Over = !AwaitsFiles && GetActor().GetActionCount() == 0; // the end of such an action is told already
}

void HVObject::AddTrackEvent(CHVAnimationEvent& listener, uint32_t action)
{
    (*Listeners)[action].Add(&listener);
}

void HVObject::RemoveTrackEvent(CHVAnimationEvent& listener, uint32_t action)
{
    // An emptied list stays in the table, as TellEnds may be going through it while a listener
    // removes itself.
    if (Register<CHVAnimationEvent>* listeners = FindMapValue(*Listeners, action))
    {
        listeners->Remove(&listener);
    }
}

void HVObject::Update(uint32_t elapsedMilliseconds)
{
    Turn(elapsedMilliseconds);
    ActionTime += elapsedMilliseconds;
    ApplyMoment();
    TellEnds();
}

void HVObject::ApplyMoment()
{
    constexpr uint32_t walk = 0, rideOn = 13, ride = 14;
    if (IsRiding())
    {
        // The mount plays what was asked for. The rider has only two actions of his own, 13 while
        // the mount does action 0 and 14 for all others, and they loop even when the action of the
        // mount does not.
        At(FigureSlot::Mount).SetMoment(Action, ActionTime, Loop);
        At(FigureSlot::Body).SetMoment(Action == walk ? rideOn : ride, ActionTime, true);
    }
    else
    {
        At(FigureSlot::Body).SetMoment(Action, ActionTime, Loop);
    }
    if (TrailsVisible)
    {
        ForEachPart([&](ModelInstance& part) { part.SetTrailMoment(Action, ActionTime); });
    }
}

// Last in an update: a listener may end this object.
void HVObject::TellEnds()
{
    // Taken out first, so that what listeners add by PlayAction waits for the next update and does
    // not disturb this round.
    std::vector<uint32_t> ended = std::exchange(Lacking, {});
    if (!Loop && !Over && !AwaitsFiles && ActionTime >= GetActor().GetActionLength(Action))
    {
        // Set before the listeners are called: when one of them starts a new action, its own reset
        // of the flag must stand.
        Over = true;
        ended.push_back(Action);
    }
    if (ended.empty())
    {
        return;
    }
    // From here on no member is touched. The shared table and the copied number last through the
    // loop even if a listener ends the object.
    const std::shared_ptr<TrackEvents> all = Listeners;
    const uint32_t id = Id;
    for (uint32_t action : ended)
    {
        if (Register<CHVAnimationEvent>* listeners = FindMapValue(*all, action))
        {
            listeners->NotifyPresentUntil(
                [&](CHVAnimationEvent& listener)
                {
                    listener.OnAnimationEvent(id, action);
                    return false;
                });
        }
    }
}

void HVObject::SetEntityFlag(bool visible)
{
    Visible = visible;
    ForEachPart([&](ModelInstance& part) { part.SetVisible(Visible); });
}

void HVObject::SetSubMeshFlag(bool visible)
{
    TrailsVisible = visible;
    ForEachPart([&](ModelInstance& part) { part.SetTrailsVisible(TrailsVisible); });
}

void HVObject::SetRootEntityFlag(bool culled)
{
    Culled = culled;
    for (const IDXModel& model : Models)
    {
        // Reaches the root instance of each slot only, while the other flags go to all parts.
        if (model.GetRoot())
        {
            model.GetRoot()->GetEntity().CullEnable = Culled;
        }
    }
}

void HVObject::SetHighlighted(bool highlighted)
{
    Highlighted = highlighted;
    ForEachPart([&](ModelInstance& part) { part.SetHighlighted(Highlighted); });
}

void HVObject::SetBoundingBox(const qzBoundingBox& box)
{
    // Kept, so that ApplyState can put it on every root that is loaded later.
    Box = box;
    if (ModelInstance* root = GetRoot())
    {
        root->GetEntity().SetBoundingBox(*Box);
    }
}

glm::vec3 HVObject::GetBoxCenter() const
{
    ModelInstance* root = GetRoot();
    if (!root)
    {
        return Position;
    }
    // The box is in the space of the root, so its middle goes through the world matrix. An object
    // without models gives its position instead.
    const qzBoundingBox& box = root->GetEntity().GetBoundingBox();
    return TransformCoord((box.Min + box.Max) * 0.5f, root->GetNode().GetWorldMatrix());
}

float HVObject::GetLength() const
{
    ModelInstance* root = GetRoot();
    if (!root)
    {
        return 0.0f;
    }
    const qzBoundingBox& box = root->GetEntity().GetBoundingBox();
    // The longer of the two level sides, with the scale of the root: a box of 1 by 2 by 3 at scale
    // 2 gives 6. The height does not count.
    const glm::vec3 size = (box.Max - box.Min) * root->GetNode().GetScale();
    return std::max(size.x, size.z);
}

bool HVObject::IsMadeOf(const qzEntity& entity) const
{
    // Only the roots of mount and body count; the entity of a cap or a weapon is not recognised.
    return std::ranges::any_of(std::array{FigureSlot::Mount, FigureSlot::Body},
                               [&](FigureSlot slot)
                               {
                                   ModelInstance* root = At(slot).GetRoot();
                                   return root && &root->GetEntity() == &entity;
                               });
}

std::optional<glm::vec2> HVObject::GetScreenPosition() const
{
    const qzCamera& camera = GraphicsManager::Instance().GetCamera().GetCamera();
    const glm::vec3 point = TransformCoord(Position + glm::vec3(0, Desc.NameHeight, 0), camera.GetViewProjMatrix());
    // Beyond 1 the point lies outside the depth of the view. The test is written in the negative
    // so that a depth that is no number fails it, too.
    if (!(point.z <= 1.0f))
    {
        return {};
    }
    const ClientConfig& screen = ClientConfig::Instance();
    // From -1 to 1 with y upwards to pixels with y downwards: on a screen of 1024 by 768 the point
    // (0.5, 0.5) becomes (768, 192). Points beside the screen are not held back and may come out
    // negative or too large.
    return glm::vec2(1.0f + point.x, 1.0f - point.y) * 0.5f *
           glm::vec2(screen.GetScreenWidth(), screen.GetScreenHeight());
}

std::optional<MatrixParts> HVObject::GetSeatTransform() const
{
    // Nothing unless somebody rides and his body is loaded.
    ModelInstance* rider = IsRiding() ? At(FigureSlot::Body).GetRoot() : nullptr;
    if (!rider)
    {
        return {};
    }
    GetRoot()->GetEntity().UpdateControllers(); // nobody may have drawn it
    return DecomposeMatrix(rider->GetNode().GetWorldMatrix(), IdentityRotation);
}
