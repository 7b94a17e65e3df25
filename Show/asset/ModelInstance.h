#pragma once

#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/node/qzAttachment.h"
#include "Show/asset/GameModel.h"

namespace QZ3D
{
class qzCamera;
class qzParticleSystemCtrl;
class qzRenderQueue;
class qzSceneManager;
}

// Where models are shown. All of it outlives them.
struct ModelStage
{
    QZ3D::qzSceneManager& Scene;
    const QZ3D::qzCamera& Camera;
    const float& FogValue;            // see TerrainMap
    QZ3D::qzRenderQueue& EffectQueue; // for their particles
};

// A model that stands in the scene, with its effects, until this object ends. The model outlives it.
class ModelInstance
{
public:
    ModelInstance(GameModel& model, const ModelStage& stage, QZ3D::qzRenderQueue& queue);
    ModelInstance(const ModelInstance&) = delete;
    ModelInstance& operator=(const ModelInstance&) = delete;
    ~ModelInstance();

    // A child of the scene's root: place, turn and scale the model here.
    QZ3D::qzNode& GetNode() { return *Entity->GetAttachedNode(); }
    void SetVisible(bool visible);

private:
    struct Effect
    {
        QZ3D::qzEntity* Entity;
        std::unique_ptr<QZ3D::qzAttachment> Place;
        std::unique_ptr<QZ3D::qzParticleSystemCtrl> Controller;
    };

    void AddEffect(GameModel::Effect& effect, const ModelStage& stage);

    QZ3D::qzSceneManager& Scene;
    QZ3D::SMShaderConstListener ShaderConstants;
    QZ3D::qzEntity* Entity;
    std::unique_ptr<QZ3D::qzSkinnedMeshCtrl> Controller; // null for a model without bones
    std::vector<Effect> Effects;
};
