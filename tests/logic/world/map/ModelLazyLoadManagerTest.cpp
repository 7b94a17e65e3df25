/*
 * Creates three objects whose model file does not exist yet and checks that they show the sack
 * until it does. Once the file is written, one update of the downloads has to change every one of
 * them, which is read from the height of their bounding boxes.
 */
#include "logic/world/map/ModelLazyLoadManager.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"

TEST_F(WorldTest, AllWhoseModelHasArrivedAppearWithIt)
{
    StartView(0, 0);
    const QZ3D::qzBoundingBox sack({-1, 0, -1}, {1, 1, 1}), boar({-1, 0, -1}, {1, 3, 1});
    const auto write = [](const char* name, const QZ3D::qzBoundingBox& box)
    { BoxFigures::WriteMonster(name, BoxFigures::MakeBox(box.Min, box.Max, 0xFF808080)); };
    // Has to be there before the objects are created: its height of 1 is what they show first,
    // against 3 for the boar.
    write("monster_ceshi_0001_00", sack);
    ModelLazyLoadManager::Instance().SetUp();
    std::array<HVObjectPtr, 3> boars;
    const auto haveHeight = [&](float height)
    {
        return std::ranges::all_of(boars, [=](const HVObjectPtr& object)
                                   { return object->GetRoot()->GetEntity().GetBoundingBox().Max.y == height; });
    };
    for (uint32_t i = 0; i < boars.size(); ++i)
    {
        boars[i] = View().CreateObject(i + 1);
        boars[i]->Create(BoxFigures::MakeMonster("boar.idx"));
    }
    EXPECT_TRUE(haveHeight(sack.Max.y));
    write("boar", boar);
    ResourceDownloadManager::Instance().Update();
    EXPECT_TRUE(haveHeight(boar.Max.y));
    ModelLazyLoadManager::Destroy();
    ResourceDownloadManager::Destroy();
}
