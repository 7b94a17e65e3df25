/*
 * Checks that models and things refer to what exists. The first test goes from an index file over
 * its first part to the mesh, and from there to the textures. The second gathers the types of the
 * drop table and then holds the items and equipment against them. Both read by relative paths what
 * has just been written, so the writing has to come first.
 */
#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "practice/folder/Scenes.h"
#include "practice/folder/World.h"
#include "Show/asset/IDXResourceManager.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>
#include <set>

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
            // The Mesh and Texture folders lie in the same place and are passed over.
            if (!entry.is_regular_file())
            {
                continue;
            }
            SCOPED_TRACE(entry.path());
            const IdxFile* model = files.GetFile(entry.path());
            // The first part is used below, so a model without parts has to end the test here.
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

// What the table does not know would be a bag.
TEST(PracticeModelTest, EachThingHasItsLookOnTheGround)
{
    GameFolder folder;
    RenewWorld(".", 1);
    std::set<uint32_t> looks;
    XMLBase table;
    table.Load("GameObjects/DropObject/DropMode.xml");
    for (const XMLRow& mode : table.GetRows("mode"))
    {
        uint32_t type = 0;
        mode.Read("Type", type);
        looks.insert(type);
        std::string model;
        const std::vector<XMLRow> prefixes = mode.GetRows("Prefix");
        ASSERT_FALSE(prefixes.empty()) << type;
        // The type counts as known even if its first prefix names no model; a file is looked for
        // only if there is a name.
        if (prefixes[0].Read("ModelFile", model))
        {
            EXPECT_TRUE(std::filesystem::exists("Mod/Object/Normal/" + model)) << model;
        }
    }
    for (const char* things : {"ItemBaseAttribute", "EquipBaseAttribute"})
    {
        table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Thing/" + things + ".xml");
        for (const XMLRow& thing : table.GetRows())
        {
            uint32_t id = 0, look = 0;
            thing.Read("ID", id);
            thing.Read("DropMode", look);
            EXPECT_TRUE(looks.contains(look)) << id;
        }
    }
}
