/*
 * Reads model, effect, mesh and animation files and keeps the results, so that later requests get
 * the same object. Geometry goes into large shared meshes, with a new one begun when the last has
 * no room. For each new model, coarser nets are worked out aside, and CoarsenNewModels has to be
 * called from time to time to put them into the meshes. The fog colour reaches the models already
 * made as well as later ones.
 */
#include "Show/asset/IDXResourceManager.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Window.h"

#include <algorithm>

using namespace QZ3D;
using namespace std::chrono_literals;

// A failure is not remembered: the next request for the same path reads the file and logs again.
template <typename File>
const File* IDXResourceManager::Find(FileMap<File>& files, const std::string& path,
                                     std::optional<File> (*read)(std::span<const std::byte>))
{
    if (const File* known = FindMapValue(files, path))
    {
        return known;
    }
    const std::optional<std::vector<std::byte>> bytes = Files::Read(path);
    std::optional<File> file = bytes ? read(*bytes) : std::nullopt;
    if (!file)
    {
        LogSys(bytes ? "%s is damaged" : "no file %s", path.c_str());
        return nullptr;
    }
    return &files.emplace(path, std::move(*file)).first->second;
}

const IdxFile* IDXResourceManager::GetFile(const std::string& path)
{
    return Find(ModelFiles, path, ReadIdxFile);
}

const EffFile* IDXResourceManager::GetEffect(const std::string& name)
{
    return Find(EffectFiles, "./Mod/Effect/" + name, ReadEffFile);
}

// The highest bone number plus one, not how many different bones occur: a single vertex with the
// bones 0, 7, 0, 0 gives 8. A pose needs that many to serve the mesh.
static size_t CountUsedBones(const MeshFile& file)
{
    size_t count = 0;
    for (const ModelVertex& vertex : file.Vertices)
    {
        count = std::max(count, size_t(std::ranges::max(vertex.Bones)) + 1);
    }
    return file.Skeleton ? count : 0;
}

IDXResource* IDXResourceManager::GetResource(const std::string& path, const std::string& textureFolder,
                                             std::shared_ptr<const qzSkeleton> skeleton)
{
    // The same mesh with other animations is another resource, so the skeleton's address is part
    // of the key; null stands for the mesh's own. It has to be taken before the skeleton is moved
    // away below.
    const std::pair key(path, static_cast<const qzSkeleton*>(skeleton.get()));
    if (IDXResource* known = FindMapValue(Resources, key))
    {
        return known;
    }
    const std::optional<MeshFile> file = ReadMeshFile(path, std::move(skeleton));
    if (!file)
    {
        return nullptr;
    }
    // Without an effect mesh nothing is drawn, and the resource carries only the skeleton and bone
    // count. With one, a model that cannot be made is a failure.
    std::unique_ptr<GameModel> model = EffectMesh ? MakeModel(*file, textureFolder) : nullptr;
    if (EffectMesh && !model)
    {
        return nullptr;
    }
    IDXResource resource{file->Skeleton, CountUsedBones(*file), std::move(model)};
    return &Resources.emplace(key, std::move(resource)).first->second;
}

std::unique_ptr<GameModel> IDXResourceManager::MakeModel(const MeshFile& file, const std::string& textureFolder)
{
    const size_t meshCount = Meshes.size();
    gfxMeshInstance& mesh = FindRoom(file.Vertices.size(), file.Indices.size());
    std::unique_ptr<GameModel> model = GameModel::Create(file, textureFolder, mesh, FogColour, EffectMesh);
    if (model)
    {
        // The task gets its own copies of vertices and indices, because the file is gone before it
        // may end. The model is kept by reference; it stays at its address when its pointer moves
        // into the resource.
        NewModels.push_back({*model, std::async(MakeCoarserNets, file.Vertices, file.Indices)});
    }
    else if (Meshes.size() > meshCount) // too large for any, and asked for again and again
    {
        Meshes.pop_back();
    }
    return model;
}

gfxMeshInstance& IDXResourceManager::FindRoom(size_t vertexCount, size_t indexCount)
{
    constexpr uint32_t vertexCapacity = 0x20000, indexCapacity = 0x60000;
    // Only the last mesh is asked; room left in earlier ones stays unused.
    if (Meshes.empty() || !Meshes.back()->HasRoom(vertexCount, indexCount))
    {
        Meshes.push_back(std::make_unique<gfxMeshInstance>(MakeModelFormat(), vertexCapacity, indexCapacity));
    }
    return *Meshes.back();
}

void IDXResourceManager::CoarsenNewModels()
{
    for (auto added = NewModels.begin(); added != NewModels.end();)
    {
        // When the run has to be repeatable, get() below waits, so the nets do not depend on the
        // speed of threads. Otherwise unfinished ones are left for the next call. A task that was
        // deferred does not report a timeout, and get() runs it here.
        if (!GameWindow::IsRepeatable() && added->Nets.wait_for(0s) == std::future_status::timeout)
        {
            ++added;
            continue;
        }
        for (const CoarserNet& net : added->Nets.get())
        {
            added->Model.AddCoarserNet(net, FindRoom(net.Vertices.size(), net.Indices.size()));
        }
        // A future gives its result only once, so the entry has to go.
        added = NewModels.erase(added);
    }
}

std::shared_ptr<const qzSkeleton> IDXResourceManager::GetAvatarAnimations(uint32_t kind, uint32_t subKind)
{
    // A failed read leaves null in the map, so the next call tries again. Kind 1 with sub-kind 2
    // reads "Animation/01_02.ani".
    std::shared_ptr<const qzSkeleton>& animations = AvatarAnimations[{kind, subKind}];
    if (!animations)
    {
        const std::string path = AvatarModels + Format("Animation/%02u_%02u.ani", kind, subKind);
        const std::optional<std::vector<std::byte>> bytes = Files::Read(path);
        animations = bytes ? ReadSkeleton(*bytes) : nullptr;
        if (!animations)
        {
            LogSys("Error! Can't open ANI file '%s' !", path.c_str());
        }
    }
    return animations;
}

void IDXResourceManager::SetFogColour(D3DCOLOR colour)
{
    // Kept for the models that MakeModel creates later; the loop takes care of those already
    // there.
    FogColour = colour;
    for (auto& [key, resource] : Resources)
    {
        if (resource.Model)
        {
            resource.Model->SetFogColour(colour);
        }
    }
}
