#include "practice/folder/Scenes.h"
#include "Show/asset/IDXResourceManager.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

// Animals, villagers, mounts and things.
TEST(PracticeModelTest, NothingIsMissingInWholeModels)
{
    GameFolder folder;
    WriteScenes(".");
    WriteServed(".");
    IDXResourceManager files;
    for (const std::string place : {"Mod/Object/Normal/", "Mod/Object/Mount/"})
    {
        for (const auto& entry : std::filesystem::directory_iterator(place))
        {
            if (!entry.is_regular_file())
            {
                continue;
            }
            SCOPED_TRACE(entry.path());
            const IdxFile* model = files.GetFile(entry.path());
            ASSERT_TRUE(model && !model->Parts.empty());
            std::optional<MeshFile> mesh = ReadMeshFile(place + "Mesh/" + model->Parts[0].Mesh);
            ASSERT_TRUE(mesh && mesh->Skeleton);
            for (const std::string& texture : mesh->Textures)
            {
                EXPECT_TRUE(std::filesystem::exists(place + "Texture/" + texture)) << texture;
            }
        }
    }
}
