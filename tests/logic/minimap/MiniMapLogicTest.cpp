/*
 * Checks the small map from three sides: the way from a place in the world to a point on the map
 * and back, the player's choice of what is shown, and the named places of a map with their texts.
 * The fixture begins the objects and the map anew for each test and puts the hero at (10, 20),
 * from where offsets are counted. The place texts have a manager of their own, which just the last
 * test begins.
 */
#include "core/config/ClientConfig.h"
#include "logic/minimap/MapObjGroupConfig.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/world/object/GameObjectManager.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
class MiniMapLogicTest : public testing::Test
{
protected:
    MiniMapLogicTest()
    {
        Player& player = Objects.GetMainPlayer();
        player.Set(ObjectProperty::MaxHP, 1);
        player.Set(ObjectProperty::HP, 1);
        player.SetPosition({10, 0, 20});
        Map.SetUp();
    }

    // Declared first, so that the folder stands before the managers begin.
    GameFolder Folder;
    GameObjectManager& Objects = GameObjectManager::BeginAnew();
    MiniMapLogic& Map = MiniMapLogic::BeginAnew();
};
}

// What is drawn at a point of the map stands where a click on this point leads to.
TEST_F(MiniMapLogicTest, AClickLeadsToWhomTheMapShowsThere)
{
    constexpr glm::vec2 place{18, 36};
    Objects.Obtain<NPC>(2)->SetPosition({place.x, 5, place.y});
    Objects.Obtain<Monster>(3);
    const std::vector<MiniMapObject> shown = Map.GetObjects();
    ASSERT_EQ(shown.size(), 2u);
    // The monster was made after the NPC and still comes first, so the list is ordered by kind for
    // drawing, not by age.
    EXPECT_EQ(shown[0].Type, GameObjectType::Monster) << "people lie over monsters";
    constexpr float zoom = 2;
    Map.SetZoom(zoom);
    const glm::vec2 offset = Map.GetOffset(shown[1].Place);
    // The NPC is 8 east and 16 north of the hero. At zoom 1 that is 8 * 0.90625 = 7.25 and 16 *
    // 0.90625 = 14.5, and the second turns negative because the map's y grows downwards. Zoom 2
    // gives (14.5, -29).
    EXPECT_EQ(offset, glm::vec2(7.25f, -14.5f) * zoom) << "north is above";

    const MoveSteps& steps = Objects.GetMainPlayer().GetMoveSteps();
    // The point lies exactly 52 from the middle, as far as the radius, and the rim no longer
    // counts as inside. The offset used below is about 32.4 away.
    EXPECT_FALSE(Map.WalkToPoint({0, 52}, 52)) << "on the rim";
    EXPECT_TRUE(steps.IsEmpty());
    EXPECT_TRUE(Map.WalkToPoint(offset, 52));
    ASSERT_FALSE(steps.IsEmpty());
    EXPECT_EQ(steps.GetEnd(), place);
}

TEST_F(MiniMapLogicTest, KeepsWhatThePlayerWantsToSee)
{
    using enum MiniMapLogic::Option;
    Map.SetOption(NPCs, false);
    // The choice has to outlive the manager, so it is released before it is destroyed. From then
    // on the fixture's Map refers to nothing, and the test goes on with the new one.
    Map.Release();
    MiniMapLogic::Destroy();
    MiniMapLogic& next = MiniMapLogic::BeginAnew();
    // Before SetUp a new manager shows everything asked for here; the kept choice comes with
    // SetUp.
    EXPECT_TRUE(next.GetOption(NPCs));
    next.SetUp();
    EXPECT_FALSE(next.GetOption(NPCs));
    EXPECT_TRUE(next.GetOption(Monsters));
}

TEST_F(MiniMapLogicTest, PlacesHaveTheTextsOfTheirNumbers)
{
    const std::string& folder = ClientConfig::Instance().GetLocalizationPath();
    // Object 5 has a place but no text, and object 6 a text but no place, so each half is seen
    // missing once.
    Folder.Write(folder + "Settings/Sys/Map.xml",
                 "<Config><AreaMap><Map ID='7'><MapObjGroud GroudID='2' IsOpen='1'><MapObj MapObjID='5' Pos='1.5,-2'/>"
                 "<MapObj MapObjID='6' ObjKey='Han'/></MapObjGroud></Map></AreaMap></Config>");
    Folder.Write(folder + "Text/MapText.xml", "<Text><MapObjGroud Key='2' Text='People'/>"
                                              "<MapObj Key='6' Name='Smith' Discrip='Mends'/>"
                                              "<Map MapID='7' Discrip='A village'/></Text>");
    // There is no separate set-up call, so both files must be there beforehand.
    const MapObjGroupConfig& places = MapObjGroupConfig::BeginAnew();
    const MapObjGroupConfig::Groups* groups = places.FindMapGroups(7);
    ASSERT_TRUE(groups && groups->contains(2) && places.FindMapText(7));
    const MapObjGroup& people = groups->at(2);
    EXPECT_EQ(people.Name, u"People");
    ASSERT_EQ(people.Objects.size(), 2u);
    EXPECT_EQ(people.Objects[0].Place, glm::vec2(1.5f, -2));
    // A place without a text stays in the group with an empty name.
    EXPECT_EQ(people.Objects[0].Name, u"");
    EXPECT_EQ(people.Objects[1].Name, u"Smith");
    EXPECT_EQ(*places.FindMapText(7), u"A village");
    EXPECT_FALSE(places.FindMapGroups(8) || places.FindMapText(8));
}
