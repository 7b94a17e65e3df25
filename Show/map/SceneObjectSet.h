#pragma once

#include "Show/asset/ModelInstance.h"
#include "Show/map/MapContent.h"

// The trees, rocks and houses of the current map.
class SceneObjectSet
{
public:
    // The queues and what the stage names outlive it.
    SceneObjectSet(const ModelStage& stage, QZ3D::qzRenderQueue& solidQueue, QZ3D::qzRenderQueue& transparentQueue);

    // In place of those of the map before. Objects whose model is missing are left out.
    void Load(const MapContent& map);
    void Clear();

    size_t GetCount() const { return Instances.size(); }

private:
    std::vector<const MapObject*> ChooseObjects(const std::vector<MapObject>& objects) const;
    void Place(GameModel& model, const MapObject& object);

    ModelStage Stage;
    QZ3D::qzRenderQueue &SolidQueue, &TransparentQueue;
    QZ3D::gfxMeshInstance Mesh; // of all models
    std::unique_ptr<QZ3D::gfxMesh> ParticleMesh;
    std::vector<std::unique_ptr<GameModel>> Models;
    std::vector<std::unique_ptr<ModelInstance>> Instances; // they end before their models
};
