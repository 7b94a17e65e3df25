/*
 * Checks route finding and line of sight on maps of 1024 by 1024 bytes, where a byte other than 0
 * blocks its cell. A test builds such a map in memory, Load writes it into the game folder and has
 * Calc read it, and the answers are compared with the same bytes: ReachAll floods them by itself,
 * and IsFree walks a way in small steps. Small rooms are drawn as letters, which MakeMap turns
 * into cells and FindOneOf into points.
 */
#include "logic/route/CRouteCalc.h"
#include "tests/GameFolder.h"
#include "tests/Lakes.h"

#include <glm/geometric.hpp>
#include <gtest/gtest.h>
#include <limits>
#include <string_view>

namespace
{
constexpr int Side = 1024; // in cells of half a unit

// Rows run against the second coordinate: 256 is the upper edge of row 0. So (-1, 10) lies in
// column (-1 + 256) * 2 = 510 and row (256 - 10) * 2 = 492.
glm::ivec2 CellAt(glm::vec2 point)
{
    return {int((point.x + 256) * 2), int((256 - point.y) * 2)};
}

size_t IndexOf(glm::ivec2 cell)
{
    return size_t(cell.y * Side + cell.x);
}

class CRouteCalcTest : public testing::Test
{
protected:
    // A failed ASSERT_TRUE leaves only this function, so the test that called it goes on.
    void Load(const std::string& cells)
    {
        Folder.Write("Map.aq", cells);
        ASSERT_TRUE(Calc.LoadBlockMap("Map.aq"));
    }

    // Whether somebody who walks there is on free ground after each of his steps.
    bool IsFree(glm::vec2 from, const std::vector<glm::vec2>& way) const
    {
        // Steps of 0.09 are well below a cell's 0.5, so several of them fall into a wall that is
        // crossed. A leg of no length is skipped before anything is divided by it.
        for (const glm::vec2& to : way)
        {
            const float length = glm::distance(from, to);
            for (float walked = 0.09f; walked < length; walked += 0.09f)
            {
                if (Calc.IsBlocked(from + (to - from) * (walked / length)))
                {
                    return false;
                }
            }
            from = to;
        }
        // The loop stops short of a leg's end, so the last point is asked for here. No way at all
        // counts as free.
        return way.empty() || !Calc.IsBlocked(from);
    }

