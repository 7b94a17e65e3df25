/*
 * Checks where PlacePages puts a row of tooltip pages for a given anchor on a screen of 1024 by
 * 768. A case gives the page sizes and the anchor, and expects one common top and a left edge for
 * each page.
 */
#include "UILogic/tooltip/PlacePages.h"

#include <gtest/gtest.h>

using UI::GUIPoint;
using UI::GUIRect;

TEST(PlacePagesTest, PagesStandNextToTheirAnchorAndOnTheScreen)
{
    constexpr GUIRect screen = GUIRect::FromEdges(0, 0, 1024, 768);
    auto cell = [](float left, float top) { return GUIRect::FromEdges(left, top, left + 46, top + 46); };
    const std::vector<GUIPoint> text{{100, 50}}, three{{258, 300}, {258, 350}, {258, 200}};
    struct Case
    {
        const char* Name;
        std::vector<GUIPoint> Sizes;
        GUIRect Anchor;
        // When set, the page goes above or below the anchor's row and not beside it: 50 high over
        // a cell at 300, it gets the top 300 - 50 - 1 = 249.
        bool KeepsRowFree;
        float Top;
        std::vector<float> Lefts;
    };
    // A gap of 1 separates the pages. Left of a cell at 900, a page 258 wide starts at 900 - 1 -
    // 258 = 641 and the next at 641 - 1 - 258 = 382. Three of them take 776, so without room
    // beside the cell they start at 1024 - 776 = 248.
    const Case cases[] = {
        {"on the left, the first is the nearest", three, cell(900, 600), false, 346, {641, 382, 123}},
        {"in the upper left corner", three, cell(10, 20), false, 20, {57, 316, 575}},
        {"the second is higher", {{258, 100}, {258, 400}}, cell(900, 700), false, 368, {641, 382}},
        {"no room on either side", three, cell(500, 400), false, 49, {248, 507, 766}},
        {"nor above", three, cell(500, 300), false, 347, {248, 507, 766}},
        {"higher than the screen", {{258, 900}}, cell(500, 300), false, 0, {241}},
        {"wider than the screen", {{900, 50}, {900, 50}}, cell(500, 300), false, 249, {1, 902}},
        {"a text at the top edge", text, cell(500, 300), true, 249, {399}},
        {"a text in the corner", text, cell(20, 20), true, 67, {67}},
        {"beside a point", text, GUIRect::FromEdges(5, 5, 5, 5), true, 6, {6}},
        {"a text below the player's life", text, cell(70, 60), true, 107, {117}},
        {"over a wide row", text, GUIRect::FromEdges(10, 300, 1014, 320), true, 249, {11}},
    };
    for (const Case& each : cases)
    {
        std::vector<GUIRect> pages;
        for (GUIPoint size : each.Sizes)
        {
            // The pages start at the origin with nothing but their size, so the position checked
            // below comes from PlacePages.
            pages.push_back(GUIRect::FromEdges(0, 0, size.X, size.Y));
        }
        pages = PlacePages(pages, each.Anchor, each.KeepsRowFree, screen);
        for (size_t i = 0; i < pages.size(); ++i)
        {
            EXPECT_EQ(pages[i].GetPosition(), GUIPoint({each.Lefts[i], each.Top})) << each.Name << ", page " << i;
        }
    }
}
