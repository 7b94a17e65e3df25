/*
 * Writes the practice scenes into a game folder, reads back the effect files directly inside
 * Mod/Effect, and follows their models to the meshes and the textures these name.
 */
#include "platform/Files.h"
#include "practice/folder/Scenes.h"
#include "Show/asset/EffFile.h"
#include "Show/asset/MeshFile.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

// Their table is edited by hand.
TEST(PracticeEffectTest, NothingIsMissingInAnyEffect)
{
    GameFolder folder;
    WriteScenes(".");
    size_t count = 0;
    for (const auto& entry : std::filesystem::directory_iterator("Mod/Effect"))
    {
        if (entry.is_directory())
        {
            continue;
        }
        ++count;
        const std::optional<EffFile> effect = ReadEffFile(*Files::Read(entry.path().string()));
        ASSERT_TRUE(effect) << entry;
        for (const EffFile::Model& model : effect->Models)
        {
            const std::optional<MeshFile> mesh = ReadMeshFile("Mod/Effect/Mesh/" + model.Mesh);
            ASSERT_TRUE(mesh) << model.Mesh;
            EXPECT_LE(mesh->Skeleton->GetBoneCount(), QZ3D::MaxBones) << model.Mesh;
            // Emitters name textures of their own, so these join a copy of the mesh's list, and
            // one loop looks for both.
            std::vector<std::string> textures = mesh->Textures;
            for (const MeshFile::Emitter& emitter : mesh->Emitters)
            {
                textures.push_back(emitter.Texture);
            }
            for (const std::string& texture : textures)
            {
                EXPECT_TRUE(Files::Find("Mod/Effect/Texture/" + texture)) << texture;
            }
        }
    }
    // An empty folder would get through the loop without a single check.
    EXPECT_GT(count, 0u);
}
