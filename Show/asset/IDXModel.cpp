/*
 * Puts a model together from the parts that its file lists and shows them on a stage. The public
 * load methods differ only in the Way they hand to Load, which says whose skeleton the first part
 * uses and what carries it. Later parts hang from earlier ones. Without a stage no parts are made,
 * but the file and the skeleton are kept, so the lengths of actions can still be asked for. A
 * carrier has to be loaded before what it carries and must outlive it.
 */
#include "Show/asset/IDXModel.h"

#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "Lib_Base/Inc/Log.h"
#include "Show/asset/IDXResourceManager.h"

#include <algorithm>

using namespace QZ3D;

bool IDXModel::LoadIDXFile(const std::string& folder, const std::string& file)
{
    return Load(folder, file, {.CanBePicked = true});
}

bool IDXModel::LoadBody(const std::string& file, std::shared_ptr<const qzSkeleton> animations, const Grip* seat)
{
    // The seat may be null for a body that sits on nothing; then no carrier is asked for.
    return animations && Load(AvatarModels, file, {std::move(animations), seat, nullptr, true});
}

bool IDXModel::LoadBase(const std::string& file, const IDXModel& body)
{
    // The skeleton of the body takes the place of the mesh's own, so that both move by the same
    // bones.
    return Load(AvatarModels, file, {.Animations = body.Skeleton, .WornBy = &body});
}

bool IDXModel::LoadAttached(const std::string& file, const Grip& grip)
{
    return Load(AvatarModels, file, {.HangsFrom = &grip});
}

bool IDXModel::Load(const std::string& folder, const std::string& file, const Way& way)
{
    Clear();
    const IDXModel* carrier = way.HangsFrom ? &way.HangsFrom->Carrier : way.WornBy;
    IDXResourceManager& resources = IDXResourceManager::Instance();
    const IdxFile* content = resources.GetFile(folder + file);
    // On a stage the carrier needs a shown root, because ShowFirst follows that pointer without
    // asking. Without a stage it is enough that the carrier is loaded.
    if (!content || (carrier && !(Stage ? carrier->GetRoot() != nullptr : carrier->IsLoaded())))
    {
        return false;
    }
    for (const IdxFile::Part& part : content->Parts)
    {
        const bool isFirst = &part == &content->Parts.front();
        IDXResource* resource = resources.GetResource(folder + "Mesh/" + part.Mesh, folder + "Texture/",
                                                      isFirst ? way.Animations : nullptr);
        // The skeleton is settled by the first part alone, before anything of it is shown. A mesh
        // that cannot take its pose fails like a missing one.
        if (!resource || (isFirst && !TakeSkeleton(*resource, way)))
        {
            LogSys("%s cannot be shown without %s", file.c_str(), part.Mesh.c_str());
            // Earlier parts may be on the stage already; this takes them off, so that no half of a
            // model stays.
            Clear();
            return false;
        }
        if (Stage && resource->Model)
        {
            Parts.push_back(isFirst ? ShowFirst(*resource->Model, part.Mesh, way)
                                    : ShowNext(*resource->Model, *content));
        }
    }
    // Set last, so IsLoaded is true only when every part was found. Until then ShowNext gets the
    // content as an argument.
    File = content;
    return true;
}

// Without the bone it is where its carrier is.
static ModelInstance::Grip MakeGrip(const std::string& mesh, ModelInstance& carrier, uint32_t bone,
                                    const glm::vec3& offset)
{
    const qzSkinnedMeshCtrl* pose = carrier.GetEntity().Pose;
    // A carrier without a pose has no bones, so even bone 0 is logged. The grip is made all the
    // same.
    if (bone >= (pose ? pose->GetBones().size() : 0))
    {
        LogSys("%s hangs from bone %u, which its carrier does not have", mesh.c_str(), bone);
    }
    return {carrier, bone, offset};
}

bool IDXModel::TakeSkeleton(const IDXResource& resource, const Way& way)
{
    Skeleton = way.Animations ? way.Animations : resource.Skeleton;
    return resource.CanTakePose(Skeleton.get());
}

