#include "benchmarks/Compare.h"
#include "practice/Shaders.h"
#include "tests/Crowd.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <filesystem>

using namespace QZ3D;

namespace
{
// The same poses out of packed arrays: without a scene, and without drawing anything.
class PlainPoses
{
public:
    explicit PlainPoses(uint32_t count) : Ticks(count), Bones(count * Crowd::BoneCount)
    {
        for (uint32_t kind = 0; kind < Crowd::KindCount; ++kind)
        {
            for (uint32_t key = 0; key < Crowd::KeyCount; ++key)
            {
                for (uint32_t bone = 0; bone < Crowd::BoneCount; ++bone)
                {
                    Keys.push_back(Crowd::GetKey(kind, bone, key));
                }
            }
        }
        for (uint32_t i = 0; i < count; ++i)
        {
            Ticks[i] = i * 177;
        }
        for (uint32_t i = 0; i < Crowd::BoneCount; ++i)
        {
            Parents.push_back(Crowd::GetParent(i));
        }
    }

    void PoseAll()
    {
        for (size_t i = 0; i < Ticks.size(); ++i)
        {
            Ticks[i] += 77;
            Pose(i, Ticks[i] % ((Crowd::KeyCount - 1) * Crowd::TicksPerKey));
        }
        benchmark::ClobberMemory();
    }

private:
    void Pose(size_t character, uint32_t ticks)
    {
        size_t firstKey = character % Crowd::KindCount * Crowd::KeyCount + ticks / Crowd::TicksPerKey;
        const MatrixParts* keys = &Keys[firstKey * Crowd::BoneCount];
        const MatrixParts* nextKeys = keys + Crowd::BoneCount;
        float factor = float(ticks % Crowd::TicksPerKey) / float(Crowd::TicksPerKey);
        qzBoneMatrix* bones = &Bones[character * Crowd::BoneCount];
        for (uint32_t i = 0; i < Crowd::BoneCount; ++i)
        {
            bones[i] = ToBoneMatrix(Interpolate(keys[i], nextKeys[i], factor));
            if (Parents[i] != NoBone)
            {
                bones[i] = Multiply(bones[i], bones[Parents[i]]);
            }
        }
        for (uint32_t i = 0; i < Crowd::BoneCount; ++i)
        {
            bones[i] = Multiply(InverseBindPoses[i], bones[i]);
        }
    }

    std::vector<MatrixParts> Keys; // by kind, time, bone
    std::vector<uint32_t> Ticks, Parents;
    std::array<qzBoneMatrix, Crowd::BoneCount> InverseBindPoses;
    std::vector<qzBoneMatrix> Bones;
};

class BlindWindow : public GlWindow
{
public:
    void Present() override {}
};

template <uint32_t Count>
void DrawCrowd(benchmark::State& state)
{
    GameFolder folder;
    WriteShaders(std::filesystem::current_path());
    BlindWindow window;
    gfxRenderer* renderer = CreateRenderer(0, window, false, 0);
    {
        Crowd crowd(*renderer, Count);
        if (crowd.CountVisible() != (Count + 1) * 2 / 3)
        {
            state.SkipWithError("not two thirds are in view");
        }
        crowd.DrawFrame(); // links the programs, too
        EmptyOpenGl empty;
        for (auto _ : state)
        {
            crowd.DrawFrame();
        }
    }
    DestroyRenderer(false, false);
}

template <uint32_t Count>
void PoseCrowd(benchmark::State& state)
{
    PlainPoses poses((Count + 1) * 2 / 3);
    for (auto _ : state)
    {
        poses.PoseAll();
    }
}

const bool Registered = Compare("crowd-100", DrawCrowd<100>, PoseCrowd<100>) &&
                        Compare("crowd", DrawCrowd<500>, PoseCrowd<500>) &&
                        Compare("crowd-2000", DrawCrowd<2000>, PoseCrowd<2000>);
}
