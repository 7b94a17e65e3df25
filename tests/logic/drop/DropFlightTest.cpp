/*
 * Tosses a thing up a slope and down again, checking at each step that it does not sink into the
 * ground and at the end that it rests on its target.
 */
#include "logic/drop/DropObject.h"
#include "tests/Show/WorldTest.h"

// From the foot of a hill to its side, and down again.
TEST_F(WorldTest, AThingFliesOverHills)
{
    constexpr float slope = 0.5f;
    Write("Field.map", MakeField(40, 80, slope));
    StartView(0, 0);
    View().LoadSceneMap("Field");
    const glm::vec3 places[] = {{-10, 0, 0}, {10, 0, 2}};
    for (int way = 0; way < 2; ++way)
    {
        const glm::vec3 &from = places[way], &to = places[1 - way];
        DropObject thing(GameObjectType::DropObject, 1);
        thing.SetPosition(to);
        // Heights count from the ground: the start is 1 above the terrain there, wherever that
        // lies.
        thing.TossTo(from + glm::vec3(0, 1, 0), to);
        EXPECT_NEAR(thing.GetPosition().y, View().GetTerrainHeight(from.x, from.z) + 1, 0.01f);
        int steps = 0;
        // The step count ends the loop even if the thing does not come to rest.
        do
        {
            thing.FixedStep();
            const glm::vec3& place = thing.GetPosition();
            ASSERT_GE(place.y, View().GetTerrainHeight(place.x, place.z) - 0.01f) << steps;
        } while (thing.IsMoving() && ++steps < 1000);
        EXPECT_GT(steps, 10);
        EXPECT_LT(steps, 1000);
        EXPECT_NEAR(thing.GetPosition().y, View().GetTerrainHeight(to.x, to.z), 0.01f);
        EXPECT_EQ(thing.GetGroundPosition(), glm::vec2(to.x, to.z));
    }
}
