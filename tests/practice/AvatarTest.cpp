/*
 * Writes a practice game folder and checks that the game's own loaders find all that 16 avatars
 * need. The first test walks from an avatar's look through its model list to index file, mesh and
 * texture, for each face and hair choice. The second loads the skeletons and checks their actions
 * and running speed.
 */
#include "practice/art/people/Person.h"
#include "practice/folder/Scenes.h"
#include "Show/asset/IDXResourceManager.h"
#include "Show/object/FigureModels.h"
#include "Show/object/RoleAvatarConfig.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>
#include <set>

namespace
{
// In units a second: how fast a foot goes back while it carries the body.
float MeasureRun(const QZ3D::qzSkeleton& skeleton)
{
    const uint32_t length = skeleton.GetLength(Acting::Run);
    auto findFoot = [&](uint32_t ticks)
    {
        std::vector<QZ3D::qzBoneMatrix> pose(skeleton.GetBoneCount());
        skeleton.Pose({Acting::Run, ticks}, glm::mat3(1), pose);
        // With an identity rotation, the product with (0, 0, 0, 1) picks the shift out of the
        // third row, which is the foot's position along the third axis.
        return glm::dot(pose[Bone::FootR].Rows[2], glm::vec4(0, 0, 0, 1));
    };
    // The foot is compared at an eighth and a quarter of the cycle. For a length of 800 that is
    // ticks 100 and 200, so the distance is divided by 100 ticks and scaled to a second.
    return (findFoot(length / 4) - findFoot(length / 8)) * float(QZ3D::TicksPerSecond) / (float(length) / 8);
}
}

// An avatar of which a single part is missing is not shown at all.
TEST(PracticeAvatarTest, WhateverAPlayerChoosesIsThere)
{
    GameFolder folder;
    WriteScenes(".");
    WriteServed(".");
    IDXResourceManager files;
    const RoleAvatarConfig looks;
    std::set<std::string> seen;
    for (uint32_t i = 0; i < 16; ++i)
    {
        // The number splits into two values from 1 to 4: 6 gives 2 and 3.
        const RoleAvatarConfig::Avatar* avatar = looks.FindAvatarMax({1 + i / 4, 1 + i % 4});
        ASSERT_TRUE(avatar);
        HVObjectDesc look = avatar->Look;
        auto skeleton = files.GetAvatarAnimations(look.Kind, look.SubKind);
        ASSERT_TRUE(skeleton);
        // The look is captured by reference, so each call sees the parts changed below. A failed
        // assert leaves just this lambda, and the loops go on.
        auto check = [&]
        {
            for (const FigureModel& model : ListModelFiles(look))
            {
                const std::string path = model.Folder + model.File;
                // An empty name means there is no model to check. Other paths are checked once,
                // with the skeleton of the first avatar that lists them.
                if (model.File.empty() || !seen.insert(path).second)
                {
                    continue;
                }
                const IdxFile* file = files.GetFile(path);
                ASSERT_TRUE(file && !file->Parts.empty()) << path;
                std::optional<MeshFile> mesh = ReadMeshFile(model.Folder + "Mesh/" + file->Parts[0].Mesh, skeleton);
                ASSERT_TRUE(mesh) << path;
                EXPECT_TRUE(std::filesystem::exists(model.Folder + "Texture/" + mesh->Textures.at(0))) << path;
                EXPECT_LT(model.Bone, skeleton->GetBoneCount());
            }
        };
        check();
        if (look.SubKind == 3) // a mage, in his finest robe
        {
            look.Parts[AvatarPart::Body].Id = 1;
            check();
        }
        for (uint16_t face = 1; face <= 6; ++face)
        {
            look.Parts[AvatarPart::Head].Id = face;
            for (uint16_t colour = 1; colour <= (face == 6 ? 1 : 9); ++colour) // a hood has no other colour
            {
                // The number joins face and colour: face 2 with colour 7 is 207.
                look.Parts[AvatarPart::Top].Id = uint16_t(face * 100 + colour);
                check();
            }
        }
    }
}

TEST(PracticeAvatarTest, EveryoneHasAllActionsAndRunsWithoutGliding)
{
    GameFolder folder;
    WriteScenes(".");
    IDXResourceManager files;
    for (uint32_t i = 0; i < 16; ++i)
    {
        SCOPED_TRACE(i);
        const auto skeleton = files.GetAvatarAnimations(1 + i / 4, 1 + i % 4);
        ASSERT_TRUE(skeleton);
        // The count must match before the loop below uses each action as an index.
        ASSERT_EQ(skeleton->GetAnimationCount(), Acting::Count);
        for (uint32_t action = 0; action < Acting::Count; ++action)
        {
            EXPECT_GT(skeleton->GetLength(action), 0u) << action;
        }
        EXPECT_NEAR(MeasureRun(*skeleton), 4.5f, 0.2f); // all run equally fast
    }
}
