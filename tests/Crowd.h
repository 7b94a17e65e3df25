/*
 * Builds a scene of animated characters that share one mesh, one material and eight skeletons. The
 * constructor makes the skeletons and the material first, because Add refers to both for every
 * character. After that DrawFrame runs the pipeline for one frame, and CountVisible asks the scene
 * what the camera would see.
 */
#pragma once

#include "engine/gfx/ShaderManager.h"
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/gfxMeshInstance.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/render/ScenePipeline.h"

#include <cmath>
#include <vector>

// Characters of eight kinds that all do something else. Two thirds of them stand in view of the camera.
class Crowd
{
public:
    static constexpr uint32_t KindCount = 8;
    static constexpr uint32_t BoneCount = 40;
    static constexpr uint32_t KeyCount = 30;
    // The last of the 30 keys lies at 29 * 160 = 4640.
    static constexpr uint32_t TicksPerKey = 160;

    // The working folder holds the game's shaders.
    Crowd(QZ3D::gfxRenderer& renderer, uint32_t count)
        : Mesh({{QZ3D::gfxElementType::Float3, QZ3D::gfxElementUsage::Position},
                {QZ3D::gfxElementType::Colour, QZ3D::gfxElementUsage::Diffuse},
                {QZ3D::gfxElementType::Colour, QZ3D::gfxElementUsage::BlendWeight},
                {QZ3D::gfxElementType::Colour, QZ3D::gfxElementUsage::BlendIndices},
                {QZ3D::gfxElementType::Float2, QZ3D::gfxElementUsage::TexCoord}},
               300, 300),
          Pipeline(renderer, Camera)
    {
        // All skeletons exist before the first Add, so the vector no longer grows once controllers
        // have been given references into it.
        for (uint32_t kind = 0; kind < KindCount; ++kind)
        {
            Skeletons.push_back(MakeSkeleton(kind));
        }
        QZ3D::gfxPass pass;
        pass.VertexShader = QZ3D::ShaderManager::Instance().LoadVertexShader("skinnedmesh.fx", "VShade");
        // Must come before Add, which looks up mData in the shader of the first pass.
        Material = QZ3D::gfxMaterial(pass);
        Camera.SetFov(QZ3D::HalfPi);
        Camera.SetAspect(1.0f);
        Camera.SetNear(1.0f);
        Camera.SetFar(1000.0f);
        for (uint32_t i = 0; i < count; ++i)
        {
            Add(i);
        }
    }

    void DrawFrame() { Pipeline.GetRenderManager().Update(16); }

    size_t CountVisible() { return Pipeline.GetScene().CullEntities(Pipeline.GetCamera()).size(); }

    // The bones form a binary tree: 1 and 2 hang on 0, 5 and 6 on 2. A parent has a smaller index
    // than its children.
    static uint32_t GetParent(uint32_t bone) { return bone == 0 ? QZ3D::NoBone : (bone - 1) / 2; }
    static QZ3D::MatrixParts GetKey(uint32_t kind, uint32_t bone, uint32_t key)
    {
        // One full sine wave over the keys, so key 29 equals key 0 and the track can repeat
        // without a jump. The kind sets the swing, from 0.1 to 0.8 radians, and the bone shifts
        // the phase.
        float angle = 0.1f * float(kind + 1) * std::sin(QZ3D::TwoPi * float(key) / float(KeyCount - 1) + float(bone));
        return {{1, 1, 1}, QZ3D::MakeAxisRotation({1, float(bone % 3), 1}, angle), {0, 0.1f, 0}};
    }

private:
    static QZ3D::qzSkeleton MakeSkeleton(uint32_t kind)
    {
        std::vector<QZ3D::qzBone> bones(BoneCount);
        for (uint32_t i = 0; i < BoneCount; ++i)
        {
            bones[i].Parent = GetParent(i);
            std::vector<QZ3D::qzTrackKey> keys;
            for (uint32_t key = 0; key < KeyCount; ++key)
            {
                keys.push_back({key * TicksPerKey, ComposeMatrix(GetKey(kind, i, key))});
            }
            bones[i].Tracks = {QZ3D::qzAnimationTrack(QZ3D::qzTrackMode::Smooth, keys)};
        }
        return QZ3D::qzSkeleton(std::move(bones));
    }

    void Add(uint32_t i)
    {
        Controllers.push_back(std::make_unique<QZ3D::qzSkinnedMeshCtrl>(Skeletons[i % KindCount]));
        QZ3D::qzEntity& entity = *Pipeline.GetScene().CreateEntity(i, Mesh.GetMesh());
        entity.Material = &Material;
        entity.SetRenderQueue(Pipeline.GetQueue("pick"));
        entity.SetBoundingBox({{-1, 0, -1}, {1, 2, 1}});
        entity.AddController(*Controllers.back());
        // Characters of the same kind start at different times: 0 and 8 share a skeleton, but
        // stand at 0 and 296.
        entity.GetControllers()[0].Time = i * 37;
        entity.AddShaderConstant(*Material.GetFirstPass()->VertexShader->GetConstant("mData"), ShaderConstants);

        QZ3D::qzSceneNode& node = *Pipeline.GetScene().GetRootNode().CreateChild(i);
        // Rows of 20 along x. Every third character goes to the other side: 5 stands at z = -100,
        // while 3 and 4 stand at 100.
        node.SetPosition({float(i % 20), 0, i % 3 == 2 ? -100.0f : 100.0f});
        node.AttachObject(entity);
    }

    QZ3D::gfxMeshInstance Mesh;
    QZ3D::gfxMaterial Material;
    std::vector<QZ3D::qzSkeleton> Skeletons;
    // Held by pointer, so that a controller keeps its address when the vector grows.
    std::vector<std::unique_ptr<QZ3D::qzSkinnedMeshCtrl>> Controllers;
    // The order of the members matters. The listener and the pipeline are built with the camera,
    // and the pipeline goes first at the end, while mesh, material and controllers still exist.
    QZ3D::qzCamera Camera;
    QZ3D::SMShaderConstListener ShaderConstants{Camera};
    QZ3D::ScenePipeline Pipeline;
};
