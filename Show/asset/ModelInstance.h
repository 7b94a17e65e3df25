#pragma once

#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/node/qzAttachment.h"
#include "Show/asset/GameModel.h"

namespace QZ3D
{
class qzCamera;
class qzParticleSystemCtrl;
class qzRenderQueue;
class qzRibbonTrailCtrl;
class qzSceneManager;
}

// Where models are shown. All of it outlives them.
struct ModelStage
{
    QZ3D::qzSceneManager& Scene;
    const QZ3D::qzCamera& Camera;
    const float& FogValue;            // see TerrainMap
    QZ3D::qzRenderQueue& EffectQueue; // for their particles and ribbons
};

// A model that stands in the scene, with its effects, until this object ends. The model outlives it.
class ModelInstance
{
public:
    // It stands for itself, as a child of the scene's root. With a skeleton it moves by that one instead of its own:
    // many bodies share theirs.
    ModelInstance(GameModel& model, const ModelStage& stage, QZ3D::qzRenderQueue& queue,
                  std::shared_ptr<const QZ3D::qzSkeleton> skeleton = nullptr);

    // It hangs from a bone of another one, at that offset, and turns with it. Without such a bone it is where the other
    // one is. The carrier outlives it.
    struct Grip
    {
        ModelInstance& Carrier;
        uint32_t Bone = 0;
        glm::vec3 Offset{0.0f};
    };
    ModelInstance(GameModel& model, const ModelStage& stage, QZ3D::qzRenderQueue& queue, const Grip& grip,
                  std::shared_ptr<const QZ3D::qzSkeleton> skeleton = nullptr);

    // A body wears it: it is where the body is, takes its pose and is in view with it. The body outlives it.
    ModelInstance(GameModel& model, const ModelStage& stage, QZ3D::qzRenderQueue& queue, ModelInstance& body);

    ModelInstance(const ModelInstance&) = delete;
    ModelInstance& operator=(const ModelInstance&) = delete;
    ~ModelInstance();

    // Place, turn and scale the model here. Of what is worn it is the node of the body.
    QZ3D::qzNode& GetNode() { return *Entity->GetAttachedNode(); }
    QZ3D::qzEntity& GetEntity() { return *Entity; }
    // Null for a model without bones, and for one that is worn.
    QZ3D::qzSkinnedMeshCtrl* GetController() { return Controller.get(); }

    void SetVisible(bool visible);
    // Its ribbons are only seen while both are on [on].
    void SetTrailsVisible(bool visible);
    void ResetTrails();
    // Only some models can be highlighted.
    void SetHighlighted(bool highlighted);

    // From now on the owner says at which moment of which action the model is; otherwise it plays its first one for
    // ever.
    void SetMoment(uint32_t action, uint32_t milliseconds);
    // The same for its ribbons, which may follow the action of somebody else, as those of a weapon do.
    void SetTrailMoment(uint32_t action, uint32_t milliseconds);
    // The same for all that moves in it: bones, textures, particles and ribbons.
    void SetWholeMoment(uint32_t action, uint32_t milliseconds);

    // The model itself, then its particles and ribbons.
    template <typename Call>
    void ForEachEntity(Call call) const
    {
        call(*Entity);
        for (const auto& effect : Effects)
        {
            call(*effect.Entity);
        }
        for (const auto& ribbon : Ribbons)
        {
            call(*ribbon.Entity);
        }
    }

    // A look of its own, which the owner may change.
    QZ3D::gfxMaterial& TakeOwnMaterial();

private:
    template <typename Controller>
    struct Effect
    {
        QZ3D::qzEntity* Entity;
        std::unique_ptr<QZ3D::qzAttachment> Place;
        std::unique_ptr<Controller> Player;
    };

    // With a body it shares the shader constants of that one.
    ModelInstance(GameModel& model, const ModelStage& stage, QZ3D::qzEntity& entity, QZ3D::qzRenderQueue& queue,
                  const ModelInstance* body = nullptr);
    void AddController(const ModelStage& stage, std::shared_ptr<const QZ3D::qzSkeleton> skeleton);
    void AddEffects(const ModelStage& stage);
    template <typename Player>
    Effect<Player> MakeEffect(std::unique_ptr<Player> player, const ModelStage& stage, QZ3D::gfxMesh& mesh,
                              QZ3D::gfxMaterial& material, uint32_t bone);

    GameModel& Model;
    QZ3D::qzSceneManager& Scene;
    QZ3D::SMShaderConstListener ShaderConstants;
    QZ3D::qzEntity* Entity;
    std::unique_ptr<QZ3D::qzAttachment> Attachment; // for what hangs from a bone
    std::shared_ptr<const QZ3D::qzSkeleton> Skeleton;
    std::unique_ptr<QZ3D::qzSkinnedMeshCtrl> Controller;
    std::vector<Effect<QZ3D::qzParticleSystemCtrl>> Effects;
    std::vector<Effect<QZ3D::qzRibbonTrailCtrl>> Ribbons;
    std::unique_ptr<QZ3D::gfxMaterial> OwnMaterial;
    bool TrailsVisible = true;
};
