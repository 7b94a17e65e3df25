#pragma once

#include "engine/scene/animation/qzTextureAnimCtrl.h"
#include "engine/scene/gfxMeshInstance.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzEntity.h"
#include "Show/asset/CoarserNets.h"
#include "Show/asset/ModelTextureCache.h"

// The vertices of a mesh that holds models.
QZ3D::gfxVertexFormat MakeModelFormat();

// A model as the scene draws it. All who show it share it.
class GameModel
{
public:
    struct Effect
    {
        std::unique_ptr<QZ3D::qzParticleSystem> Particles;
        QZ3D::gfxMaterial Material;
        uint32_t Bone;
    };
    struct Ribbon
    {
        QZ3D::qzRibbonTrail Trail;
        QZ3D::gfxMaterial Material;
        uint32_t Bone;
    };

    // The file names of its textures follow the folder. Opaque parts fade into the fog colour. `effectMesh` takes the
    // geometry of its effects and ribbons; null for a model without them. Null, with a log line, when the mesh is full.
    static std::unique_ptr<GameModel> Create(const MeshFile& file, const std::string& textureFolder,
                                             QZ3D::gfxMeshInstance& mesh, D3DCOLOR fogColour,
                                             QZ3D::gfxMesh* effectMesh);

    // From fine to coarse.
    void AddCoarserNet(const CoarserNet& net, QZ3D::gfxMeshInstance& mesh);

    // Then its background has to be there first.
    bool IsSeenThrough() const;
    // The fog of another map.
    void SetFogColour(D3DCOLOR colour);

    QZ3D::gfxMesh* Mesh = nullptr;
    QZ3D::qzDrawRange DrawRange;
    std::vector<QZ3D::qzCoarserRange> CoarserRanges;
    QZ3D::qzBoundingBox Box;
    QZ3D::gfxMaterial Material;
    std::optional<QZ3D::gfxMaterial> Highlight; // while the mouse is over it; only some models have one
    std::vector<std::unique_ptr<QZ3D::qzTextureAnimCtrl>> TextureAnimations;
    std::shared_ptr<const QZ3D::qzSkeleton> Skeleton; // null for none
    std::vector<Effect> Effects;
    std::vector<std::unique_ptr<Ribbon>> Ribbons;

private:
    GameModel() = default;
    void AddPass(const MeshFile::Subset& subset, D3DCOLOR fogColour);
    void AddHighlight();
    void AddEffect(const MeshFile::Emitter& emitter, const std::string& textureFolder, QZ3D::gfxMesh* effectMesh);
    void AddRibbon(const MeshFile::Ribbon& ribbon, const std::string& textureFolder, QZ3D::gfxMesh& effectMesh);
    QZ3D::gfxMaterial MakeEffectMaterial(ModelBlend blend, const std::string& texture, QZ3D::gfxAddress address);

    std::vector<ModelTexture> Textures;
};
