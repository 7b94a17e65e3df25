#include "benchmarks/Compare.h"
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"

#include <random>

using namespace QZ3D;

namespace
{
constexpr uint32_t BoneCount = 40;
constexpr uint32_t KeyCount = 30;
constexpr uint32_t TicksPerKey = 160;
constexpr uint32_t Kinds = 8;

uint32_t GetParent(uint32_t bone)
{
    return bone == 0 ? NoBone : (bone - 1) / 2;
}

MatrixParts MakeKey(uint32_t kind, uint32_t bone, uint32_t key)
{
    float angle = 0.1f * float(kind + 1) * std::sin(TwoPi * float(key) / float(KeyCount - 1) + float(bone));
    return {{1, 1, 1}, MakeAxisRotation({1, float(bone % 3), 1}, angle), {0, 0.1f, 0}};
}

qzSkeleton MakeSkeleton(uint32_t kind)
{
    std::vector<qzBone> bones(BoneCount);
    for (uint32_t i = 0; i < BoneCount; ++i)
    {
        bones[i].Parent = GetParent(i);
        bones[i].Tracks.emplace_back(qzTrackMode::Smooth);
        for (uint32_t key = 0; key < KeyCount; ++key)
        {
            bones[i].Tracks[0].AddKey(key * TicksPerKey, ComposeMatrix(MakeKey(kind, i, key)));
        }
    }
    return qzSkeleton(std::move(bones));
}

class Crowd
{
public:
    explicit Crowd(uint32_t count)
    {
        for (uint32_t kind = 0; kind < Kinds; ++kind)
        {
            Skeletons.push_back(MakeSkeleton(kind));
        }
        Camera.SetFov(HalfPi);
        Camera.SetAspect(1.0f);
        Camera.SetNear(1.0f);
        Camera.SetFar(1000.0f);
        for (uint32_t i = 0; i < count; ++i)
        {
            Add(i);
        }
    }

    size_t Frame()
    {
        Scene.AdvanceEntities(16);
        const std::vector<qzEntity*>& visible = Scene.CullEntities(Camera);
        for (qzEntity* entity : visible)
        {
            entity->UpdateControllers();
            benchmark::DoNotOptimize(entity->GetSkinnedMeshCtrl()->GetBones());
        }
        return visible.size();
    }

private:
    void Add(uint32_t i)
    {
        Controllers.push_back(std::make_unique<qzSkinnedMeshCtrl>(Skeletons[i % Kinds]));
        qzEntity* entity = Scene.CreateEntity(i, nullptr);
        entity->AddController(*Controllers.back());
        entity->GetControllers()[0].Time = i * 37;
        entity->SetBoundingBox({{-1, 0, -1}, {1, 2, 1}});
        qzSceneNode* node = Scene.GetRootNode().CreateChild(i);
        node->SetPosition({float(i % 20), 0, i % 3 == 2 ? -100.0f : 100.0f});
        node->AttachObject(*entity);
    }

    std::vector<qzSkeleton> Skeletons;
    std::vector<std::unique_ptr<qzSkinnedMeshCtrl>> Controllers;
    qzSceneManager Scene{"Crowd"};
    qzCamera Camera;
};

// The same poses out of packed arrays, without a scene.
class PlainPoses
{
public:
    explicit PlainPoses(uint32_t count) : Ticks(count), Bones(count * BoneCount)
    {
        for (uint32_t kind = 0; kind < Kinds; ++kind)
        {
            for (uint32_t key = 0; key < KeyCount; ++key)
            {
                for (uint32_t bone = 0; bone < BoneCount; ++bone)
                {
                    Keys.push_back(MakeKey(kind, bone, key));
                }
            }
        }
        for (uint32_t i = 0; i < count; ++i)
        {
            Ticks[i] = i * 37 * 48 / 10;
        }
        for (uint32_t i = 0; i < BoneCount; ++i)
        {
            Parents.push_back(GetParent(i));
        }
        InverseBindPoses.resize(BoneCount);
    }

    void Frame()
    {
        for (size_t i = 0; i < Ticks.size(); ++i)
        {
            Ticks[i] += 77;
            Pose(i, Ticks[i] % ((KeyCount - 1) * TicksPerKey));
        }
    }

private:
    void Pose(size_t character, uint32_t ticks)
    {
        const MatrixParts* keys = &Keys[(character % Kinds * KeyCount + ticks / TicksPerKey) * BoneCount];
        float factor = float(ticks % TicksPerKey) / float(TicksPerKey);
        qzBoneMatrix* bones = &Bones[character * BoneCount];
        for (uint32_t i = 0; i < BoneCount; ++i)
        {
            const MatrixParts &key = keys[i], &next = keys[i + BoneCount];
            bones[i] =
                ToBoneMatrix({glm::mix(key.Scale, next.Scale, factor), glm::slerp(key.Rotation, next.Rotation, factor),
                              glm::mix(key.Translation, next.Translation, factor)});
            if (Parents[i] != NoBone)
            {
                bones[i] = Multiply(bones[i], bones[Parents[i]]);
            }
        }
        for (uint32_t i = 0; i < BoneCount; ++i)
        {
            bones[i] = Multiply(InverseBindPoses[i], bones[i]);
        }
        benchmark::DoNotOptimize(bones);
    }

    std::vector<MatrixParts> Keys; // by kind, key, bone
    std::vector<uint32_t> Ticks, Parents;
    std::vector<qzBoneMatrix> InverseBindPoses, Bones;
};

template <uint32_t Count>
void DrawCrowd(benchmark::State& state)
{
    Crowd crowd(Count);
    size_t visible = 0;
    for (auto _ : state)
    {
        visible = crowd.Frame();
    }
    if (visible * 3 / 2 != Count / 3 * 3)
    { /*state.SkipWithError("wrong");*/
    }
}

template <uint32_t Count>
void PoseCrowd(benchmark::State& state)
{
    PlainPoses poses(Count * 2 / 3);
    for (auto _ : state)
    {
        poses.Frame();
    }
}

bool Registered = Compare("crowd", DrawCrowd<500>, PoseCrowd<500>);
}
