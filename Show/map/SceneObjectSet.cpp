/*
 * Builds the models of a map and places an instance for each object that stands on it. Load makes
 * the models first, by the same numbers as in the map file, then chooses and sorts the objects,
 * then places them. All models share one mesh of fixed capacity, and all effects one particle
 * mesh.
 */
#include "Show/map/SceneObjectSet.h"

#include "engine/scene/effect/EffectMesh.h"
#include "Lib_Base/Inc/Log.h"

#include <algorithm>

using namespace QZ3D;

// Room for the models of one map, and for the particles of one effect.
constexpr uint32_t VertexCapacity = 500000, IndexCapacity = 1000000;
constexpr uint32_t ParticleCapacity = 200;
constexpr size_t MaxEntities = 0x10000; // of all objects with their effects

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
        // An empty place stays in the list as null, so that the model numbers of the objects still
        // fit.
        Models.push_back(
            file ? GameModel::Create(*file, map.TextureFolder, Mesh, map.File.FogColour, ParticleMesh.get()) : nullptr);
    }
    for (const MapObject* object : ChooseObjects(map.File.Objects))
    {
        Place(*Models[object->Model], *object);
    }
}

// Those of one model follow each other: so they lie in memory, and so they are drawn.
std::vector<const MapObject*> SceneObjectSet::ChooseObjects(const std::vector<MapObject>& objects) const
{
    std::vector<const MapObject*> chosen;
    size_t entityCount = 0;
    for (const MapObject& object : objects)
    {
        const GameModel* model = Models[object.Model].get();
        // Effects and ribbons count as entities of their own: with two effects and one ribbon an
        // object counts 4, and 16384 such objects just fill the limit. The cut comes before the
        // sorting, so it takes the last ones in the file and not those of the last models.
        entityCount += model ? 1 + model->Effects.size() + model->Ribbons.size() : 0;
        if (entityCount > MaxEntities)
        {
            LogSys("the map has too many objects with effects; %zu are shown", chosen.size());
            break;
        }
        if (model)
        {
            chosen.push_back(&object);
        }
    }
    std::ranges::stable_sort(chosen, {}, &MapObject::Model);
    return chosen;
}

void SceneObjectSet::Place(GameModel& model, const MapObject& object)
{
    qzRenderQueue& queue = model.IsSeenThrough() ? TransparentQueue : SolidQueue;
    Instances.push_back(std::make_unique<ModelInstance>(model, Stage, queue));
    qzNode& node = Instances.back()->GetNode();
    node.SetScale(object.Scale);
    node.SetRotation(MakeYawPitchRoll(object.Rotation.y, object.Rotation.x, object.Rotation.z));
    node.SetPosition(object.Position);
}

void SceneObjectSet::Clear()
{
    // Instances refer to their models, and the models lie in the mesh, so they go in this order.
    Instances.clear();
    Models.clear();
    Mesh.Clear();
}