    GameFolder Folder;
    CRouteCalc Calc;
};

// Looks at every cell that can be reached from a point.
std::vector<bool> ReachAll(const std::string& cells, glm::vec2 start)
{
    const auto isFree = [&](glm::ivec2 cell)
    { return cell.x >= 0 && cell.x < Side && cell.y >= 0 && cell.y < Side && !cells[IndexOf(cell)]; };
    std::vector<bool> reached(cells.size());
    // The start is not tested, so it must be a free cell on the map.
    std::vector<glm::ivec2> open{CellAt(start)};
    while (!open.empty())
    {
        const glm::ivec2 at = open.back();
        open.pop_back();
        if (reached[IndexOf(at)])
        {
            continue;
        }
        reached[IndexOf(at)] = true;
        for (int i = 0; i < 9; ++i)
        {
            // i = 0 gives (-1, -1), 4 the cell itself, which is dropped when its turn comes, and 5
            // gives (1, 0). A diagonal step needs both cells beside it free; in a straight one
            // these are its two ends.
            const glm::ivec2 next = at + glm::ivec2(i % 3 - 1, i / 3 - 1);
            if (isFree(next) && isFree({at.x, next.y}) && isFree({next.x, at.y}))
            {
                open.push_back(next);
            }
        }
    }
    return reached;
}

TEST_F(CRouteCalcTest, FindsAWayWhereThereIsOneAndEachStepIsFree)
{
    struct Case
    {
        int Count;
        float Largest;
    };
    const Case cases[] = {{20000, 0}, {500000, 0}, {550000, 0}, {400, 24}, {2500, 12}, {200, 80}};
    // A fixed seed gives the same maps in each run with the same library, which the counts at the
    // end lean on.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> place(-256, 256);
    int found = 0, refused = 0;
    for (const Case& c : cases)
    {
        const std::string cells = MakeLakes(random, c.Count, c.Largest);
        Load(cells);
        glm::vec2 from(0);
        while (Calc.IsBlocked(from))
        {
            from = {place(random), place(random)};
        }
        const std::vector<bool> reached = ReachAll(cells, from);
        for (int i = 0; i < 40; ++i)
        {
            const glm::vec2 to(place(random), place(random));
            const std::vector<glm::vec2> way = Calc.CalcRoute(from, to);
            EXPECT_TRUE(IsFree(from, way));
            if (!Calc.IsBlocked(to))
            {
                EXPECT_EQ(!way.empty() && way.back() == to, reached[IndexOf(CellAt(to))]);
                ++(way.empty() ? refused : found);
            }
        }
    }
    // Of the 240 goals enough must be reached and enough refused, or the comparison would have
    // tried only one of the two answers.
    EXPECT_GT(found, 30);
    EXPECT_GT(refused, 10) << found;
}

TEST_F(CRouteCalcTest, SeesAlongWallsAndNotThroughTheirCorners)
{
    std::string cells(Side * Side, '\0');
    // Row 511 is the last one and holds what is above 0 and up to 0.5; 0 itself falls into row
    // 512, which is free.
    for (size_t row = 0; row < Side / 2; ++row)
    {
        cells[row * Side + Side / 2] = 1; // from x = 0 to 0.5 where z is above 0
    }
    Load(cells);
    struct Case
    {
        glm::vec2 From, To;
        bool IsFree;
    };
    const float none = std::numeric_limits<float>::quiet_NaN(), endless = std::numeric_limits<float>::infinity();
    // Two slanted lines pass the corner at (0, 0): from (-0.2, 0.3) to (0.4, -0.3) the line is at
    // 0.1 when it meets x = 0, inside the wall, and from (-0.4, 0.3) to (0.2, -0.3) at -0.1, below
    // it. 256 is already outside, as column 1024.
    const Case cases[] = {
        {{-1, 10}, {1, 10}, false},
        {{-0.001f, 10}, {-0.001f, 20}, true},
        {{0, 10}, {0, 20}, false},
        {{0.5f, 10}, {0.5f, 20}, true},
        {{0.5f, 10}, {9, 20}, true},
        {{-9, 0}, {9, 0}, true},
        {{-9, 0.001f}, {9, 0.001f}, false},
        {{-1, 1}, {1, -1}, false}, // a corner of the wall
        {{-0.2f, 0.3f}, {0.4f, -0.3f}, false},
        {{-0.4f, 0.3f}, {0.2f, -0.3f}, true},
        {{5, 5}, {5, 5}, true},
        {{-256, 256}, {-256, -255.9f}, true},
        {{0, -10}, {256, -10}, false},
        {{0, -10}, {0, none}, false},
        {{0, -10}, {endless, -10}, false},
    };
    for (const Case& c : cases)
    {
        EXPECT_EQ(Calc.HasLineOfSight(c.From, c.To), c.IsFree) << c.To.x << ' ' << c.To.y;
        EXPECT_EQ(Calc.HasLineOfSight(c.To, c.From), c.IsFree) << c.To.x << ' ' << c.To.y;
    }
    EXPECT_TRUE(Calc.CalcRoute({0, -10}, {0, none}).empty());
    EXPECT_TRUE(Calc.CalcRoute({endless, -10}, {0, -10}).empty());
}

// Half a unit for each letter; all around is blocked.
using Picture = std::vector<std::string_view>;

std::string MakeMap(const Picture& picture)
{
    std::string cells(Side * Side, '\1');
    for (size_t row = 0; row < picture.size(); ++row)
    {
        for (size_t column = 0; column < picture[row].size(); ++column)
        {
            cells[row * Side + column] = std::string_view("#sg").find(picture[row][column]) != std::string_view::npos;
        }
    }
    return cells;
}

// Gives the middle of the first cell, row by row, that holds one of the letters: column 2 in row 1
// is (-254.75, 255.25).
std::optional<glm::vec2> FindOneOf(const Picture& picture, const char* letters)
{
    for (size_t row = 0; row < picture.size(); ++row)
    {
        if (const size_t column = picture[row].find_first_of(letters); column != std::string_view::npos)
        {
            return glm::vec2(-255.75f + float(column) / 2, 255.75f - float(row) / 2);
        }
    }
    return std::nullopt;
}

TEST_F(CRouteCalcTest, WalksThroughGapsAndUpToWalls)
{
    // From S to G, or from s to g when these are blocked. The way ends there or at E.
    const Picture ways[] = {
        {"S###....", //
         ".###....", //
         "........", //
         "####...G"},
        {"G###....", //
         ".###....", //
         "........", //
         "####...S"},
        {"..S.....", // the nearer room is the wrong one
         "..####..", //
         "######..", //
         "######.G"},
        {"S...##..", //
         "...E#g.."},
        {"....##.S", //
         "....#g.E"},
        {"S.E..#G#", // nobody can stand there
         "....####"},
        {"s#...#..", //
         "##......", //
         "##.....G"},
    };
    for (const Picture& picture : ways)
    {
        Load(MakeMap(picture));
        const glm::vec2 from = *FindOneOf(picture, "Ss"), to = *FindOneOf(picture, "Gg");
        const std::vector<glm::vec2> way = Calc.CalcRoute(from, to);
        ASSERT_FALSE(way.empty()) << picture[0];
        // Without an E the goal must be met exactly. In the fourth picture E is two cells, one
        // unit, before the blocked g.
        EXPECT_EQ(way.back(), FindOneOf(picture, "E").value_or(to)) << picture[0];
        EXPECT_TRUE(Calc.IsBlocked(from) || IsFree(from, way)) << picture[0];
    }

    const Picture noWays[] = {
        {"..##", //
         ".S##", //
         "##G.", //
         "##.."},
        {"S.##..G.", //
         "..##...."},
        {"s#####.G", //
         "######.."},
    };
    // In the first picture the rooms touch only at a corner, which lets nobody through. In the
    // last the blocked start is six cells from free ground; above, one that was two cells away
    // still had a way.
    for (const Picture& picture : noWays)
    {
        Load(MakeMap(picture));
        EXPECT_TRUE(Calc.CalcRoute(*FindOneOf(picture, "Ss"), *FindOneOf(picture, "Gg")).empty()) << picture[0];
    }
}

TEST_F(CRouteCalcTest, KeepsItsMapWhenTheNextOneIsMissingOrTooShort)
{
    Load(std::string(Side * Side, '\1'));
    // This one is all free and a byte short, so a map taken over in part would show at (0, 0), far
    // before its end.
    Folder.Write("Short.aq", std::string(Side * Side - 1, '\0'));
    EXPECT_FALSE(Calc.LoadBlockMap("Short.aq"));
    EXPECT_FALSE(Calc.LoadBlockMap("Missing.aq"));
    EXPECT_TRUE(Calc.IsBlocked({0, 0}));
}
}
