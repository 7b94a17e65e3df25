/*
 * Puts a GameModel into a scene: as an entity that stands by itself, hangs from a bone of a
 * carrier, or is worn on a body. All three ways share the first constructor, then get their pose
 * and last their effects, each of which is an entity of its own. Materials, draw ranges and effect
 * meshes are borrowed from the model, so it has to outlive its instances. Later calls choose what
 * is visible, which material is drawn and which moment of an action is shown.
 */
#include "Show/asset/ModelInstance.h"

#include "engine/gfx/gfxShader.h"
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/effect/qzParticleSystemCtrl.h"
#include "engine/scene/effect/qzRibbonTrailCtrl.h"
#include "engine/scene/qzSceneManager.h"

using namespace QZ3D;

// The common part, to which the other constructors delegate. Once it is done the object counts as
// constructed, so its destructor cleans up even if one of them throws afterwards.
ModelInstance::ModelInstance(GameModel& model, const ModelStage& stage, qzEntity& entity, qzRenderQueue& queue,
                             const ModelInstance* body)
    : Model(model), Scene(stage.Scene), ShaderConstants(stage.Camera, &stage.FogValue), Entity(&entity)
{
    Entity->Material = &model.Material;
    Entity->DrawRange = model.DrawRange;
    Entity->CoarserRanges = &model.CoarserRanges;
    Entity->SetRenderQueue(&queue);
    for (const std::unique_ptr<qzTextureAnimCtrl>& animation : model.TextureAnimations)
    {
        Entity->AddController(*animation);
    }
    const gfxPass* pass = model.Material.GetFirstPass();
    if (gfxShaderConstant* data = pass && pass->VertexShader ? pass->VertexShader->GetConstant("mData") : nullptr)
    {
        // A worn part takes the constants of the body, so the body has to outlive it.
        Entity->AddShaderConstant(*data, body ? body->ShaderConstants : ShaderConstants);
    }
}

ModelInstance::ModelInstance(GameModel& model, const ModelStage& stage, qzRenderQueue& queue,
                             std::shared_ptr<const qzSkeleton> skeleton)
    : ModelInstance(model, stage, stage.Scene.PlaceEntity(model.Mesh), queue)
{
    Entity->SetBoundingBox(model.Box);
    AddController(stage, std::move(skeleton));
    AddEffects(stage);
}

ModelInstance::ModelInstance(GameModel& model, const ModelStage& stage, qzRenderQueue& queue, const Grip& grip,
                             std::shared_ptr<const qzSkeleton> skeleton)
    : ModelInstance(model, stage, *stage.Scene.CreateEntity(stage.Scene.FindFreeName(), model.Mesh), queue)
{
    Attachment = std::make_unique<qzAttachment>();
    Attachment->SetUseTransform(true);
    Attachment->SetPosition(grip.Offset);
    // The offset counts from this bone of the carrier, whose pose moves the entity along.
    Attachment->SetBone(grip.Carrier.Entity->Pose, grip.Bone);
    Attachment->SetAttachParent(&grip.Carrier.GetNode());
    Attachment->AttachObject(*Entity);
    grip.Carrier.Entity->AddAttachment(*Attachment);
    Entity->SetBoundingBox(model.Box);
    AddController(stage, std::move(skeleton));
    AddEffects(stage);
}

// For parts worn on a body: the entity goes to the body's own node and gets no controller, as the
// body already works out the pose.
ModelInstance::ModelInstance(GameModel& model, const ModelStage& stage, qzRenderQueue& queue, ModelInstance& body)
    : ModelInstance(model, stage, *stage.Scene.CreateEntity(stage.Scene.FindFreeName(), model.Mesh), queue, &body)
{
    body.GetNode().AttachObject(*Entity);
    Entity->SetBoundingBox(model.Box);
    // Has to come before AddEffects(), because MakeEffect() hands the pose on to the place of each
    // effect. A model without bones just follows the node.
    Entity->Pose = model.Skeleton ? body.Entity->Pose : nullptr;
    AddEffects(stage);
}

// The entities go first, while the players and attachments they point to still exist; those are
// members, which are destroyed after this body has run.
ModelInstance::~ModelInstance()
{
    for (const auto& effect : Effects)
    {
        Scene.DestroyEntity(effect.Entity->GetName());
    }
    for (const auto& ribbon : Ribbons)
    {
        Scene.DestroyEntity(ribbon.Entity->GetName());
    }
    Scene.RemoveEntity(*Entity); // its node, too, if it has one
}

// A given skeleton goes before that of the model; with neither there is no controller. The member
// shares ownership because the controller is built on a reference to the skeleton.
void ModelInstance::AddController(const ModelStage& stage, std::shared_ptr<const qzSkeleton> skeleton)
{
    Skeleton = skeleton ? std::move(skeleton) : Model.Skeleton;
    if (Skeleton)
    {
        Controller = std::make_unique<qzSkinnedMeshCtrl>(*Skeleton);
        Controller->SetCamera(&stage.Camera);
        Entity->AddController(*Controller);
    }
}

