#pragma once

#include "engine/scene/gfxMeshInstance.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Show/asset/EffFile.h"
#include "Show/asset/GameModel.h"
#include "Show/asset/IdxFile.h"

#include <future>
#include <list>
#include <map>
#include <unordered_map>

// A mesh file that figures are put together from.
struct IDXResource
{
    std::shared_ptr<const QZ3D::qzSkeleton> Skeleton; // null for none
    size_t BoneCount;                                 // that a pose needs for its skin
    std::unique_ptr<GameModel> Model;                 // null without a device

    // A skin with more bones than the pose would take those of another figure.
    bool CanTakePose(const QZ3D::qzSkeleton* skeleton) const
    {
        return BoneCount <= (skeleton ? skeleton->GetBoneCount() : 0);
    }
};

// The files of figures and effects. Each is read once and stays for the rest of the game, since all who look alike
// share it. What was missing or damaged is logged, and looked for again the next time. Logic thread only.
class IDXResourceManager final : public Singleton<IDXResourceManager>
{
public:
    // From now on models can be shown. The mesh takes the geometry of their effects.
    void StartShowing(QZ3D::gfxMesh& effectMesh) { EffectMesh = &effectMesh; }

    // Null for a missing or damaged file.
    const IdxFile* GetFile(const std::string& path);
    // Whether somebody has shown it already.
    bool HasFile(const std::string& path) const { return ModelFiles.contains(path); }
    const EffFile* GetEffect(const std::string& name); // in the folder of effects
    // The skeleton, if there is one, is that of the figure which it belongs to; see ReadMeshFile().
    IDXResource* GetResource(const std::string& path, const std::string& textureFolder,
                             std::shared_ptr<const QZ3D::qzSkeleton> skeleton = nullptr);
    // How figures of that kind and sub-kind move, both from 1 to 4.
    std::shared_ptr<const QZ3D::qzSkeleton> GetAvatarAnimations(uint32_t kind, uint32_t subKind);

    // Once in a frame, after it is drawn: new models get their coarser nets, as soon as these are made.
    void CoarsenNewModels();

    // What is far away fades into the colour of the map.
    void SetFogColour(D3DCOLOR colour);

private:
    template <typename File>
    using FileMap = std::unordered_map<std::string, File>;
    template <typename File>
    static const File* Find(FileMap<File>& files, const std::string& path,
                            std::optional<File> (*read)(std::span<const std::byte>));
    std::unique_ptr<GameModel> MakeModel(const MeshFile& file, const std::string& textureFolder);
    QZ3D::gfxMeshInstance& FindRoom(size_t vertexCount, size_t indexCount);

    // Its nets are made while the game goes on.
    struct NewModel
    {
        GameModel& Model;
        std::future<std::vector<CoarserNet>> Nets;
    };

    QZ3D::gfxMesh* EffectMesh = nullptr;
    D3DCOLOR FogColour = 0;
    std::vector<std::unique_ptr<QZ3D::gfxMeshInstance>> Meshes; // the last one takes new models
    std::list<NewModel> NewModels;
    FileMap<IdxFile> ModelFiles;
    FileMap<EffFile> EffectFiles;
    // By path and skeleton: clothes on the ground do not have that of the hero who wears them.
    std::map<std::pair<std::string, const QZ3D::qzSkeleton*>, IDXResource> Resources;
    std::map<std::pair<uint32_t, uint32_t>, std::shared_ptr<const QZ3D::qzSkeleton>> AvatarAnimations;
};
