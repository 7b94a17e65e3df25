#include "practice/Scenes.h"
#include "Show/map/MapContent.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(PracticeSceneTest, NothingIsMissingInTheLoginScene)
{
    GameFolder folder;
    WriteScenes(".");
    std::optional<MapContent> map = ReadMap("Login");
    ASSERT_TRUE(map);
    for (size_t i = 0; i < map->Models.size(); ++i)
    {
        EXPECT_TRUE(map->Models[i]) << map->File.Models[i];
    }
    for (const auto& [path, texture] : map->Textures)
    {
        EXPECT_TRUE(texture.Picture) << path;
    }
    for (const TextureFile& frame : map->WaterFrames)
    {
        EXPECT_TRUE(frame.Picture);
    }
}
