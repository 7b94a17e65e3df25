/*
 * Fills a PracticeMesh, turns it into bytes with MakeMeshFile and checks what ReadMeshFile and
 * ReadSkeleton make of them. Some tests change the mesh before it is written, others the bytes
 * afterwards. What comes back is no plain copy: indices that make no whole triangle are dropped,
 * bone numbers out of range become 0, names change their encoding, and moving textures, sparks and
 * ribbons become curves that are sampled at a time.
 */
#include "practice/formats/MeshFile.h"
#include "Show/asset/MeshFile.h"
#include "tests/Damage.h"
#include "tests/engine/math/ExpectNear.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace QZ3D;

namespace
{
// Of everything one at least.
PracticeMesh MakeMesh()
{
    PracticeMesh mesh;
    mesh.Positions = {{0, 0, 0}, {1, -2, 0}, {1, 0, 3}, {0, 5, 1}};
    mesh.Colours = {0xFF102030, 0xFF405060, 0x80708090, 0};
    mesh.TextureCoordinates = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    mesh.Weights = {{255, 0, 0, 0}, {100, 155, 0, 0}, {0, 0, 255, 0}, {1, 2, 3, 4}};
    // 80, 81 and 255 lie past the two bones made below. With its own skeleton the mesh gets 0 for
    // all three; with one of 100 bones it keeps the 80.
    mesh.BoneIndices = {{0, 0, 0, 0}, {1, 0, 0, 0}, {80, 81, 255, 0}, {0, 1, 0, 1}};
    mesh.Indices = {0, 1, 2, 1, 3, 2, 0, 1}; // the last two belong to no triangle
    mesh.Textures = {"Bark.dds", "\xC1\xD6.dds"};
    mesh.Subsets.resize(3);
    mesh.Subsets[0] = {.BlendMode = PracticeMesh::Blend::AlphaTest, .CullMode = PracticeMesh::Cull::None, .Texture = 1};
    mesh.Subsets[1] = {.Moves = PracticeMesh::Animation::Scroll, .AnimationX = 1, .AnimationY = -2, .Duration = 500};
    // Texture 2 is one past the two names in the list, so this subset has to come back with no
    // texture.
    mesh.Subsets[2] = {
        .Texture = 2, .Moves = PracticeMesh::Animation::Sheet, .AnimationX = 4, .AnimationY = 2, .Duration = 800};
    mesh.Bones.resize(2);
    // Bone 1 gets no keys of its own, so its pose shows whether it moves along with its parent.
    mesh.Bones[1].Parent = 0;
    mesh.Bones[1].Bind = ComposeMatrix({.Translation = {0, -2, 0}});
    // The two actions share the middle key: the first runs from 0 to 4800 while x goes from 0 to
    // 1, the second from 4800 to 9600 while x goes from 1 to 2.
    mesh.Bones[0].Tracks = {{0, 1}, {1, 2}};
    mesh.Bones[0].KeyTimes = {0, 4800, 9600};
    for (float x : {0.0f, 1.0f, 2.0f})
    {
        mesh.Bones[0].KeyMatrices.push_back(ComposeMatrix({.Translation = {x, 0, 0}}));
    }
    PracticeMesh::Particles& sparks = mesh.Emitters.emplace_back();
    float value = 0;
    // The curves start with 1 to 8 in this order and fall to 0 at time 1000. As no two start
    // alike, the reading test notices when two of them change places.
    for (PracticeMesh::Curve<float>* curve : {&sparks.Speed, &sparks.SpeedSpread, &sparks.Arc, &sparks.Gravity,
                                              &sparks.Life, &sparks.Rate, &sparks.Width, &sparks.Depth})
    {
        *curve = {{0, 1000}, {++value, 0}};
    }
    sparks.Emission = {{0}, {7}};
    sparks.Colours = {0xFF336699, 0, 0};
    sparks.Sizes = {1, 2, 3};
    sparks.MiddleTime = 0.5f;
    sparks.Damping = 0.25f;
    sparks.EmitterOffset = {4, 5, 6};
    sparks.FrameColumns = 2;
    sparks.FrameRows = 3;
    sparks.Texture = "Spark.dds";
    sparks.FromArc = sparks.Streaks = true;
    sparks.Bone = -1;
    PracticeMesh::Ribbon& streak = mesh.Ribbons.emplace_back();
    streak.SectionLength = 0.5f;
    streak.SectionCount = 8;
    streak.Bone = 1;
    streak.Origin = {1, 2, 3};
    streak.Edge = {0, 0, 1};
    streak.UpperWidth = 4;
    streak.LowerWidth = 5;
    // One action has a single key, one has none, and one has two keys with something to blend
    // between.
    streak.Actions = {{{0, 0xFF0000, 1}}, {}, {{0, 0x3366FF, 0.5f}, {4800, 0x3366FF, 1}}};
    streak.Texture = "Streak.dds";
    streak.BlendMode = PracticeMesh::Blend::Add;
    return mesh;
}

TEST(MeshFileTest, HoldsWhatWasWritten)
{
    const PracticeMesh mesh = MakeMesh();
    const std::string bytes = MakeMeshFile(mesh);
    std::optional<MeshFile> file = ReadMeshFile(AsBytes(bytes));
    ASSERT_TRUE(file);
    ASSERT_EQ(file->Vertices.size(), 4u);
    for (size_t i = 0; i < 4; ++i)
    {
        EXPECT_EQ(file->Vertices[i].Position, mesh.Positions[i]);
        EXPECT_EQ(file->Vertices[i].Colour, mesh.Colours[i]);
        EXPECT_EQ(file->Vertices[i].Coordinates, mesh.TextureCoordinates[i]);
        EXPECT_EQ(file->Vertices[i].Weights, mesh.Weights[i]);
    }
    // Vertex 1 names bone 1, which exists, and keeps it. Vertex 2 names three that do not.
    EXPECT_EQ(file->Vertices[1].Bones, mesh.BoneIndices[1]);
    EXPECT_EQ(file->Vertices[2].Bones, (std::array<uint8_t, 4>{})) << "there are two bones";
    EXPECT_EQ(file->Indices, (std::vector<uint16_t>{0, 1, 2, 1, 3, 2}));
    // The corners are the least and greatest of each coordinate over the four positions: x from 0
    // to 1, y from -2 to 5, z from 0 to 3.
    EXPECT_EQ(file->Box, (qzBoundingBox{{0, -2, 0}, {1, 5, 3}}));
    EXPECT_EQ(file->Textures, (std::vector<std::string>{"Bark.dds", "林.dds"}));

    ASSERT_EQ(file->Subsets.size(), 3u);
    EXPECT_EQ(file->Subsets[0].Blend, ModelBlend::AlphaTest);
    EXPECT_EQ(file->Subsets[0].CullMode, gfxCull::None);
    EXPECT_EQ(file->Subsets[0].Texture, 1u);
    // A texture that stands still has no offset at all, which is not the same as an offset of
    // zero.
    EXPECT_EQ(file->Subsets[0].TextureOffsets.Sample(100), std::nullopt);
    // The scroll goes by 1 and -2 in 500, so at 250 it is half-way, at 0.5 and -1. The second
    // number of the file ends up in z.
    EXPECT_EQ(file->Subsets[1].TextureOffsets.Sample(250), glm::vec3(0.5f, 0, -1));
    EXPECT_EQ(file->Subsets[2].Texture, MeshFile::NoTexture);
    // A sheet of 4 by 2 cells in 800 gives each cell 100. Time 100 is cell 1, a quarter to the
    // right; time 500 is cell 5, which is column 1 of row 1, so 0.25 and 0.5. At 799 the offset is
    // that of the first cell again.
    EXPECT_EQ(file->Subsets[2].TextureOffsets.Sample(100), glm::vec3(0.25f, 0, 0));
    EXPECT_EQ(file->Subsets[2].TextureOffsets.Sample(500), glm::vec3(0.25f, 0, 0.5f));
    EXPECT_EQ(file->Subsets[2].TextureOffsets.Sample(799), glm::vec3(0, 0, 0));

    ASSERT_TRUE(file->Skeleton);
    EXPECT_EQ(file->Skeleton->GetAnimationCount(), 2u);
    std::array<qzBoneMatrix, 2> pose;
    // 2400 is half-way between the keys at 0 and 4800, so x is 0.5, which stands in the fourth
    // number of the first row. Bone 1 has it from its parent.
    file->Skeleton->Pose({0, 2400}, glm::mat3(1.0f), pose);
    EXPECT_EQ(pose[0].Rows[0], glm::vec4(1, 0, 0, 0.5f));
    EXPECT_EQ(pose[1].Rows[0], glm::vec4(1, 0, 0, 0.5f));

    ASSERT_EQ(file->Emitters.size(), 1u);
    const auto& [settings, texture, blend, bone] = file->Emitters[0];
    float expected = 0;
    // Must list the curves in the order in which MakeMesh numbers them, because the expected value
    // just counts up.
    for (const qzKeyTrack<float>* curve : {&settings.Speed, &settings.SpeedSpread, &settings.Arc, &settings.Gravity,
                                           &settings.Life, &settings.Rate, &settings.Width, &settings.Depth})
    {
        EXPECT_EQ(curve->Sample(0), ++expected);
    }
    EXPECT_EQ(settings.Emission.Sample(0), 7u);
    // The bytes are divided by 255: 0x33 is 51, so 0.2, then 0x66 gives 0.4 and 0x99 gives 0.6.
    // Alpha comes last here, though it is the highest byte in the file's number.
    EXPECT_EQ(settings.Colours[0], glm::vec4(0.2f, 0.4f, 0.6f, 1.0f));
    EXPECT_EQ(settings.Sizes, (std::array<float, 3>{1, 2, 3}));
    EXPECT_EQ(settings.MiddleTime, 0.5f);
    EXPECT_EQ(settings.Damping, 0.25f);
    EXPECT_EQ(settings.EmitterOffset, glm::vec3(4, 5, 6));
    EXPECT_EQ(settings.FrameColumns, 2);
    EXPECT_EQ(settings.FrameRows, 3);
    EXPECT_TRUE(settings.Streaks);
    EXPECT_EQ(settings.Emitter, qzEmitter::Arc);
    EXPECT_EQ(texture, "Spark.dds");
    // MakeMesh leaves the blend mode of the sparks alone, so this is what the default reads as.
    EXPECT_EQ(blend, ModelBlend::AddByAlpha);
    EXPECT_EQ(bone, NoBone);

    ASSERT_EQ(file->Ribbons.size(), 1u);
    const MeshFile::Ribbon& streak = file->Ribbons[0];
    EXPECT_EQ(streak.Settings.SectionLength, 0.5f);
    EXPECT_EQ(streak.Settings.SectionCount, 8u);
    EXPECT_EQ(streak.Settings.Origin, glm::vec3(1, 2, 3));
    EXPECT_EQ(streak.Settings.Edge, glm::vec3(0, 0, 1));
    EXPECT_EQ(streak.Settings.UpperWidth, 4);
    EXPECT_EQ(streak.Settings.LowerWidth, 5);
    ASSERT_EQ(streak.Settings.Animations.size(), 3u);
    EXPECT_EQ(streak.Settings.Animations[0].Colours.Sample(0), glm::vec3(1, 0, 0));
    // An action without keys keeps its place in the list, so the numbers of the later actions
    // still fit, but there is nothing to sample.
    EXPECT_EQ(streak.Settings.Animations[1].Opacities.Sample(0), std::nullopt);
    EXPECT_EQ(streak.Settings.Animations[2].Colours.Sample(0), glm::vec3(0.2f, 0.4f, 1));
    // Half-way from 0.5 at time 0 to 1 at time 4800.
    EXPECT_EQ(streak.Settings.Animations[2].Opacities.Sample(2400), 0.75f);
    EXPECT_EQ(streak.Texture, "Streak.dds");
    EXPECT_EQ(streak.Blend, ModelBlend::Add);
    EXPECT_EQ(streak.Bone, 1u);
}

TEST(MeshFileTest, TakesTheSkeletonOfAnotherFile)
{
    PracticeMesh animations;
    // 100 bones are more than the shader's 81, so the limit met below is that of the shader and
    // not that of the skeleton.
    animations.Bones.resize(100);
    const std::shared_ptr<const qzSkeleton> skeleton = ReadSkeleton(AsBytes(MakeMeshFile(animations)));
    ASSERT_TRUE(skeleton);
    std::string part = MakeMeshFile(MakeMesh());
    for (int body = 0; body < 2; ++body)
    {
        std::optional<MeshFile> file = ReadMeshFile(AsBytes(part), skeleton);
        // Comes after the read, so the first round sees a part with two bones of its own and the
        // second one with the damaged number. The skeleton handed in has to win in both.
        part.replace(52, 4, "\xFF\xFF\xFF\xFF"); // it says that it has bones, but not which
        ASSERT_TRUE(file);
        EXPECT_EQ(file->Skeleton, skeleton);
        EXPECT_EQ(file->Vertices[2].Bones, (std::array<uint8_t, 4>{80, 0, 0, 0})); // the shader has 81
    }
    // With no skeleton handed in, the same bytes still give a mesh, just one without bones.
    const std::optional<MeshFile> alone = ReadMeshFile(AsBytes(part));
    ASSERT_TRUE(alone) << "it lies on the ground";
    EXPECT_FALSE(alone->Skeleton);
}

TEST(MeshFileTest, NeedsNeitherColoursNorBones)
{
    PracticeMesh mesh;
    mesh.Positions = {{0, 0, 0}};
    mesh.TextureCoordinates = {{0, 0}};
    std::optional<MeshFile> file = ReadMeshFile(AsBytes(MakeMeshFile(mesh)));
    ASSERT_TRUE(file);
    // Without colours a vertex is opaque white, and without weights it hangs on its first bone
    // entirely, so the four weights still add up to 255.
    EXPECT_EQ(file->Vertices[0].Colour, 0xFFFFFFFF);
    EXPECT_EQ(file->Vertices[0].Weights, (std::array<uint8_t, 4>{255, 0, 0, 0}));
    EXPECT_FALSE(file->Skeleton);
}

TEST(MeshFileTest, ShowsTheEffectsOfWhatHasNoTextureCoordinates)
{
    PracticeMesh mesh = MakeMesh();
    mesh.TextureCoordinates.clear();
    std::optional<MeshFile> file = ReadMeshFile(AsBytes(MakeMeshFile(mesh)));
    ASSERT_TRUE(file);
    // Vertices cannot be shown without texture coordinates and are dropped with their indices, but
    // that must not take the skeleton, sparks and ribbons along.
    EXPECT_TRUE(file->Vertices.empty() && file->Indices.empty());
    EXPECT_TRUE(file->Skeleton);
    EXPECT_EQ(file->Emitters.size(), 1u);
    EXPECT_EQ(file->Ribbons.size(), 1u);
}

// A figure stands in the same way in all actions that nobody has made for it.
TEST(MeshFileTest, ActionsMayShareTheirKeys)
{
    // The file holds 1000 keys, yet 500 actions that each had their own copy would come to about
    // 500000.
    constexpr uint32_t keyCount = 1000, actionCount = 500;
    PracticeMesh mesh;
    PracticeMesh::Bone& bone = mesh.Bones.emplace_back();
    for (uint32_t key = 0; key < keyCount; ++key)
    {
        // Key number, time and x are the same number, so a pose at time 99 must have x at 99,
        // whichever action it is taken from.
        bone.KeyTimes.push_back(key);
        bone.KeyMatrices.push_back(ComposeMatrix({.Translation = {key, 0, 0}}));
    }
    bone.Tracks.assign(actionCount, {0, keyCount - 1});
    // The last action ends early on the same keys, which shows that sharing does not give all
    // actions one length.
    bone.Tracks.back() = {0, 100};
    const std::shared_ptr<const qzSkeleton> skeleton = ReadSkeleton(AsBytes(MakeMeshFile(mesh)));
    ASSERT_TRUE(skeleton);
    EXPECT_EQ(skeleton->GetAnimationCount(), actionCount);
    for (const auto& [action, length] :
         {std::pair(0u, keyCount - 1), {actionCount - 2, keyCount - 1}, {actionCount - 1, 100u}})
    {
        EXPECT_EQ(skeleton->GetLength(action), length);
        std::array<qzBoneMatrix, 1> pose;
        skeleton->Pose({action, 99}, glm::mat3(1.0f), pose);
        EXPECT_EQ(pose[0].Rows[0].w, 99) << action;
    }
}

TEST(MeshFileTest, RefusesWhatIsDamaged)
{
    PracticeMesh mesh = MakeMesh();
    const std::string bytes = MakeMeshFile(mesh);
    for (size_t size = 0; size + 2 < bytes.size(); ++size) // nobody needs the last two bytes
    {
        EXPECT_FALSE(ReadMeshFile(CutShort(bytes, size))) << size;
    }
    // Changed numbers may still make a readable file, so no result is checked; both readers just
    // have to come back.
    ForEachWrongNumber(bytes,
                       [](std::span<const std::byte> damaged)
                       {
                           ReadMeshFile(damaged);
                           ReadSkeleton(damaged);
                       });
    PracticeMesh onlyBones;
    onlyBones.Bones = mesh.Bones;
    const std::string animations = MakeMeshFile(onlyBones);
    // One past the last byte that is not zero. Cuts before it must be refused; the test expects
    // nothing of cuts among the zeros that follow.
    const size_t lastTable = animations.find_last_not_of('\0') + 1;
    for (size_t size = 0; size < lastTable; ++size)
    {
        EXPECT_FALSE(ReadSkeleton(CutShort(animations, size))) << size;
    }

    // Four vertices allow 0 to 3, so 4 is the first index too high. It sits in the second triangle
    // and is therefore not among the two indices that are dropped.
    mesh.Indices[4] = 4;
    EXPECT_FALSE(ReadMeshFile(AsBytes(MakeMeshFile(mesh)))) << "an index past the vertices";
    mesh = MakeMesh();
    mesh.Positions[2].y = NAN;
    EXPECT_FALSE(ReadMeshFile(AsBytes(MakeMeshFile(mesh)))) << "a vertex nowhere";
}
}
