/*
 * Checks for three maps that the block map written for them agrees with the places and people of
 * the practice. A table of maps feeds the fixture by index; the fixture writes the scenes, loads
 * the block map and looks for routes from the arrival. One test takes the named places and the
 * people's ways, the other samples the ground within reach.
 */
#include "logic/route/CRouteCalc.h"
#include "practice/folder/Scenes.h"
#include "practice/land/CavePlaces.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/People.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
struct Map
{
    std::string Name;
    // A plain function pointer, so the lambda given for the cave must capture nothing.
    std::vector<std::unique_ptr<PracticeFigure>> (*MakePeople)();
    glm::vec2 Arrival, ReachLow, ReachHigh;
    std::vector<glm::vec2> Open, Blocked;
};
// The name is also the folder and file name of the block map and the ending of the test's name, so
// it has to fit these uses.
const Map Maps[] = {{"Meadow",
                     MakeMeadowPeople,
                     MeadowPlaces::Arrival,
                     MeadowPlaces::ReachLow,
                     MeadowPlaces::ReachHigh,
                     {MeadowPlaces::Cave, MeadowPlaces::CaveMouth, MeadowPlaces::Pier, MeadowPlaces::Tower,
                      MeadowPlaces::Boat, MeadowPlaces::Landing},
                     {{-18, -16}, {-22.5f, 12}}}, // the pond, and the wall
                    {"Shore",
                     MakeShorePeople,
                     ShorePlaces::Arrival,
                     ShorePlaces::ReachLow,
                     ShorePlaces::ReachHigh,
                     {ShorePlaces::Pier, ShorePlaces::Headland, ShorePlaces::Boat},
                     {{0, 22}, {-8.5f, 6.1f}}}, // the lake, and the hut's wall
                    {"Cave",
                     [] { return MakeCaveWolves(); },
                     CavePlaces::Arrival,
                     CavePlaces::ReachLow,
                     CavePlaces::ReachHigh,
                     {CavePlaces::WayOut},
                     {{-15, 9}, {20, 0}}}}; // its walls
}

class PracticePlacesTest : public testing::TestWithParam<size_t>
{
protected:
    PracticePlacesTest()
    {
        WriteScenes(".");
        WriteServed(".");
        Ways.emplace();
        // ASSERT_TRUE cannot be used in a constructor, so a failed load is noted and the test goes
        // on.
        EXPECT_TRUE(Ways->LoadBlockMap("./Mod/Scene/" + Place.Name + "/" + Place.Name + ".aq"));
    }

    void ExpectReachable(const glm::vec2& place)
    {
        std::vector<glm::vec2> way = Ways->CalcRoute(Place.Arrival, place);
        // A route that ends short of the place fails just as an empty one does.
        EXPECT_TRUE(!way.empty() && way.back() == place) << place.x << ", " << place.y;
    }

    // The members are set up in this order before the constructor's body runs, and Ways is
    // destroyed before the folder it was read from.
    const Map& Place = Maps[GetParam()];
    GameFolder Folder;
    std::optional<CRouteCalc> Ways; // reads what is in the folder
};
INSTANTIATE_TEST_SUITE_P(, PracticePlacesTest, testing::Range<size_t>(0, std::size(Maps)),
                         [](const auto& info) { return Maps[info.param].Name; });

TEST_P(PracticePlacesTest, EveryoneCanBeReachedAndWalksThroughNothing)
{
    std::ranges::for_each(Place.Open, [this](const glm::vec2& place) { ExpectReachable(place); });
    for (const std::unique_ptr<PracticeFigure>& figure : Place.MakePeople())
    {
        glm::vec2 place = figure->GetGoal();
        ExpectReachable(place);
        for (const glm::vec2& next : figure->Way) // the server moves them, and looks for no way
        {
            EXPECT_TRUE(Ways->HasLineOfSight(place, next)) << figure->Id;
            // The next leg starts here; the first one started at the figure's goal.
            place = next;
        }
    }
    for (const glm::vec2& place : Place.Blocked)
    {
        EXPECT_TRUE(Ways->IsBlocked(place)) << place.x << ", " << place.y;
    }
}

TEST_P(PracticePlacesTest, WhereNobodyGetsIsBlocked)
{
    for (float x = Place.ReachLow.x; x < Place.ReachHigh.x; x += 0.5f)
    {
        for (float z = Place.ReachLow.y; z < Place.ReachHigh.y; z += 0.5f)
        {
            // Samples lie in the middle of squares 0.5 wide: from a low edge of 10 they are 10.25,
            // 10.75 and so on, not on the edge itself.
            const glm::vec2 place(x + 0.25f, z + 0.25f);
            if (!Ways->IsBlocked(place))
            {
                ExpectReachable(place);
            }
        }
    }
}