void ModelInstance::AddEffects(const ModelStage& stage)
{
    for (GameModel::Effect& effect : Model.Effects)
    {
        // Each instance has its own player, while mesh and material are shared through the model.
        auto player = std::make_unique<qzParticleSystemCtrl>(*effect.Particles);
        player->SetCamera(&stage.Camera);
        Effects.push_back(MakeEffect(std::move(player), stage, effect.Particles->Mesh, effect.Material, effect.Bone));
    }
    for (const std::unique_ptr<GameModel::Ribbon>& ribbon : Model.Ribbons)
    {
        auto player = std::make_unique<qzRibbonTrailCtrl>(ribbon->Trail);
        Ribbons.push_back(MakeEffect(std::move(player), stage, ribbon->Trail.Mesh, ribbon->Material, ribbon->Bone));
    }
}

// Particles and bands stay in the world; they start from a bone, or from where the model stands.
template <typename Player>
ModelInstance::Effect<Player> ModelInstance::MakeEffect(std::unique_ptr<Player> player, const ModelStage& stage,
                                                        gfxMesh& mesh, gfxMaterial& material, uint32_t bone)
{
    // On the heap, so that its address stays the same when the Effect is moved into its list; the
    // player and the entity keep pointing to it.
    auto place = std::make_unique<qzAttachment>();
    place->SetBone(Entity->Pose, bone);
    player->SetPlace({&GetNode(), place.get()});
    qzEntity* entity = Scene.CreateEntity(Scene.FindFreeName(), &mesh);
    entity->Material = &material;
    entity->AddController(*player);
    entity->RenderController = player.get();
    entity->SetRenderQueue(&stage.EffectQueue);
    place->AttachObject(*entity);
    Entity->AddAttachment(*place);
    return {entity, std::move(place), std::move(player)};
}

// They begin anew with this moment: what was seen last may belong to another place, and what would have been born while
// they were hidden never was.
template <typename Effects>
static void Show(const Effects& effects, bool visible)
{
    for (const auto& effect : effects)
    {
        // Only the step from hidden to visible starts anew. Showing what is visible already leaves
        // its particles and bands alone.
        if (visible && !effect.Entity->Visible)
        {
            // The player is the first controller, as MakeEffect() adds it to a fresh entity.
            effect.Player->SetTime(effect.Entity->GetControllers().front().Time);
            effect.Player->Clear();
        }
        effect.Entity->Visible = visible;
    }
}

// Bands need both switches: if trails are off, showing the model leaves them hidden until
// SetTrailsVisible() turns them on.
void ModelInstance::SetVisible(bool visible)
{
    Entity->Visible = visible;
    Show(Effects, visible);
    Show(Ribbons, visible && TrailsVisible);
}

void ModelInstance::SetTrailsVisible(bool visible)
{
    TrailsVisible = visible;
    Show(Ribbons, visible && Entity->Visible);
}

// Drops only the bands and leaves their visibility as it is; particles go on.
void ModelInstance::ResetTrails()
{
    for (const auto& ribbon : Ribbons)
    {
        ribbon.Player->Clear();
    }
}

// Without highlighting, the material goes back to the instance's own if TakeOwnMaterial() has made
// one, else to the shared one. A model without a highlight ignores the call.
void ModelInstance::SetHighlighted(bool highlighted)
{
    if (Model.Highlight)
    {
        gfxMaterial& own = OwnMaterial ? *OwnMaterial : Model.Material;
        Entity->Material = highlighted ? &*Model.Highlight : &own;
    }
}

// Changes only the binding of the given controller; others on the same entity, like texture
// animations, keep their time. A null controller matches none.
static void SetBinding(qzEntity& entity, const qzModifierCtrl* controller, uint32_t action, uint32_t milliseconds)
{
    for (qzControllerBinding& binding : entity.GetControllers())
    {
        if (binding.Controller == controller)
        {
            binding = {binding.Controller, action, milliseconds, false};
        }
    }
}

void ModelInstance::SetMoment(uint32_t action, uint32_t milliseconds)
{
    SetBinding(*Entity, Controller.get(), action, milliseconds);
}

// Sets the time of the bands apart from that of the body; particles are not touched.
void ModelInstance::SetTrailMoment(uint32_t action, uint32_t milliseconds)
{
    for (const auto& ribbon : Ribbons)
    {
        SetBinding(*ribbon.Entity, ribbon.Player.get(), action, milliseconds);
    }
}

// Unlike SetMoment(), this sets every binding of the visited entities, texture animations
// included.
void ModelInstance::SetWholeMoment(uint32_t action, uint32_t milliseconds)
{
    ForEachEntity(
        [=](qzEntity& entity)
        {
            for (qzControllerBinding& binding : entity.GetControllers())
            {
                binding = {binding.Controller, action, milliseconds, false};
            }
        });
}

// Copies the shared material at the first call, so that changes affect this instance alone. Later
// calls return the same copy.
gfxMaterial& ModelInstance::TakeOwnMaterial()
{
    if (!OwnMaterial)
    {
        OwnMaterial = std::make_unique<gfxMaterial>(Model.Material);
        Entity->Material = OwnMaterial.get();
    }
    return *OwnMaterial;
}
