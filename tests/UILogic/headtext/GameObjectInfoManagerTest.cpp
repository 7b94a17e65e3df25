/*
 * Draws two players into a picture of 200 by 100 pixels and reads single pixels of the bars over
 * their heads. Place sets life and position, then See updates the heads, renders and returns one
 * colour. The players get different amounts of life, so that the colour tells whose bar lies in
 * front.
 */
#include "gui/draw/GUIRenderManager.h"
#include "gui/world/TextOutFactory.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "practice/folder/Shaders.h"
#include "Show/object/HVObject.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/PictureWindow.h"
#include "UILogic/headtext/GameObjectInfoManager.h"
#include "UILogic/headtext/HeadTextCfg.h"

namespace
{
constexpr D3DCOLOR Full = 0xFFFF0000, Empty = 0xFF424242;

// Lin and Han in an empty world, with nothing over their heads but the bars.
class GameObjectInfoManagerTest : public ObjectsTest
{
protected:
    GameObjectInfoManagerTest()
    {
        WriteShaders(".");
        Folder.AddFont("Fonts/MainFont.ttf");
        Folder.Write("config.ini", "[SYSTEM]\nSCREENWIDTH=200\nSCREENHEIGHT=100\n");
        ClientConfig::Instance().Reload();
        UI::GUIRenderManager::BeginAnew();
        TextOutFactory::BeginAnew();
        EXPECT_TRUE(GraphicsManager::BeginAnew().Init(Screen));
        Heads.SetUp();
        HeadTextCfg::Instance().SetFlag(HeadText::PlayerBar, true);
        BringPlayer(Lin);
        BringPlayer(Han);
    }
    ~GameObjectInfoManagerTest() override
    {
        Objects.ClearAll();
        Heads.Release();
        GameObjectInfoManager::Destroy();
        TextOutFactory::Destroy();
        UI::GUIRenderManager::Destroy();
        GraphicsManager::Destroy(); // before its window
    }

    // His head is in the middle of the picture or so many pixels to the right, so far from the camera.
    void Place(uint32_t player, float distance, uint32_t life, float aside = 0)
    {
        const auto& camera = GraphicsManager::Instance().GetCamera().GetCamera();
        // Half the picture is 50 pixels high, so this is the size of one pixel in the world at
        // that distance.
        const float pixel = distance * std::tan(camera.GetFov() / 2) / 50;
        GameObject& object = *Objects.FindObject(player);
        HVObject& model = *object.GetModel();
        object.Change(ObjectProperty::HP, life);
        // NameHeight is taken off so that the place of the name, not the model's own position,
        // comes to the chosen point.
        model.SetPosition(camera.GetPosition() + distance * camera.GetLook() + aside * pixel * camera.GetRight() -
                          glm::vec3(0, model.GetDesc().NameHeight, 0));
    }
    // So far from the middle of the bars.
    D3DCOLOR See(int x)
    {
        Heads.Update();
        GraphicsManager::Instance().Render(20);
        return Screen.Shown.At(100 + x, 33);
    }

    PictureWindow Screen{200, 100};
    GameObjectInfoManager& Heads = GameObjectInfoManager::BeginAnew();
};
}

TEST_F(GameObjectInfoManagerTest, BarsShowTheLifeThatIsLeftOfTheNearestInFrontOfTheCamera)
{
    const struct
    {
        float Lin, Han;
        D3DCOLOR Right;
    } cases[] = {{10, 20, Empty}, {20, 10, Full}, {10, -5, Empty}, {-5, 10, Full}};
    for (const auto& [lin, han, right] : cases)
    {
        Place(Lin, lin, 30);
        Place(Han, han, 90);
        // Both bars are filled here, so this shows just that there is one; at 20, Lin's 30 is
        // empty and Han's 90 is full.
        EXPECT_TRUE(Near(See(-30), Full)) << lin << " " << han;
        EXPECT_TRUE(Near(See(20), right)) << lin << " " << han;
    }
}

TEST_F(GameObjectInfoManagerTest, WhatIsPartlyBehindAnotherOneIsFaintUnlessThePlayerMeansIt)
{
    // Han is 40 pixels to the right: 20 lies left of his middle and on Lin's bar too, while 60 is
    // past the end of Lin's.
    constexpr int both = 20, onlyHan = 60;
    Place(Han, 20, 100, 40);
    Place(Lin, -5, 30);
    EXPECT_TRUE(Near(See(onlyHan), Full));
    Place(Lin, 10, 30);
    EXPECT_TRUE(Near(See(both), Empty));
    EXPECT_FALSE(Near(See(onlyHan), Full));
    // Han is still the farther one, 20 against 10, yet being selected brings his bar to the front
    // in full colour.
    TargetGameObjectManager::Instance().SelectTarget(Objects.FindObject(Han));
    EXPECT_TRUE(Near(See(both), Full));
    EXPECT_TRUE(Near(See(onlyHan), Full));
}
