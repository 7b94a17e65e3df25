#include "Show/asset/ModelInstance.h"

#include "engine/gfx/gfxShader.h"
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/effect/qzParticleSystemCtrl.h"
#include "engine/scene/qzSceneManager.h"

using namespace QZ3D;

ModelInstance::ModelInstance(GameModel& model, const ModelStage& stage, qzRenderQueue& queue)
    : Scene(stage.Scene), ShaderConstants(stage.Camera, &stage.FogValue), Entity(&Scene.PlaceEntity(model.Mesh))
{
    Entity->Material = &model.Material;
    Entity->DrawRange = model.DrawRange;
    Entity->SetBoundingBox(model.Box);
    Entity->SetRenderQueue(&queue);
    if (model.Skeleton)
    {
        Controller = std::make_unique<qzSkinnedMeshCtrl>(*model.Skeleton);
        Controller->SetCamera(&stage.Camera);
        Entity->AddController(*Controller);
    }
    for (const std::unique_ptr<qzTextureAnimCtrl>& animation : model.TextureAnimations)
    {
        Entity->AddController(*animation);
    }
    const gfxPass* pass = model.Material.GetFirstPass();
    if (gfxShaderConstant* data = pass && pass->VertexShader ? pass->VertexShader->GetConstant("mData") : nullptr)
    {
        Entity->AddShaderConstant(*data, ShaderConstants);
    }
    for (GameModel::Effect& effect : model.Effects)
    {
        AddEffect(effect, stage);
    }
}

ModelInstance::~ModelInstance()
{
    for (const Effect& effect : Effects)
    {
        Scene.DestroyEntity(effect.Entity->GetName());
    }
    Scene.RemoveEntity(*Entity);
}

// Its particles fly through the world; they start from a bone, or from where the model stands.
void ModelInstance::AddEffect(GameModel::Effect& effect, const ModelStage& stage)
{
    auto place = std::make_unique<qzAttachment>();
    place->SetBone(Controller.get(), effect.Bone);
    auto controller = std::make_unique<qzParticleSystemCtrl>(*effect.Particles);
    controller->SetPlace({&GetNode(), place.get()});
    controller->SetCamera(&stage.Camera);
    qzEntity* entity = Scene.CreateEntity(Scene.FindFreeName(), &effect.Particles->Mesh);
    entity->Material = &effect.Material;
    entity->AddController(*controller);
    entity->RenderController = controller.get();
    entity->SetRenderQueue(&stage.EffectQueue);
    place->AttachObject(*entity);
    Entity->AddAttachment(*place);
    Effects.push_back({entity, std::move(place), std::move(controller)});
}

void ModelInstance::SetVisible(bool visible)
{
    Entity->Visible = visible;
    for (const Effect& effect : Effects)
    {
        if (visible && !effect.Entity->Visible)
        {
            effect.Controller->Clear(); // they have stood still since, and may belong to another place
        }
        effect.Entity->Visible = visible;
    }
}
