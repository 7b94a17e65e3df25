#include "Show/map/SceneObjectSet.h"

#include "engine/scene/effect/EffectMesh.h"

using namespace QZ3D;

// Room for the models of one map, and for the particles of one effect.
constexpr uint32_t VertexCapacity = 500000, IndexCapacity = 1000000;
constexpr uint32_t ParticleCapacity = 200;

SceneObjectSet::SceneObjectSet(const ModelStage& stage, qzRenderQueue& solidQueue, qzRenderQueue& transparentQueue)
    : Stage(stage), SolidQueue(solidQueue), TransparentQueue(transparentQueue),
      Mesh(MakeModelFormat(), VertexCapacity, IndexCapacity),
      ParticleMesh(CreateEffectMesh(4 * ParticleCapacity, 6 * ParticleCapacity))
{
}

void SceneObjectSet::Load(const MapContent& map)
{
    Clear();
    for (const std::optional<MeshFile>& file : map.Models)
    {
        Models.push_back(
            file ? GameModel::Create(*file, map.TextureFolder, Mesh, map.File.FogColour, ParticleMesh.get()) : nullptr);
    }
    for (const MapObject& object : map.File.Objects)
    {
        if (GameModel* model = Models[object.Model].get())
        {
            Place(*model, object);
        }
    }
}

void SceneObjectSet::Place(GameModel& model, const MapObject& object)
{
    Instances.push_back(
        std::make_unique<ModelInstance>(model, Stage, object.Transparent ? TransparentQueue : SolidQueue));
    qzNode& node = Instances.back()->GetNode();
    node.SetScale(object.Scale);
    node.SetRotation(MakeYawPitchRoll(object.Rotation.y, object.Rotation.x, object.Rotation.z));
    node.SetPosition(object.Position);
}

void SceneObjectSet::Clear()
{
    Instances.clear();
    Models.clear();
    Mesh.Clear();
}