std::unique_ptr<ModelInstance> IDXModel::ShowFirst(GameModel& model, const std::string& mesh, const Way& way) const
{
    // What a body wears is drawn right after it, since their shader constants are the same.
    const bool followsBody = way.WornBy && !model.IsSeenThrough();
    // What can be picked goes into the pick queue even when it is seen through. Worn parts that
    // are seen through wait in the effect queue.
    qzRenderQueue& queue = way.CanBePicked || followsBody ? Stage->PickQueue : GetQueue(model);
    if (way.WornBy)
    {
        return std::make_unique<ModelInstance>(model, *Stage, queue, *way.WornBy->GetRoot());
    }
    auto first = way.HangsFrom ? std::make_unique<ModelInstance>(model, *Stage, queue,
                                                                 MakeGrip(mesh, *way.HangsFrom->Carrier.GetRoot(),
                                                                          way.HangsFrom->Bone, way.HangsFrom->Offset),
                                                                 way.Animations)
                               : std::make_unique<ModelInstance>(model, *Stage, queue, way.Animations);
    if (qzSkinnedMeshCtrl* controller = first->GetController())
    {
        controller->SetBlendEnable(true);
    }
    return first;
}

// One that names no part before it hangs from the first one.
std::unique_ptr<ModelInstance> IDXModel::ShowNext(GameModel& model, const IdxFile& file) const
{
    // The number of parts shown so far is the place of this one in the file, which holds because
    // Load adds them in the file's order. If the third part names the second as its parent, the
    // search runs over places 0 and 1 and stops at 1. Of two parts with the same name the first is
    // taken.
    const IdxFile::Part& part = file.Parts[Parts.size()];
    size_t parent = 0;
    while (parent < Parts.size() && file.Parts[parent].Name != part.Parent)
    {
        ++parent;
    }
    ModelInstance& carrier = *Parts[parent < Parts.size() ? parent : 0];
    return std::make_unique<ModelInstance>(model, *Stage, GetQueue(model),
                                           MakeGrip(part.Mesh, carrier, part.Bone, part.Offset));
}

qzRenderQueue& IDXModel::GetQueue(const GameModel& model) const
{
    return model.IsSeenThrough() ? Stage->EffectQueue : Stage->ObjectQueue;
}

void IDXModel::Clear()
{
    // ShowNext lets a part hang only from one before it, so going from the back means that no
    // carrier goes before its load. Clearing the vector at once would not promise that order.
    while (!Parts.empty()) // what hangs from others goes first
    {
        Parts.pop_back();
    }
    Skeleton.reset();
    File = nullptr;
}

// Kind 3 takes Scales[3] and kind 4 takes Scales[2]. Kind 0 wraps round to a huge number and
// changes nothing, like kinds above 4. A scale that is not positive or is out of reach becomes 1.
void IDXModel::ApplyKindScale(uint32_t kind)
{
    constexpr size_t places[] = {0, 1, 3, 2}; // of the kinds from 1 on
    if (!Parts.empty() && kind - 1 < std::size(places))
    {
        const float scale = File->Scales[places[kind - 1]];
        Parts.front()->GetNode().SetScale(glm::vec3(scale > 0.0f && IsInReach(scale) ? scale : 1.0f));
    }
}

uint32_t IDXModel::GetActionLength(uint32_t action) const
{
    return Skeleton ? ToMilliseconds(Skeleton->GetLength(action)) : 0;
}

// Only the first part is set, and nothing happens for a model that is not shown. A root without a
// controller has no loop to set.
void IDXModel::SetMoment(uint32_t action, uint32_t milliseconds, bool loop)
{
    if (ModelInstance* root = GetRoot())
    {
        root->SetMoment(action, milliseconds);
        if (qzSkinnedMeshCtrl* controller = root->GetController())
        {
            controller->SetLoop(loop);
        }
    }
}
