/*
 * Reads four written scenes back by name and checks that their models and pictures are there and
 * that the hills around them touch the ground.
 */
#include "practice/folder/Scenes.h"
#include "Show/map/MapContent.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

class PracticeSceneTest : public testing::TestWithParam<const char*>
{
};
INSTANTIATE_TEST_SUITE_P(, PracticeSceneTest, testing::Values("Login", "Meadow", "Shore", "Cave"));

TEST_P(PracticeSceneTest, NothingIsMissing)
{
    GameFolder folder;
    WriteScenes(".");
    WriteServed(".");
    std::optional<MapContent> map = ReadMap(GetParam());
    ASSERT_TRUE(map);
    for (size_t i = 0; i < map->Models.size(); ++i)
    {
        // The loaded models and the names in the file share their index.
        EXPECT_TRUE(map->Models[i]) << map->File.Models[i];
    }
    for (const auto& [path, texture] : map->Textures)
    {
        EXPECT_TRUE(texture.Picture) << path;
    }
    for (const MapObject& object : map->File.Objects)
    {
        // Other models may stand at any height.
        const bool isAround = map->File.Models[object.Model] == "Hills.msh";
        EXPECT_TRUE(!isAround || std::abs(object.Position.y) < 0.01f) << "a gap is between them and the ground";
    }
}
