/*
 * Checks that models 1 to 4 with faces 1 to 6 each have a portrait file on disk, and that numbers
 * or names of no face give an empty path instead of one that leads nowhere.
 */
#include "practice/folder/Scenes.h"
#include "tests/GameFolder.h"
#include "UILogic/window/RoleIndividualUI.h"

#include <gtest/gtest.h>

using namespace RoleIndividualUI;

TEST(RoleIndividualUITest, EveryPortraitThatCanBeChosenIsThere)
{
    GameFolder folder;
    WriteScenes(".");
    for (uint32_t model = 1; model <= 4; ++model)
    {
        for (uint8_t face = 1; face <= 6; ++face)
        {
            const std::string picture = GetPortraitTexture(model, face);
            EXPECT_TRUE(std::filesystem::is_regular_file(picture)) << picture;
        }
    }
}

TEST(RoleIndividualUITest, AFaceThatNobodyHasIsNoPicture)
{
    // Models and faces are tried below and above their ranges.
    for (const std::string& picture : {GetPortraitTexture(0, 1), GetPortraitTexture(6, 1), GetPortraitTexture(1, 0),
                                       GetPortraitTexture(1, 8), GetFaceTexture(""), GetFaceTexture(".dds")})
    {
        EXPECT_EQ(picture, "");
    }
}
