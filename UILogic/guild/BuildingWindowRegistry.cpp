/*
 * Keeps one window for each ordinary kind of building and one shared by the shrines, and opens the
 * one that fits a building. The position of a row in the table of layouts is also the position of
 * its window, so both must have the same length.
 */
#include "UILogic/guild/BuildingWindowRegistry.h"

using enum BuildingKind;

// A new row needs a larger Windows array too. The last numbers are optional: the row of WarDrum
// shows one stock, resource 2, in text 391365, and has no text for production.
constexpr BuildingWindow::Layout Layouts[] = {
    {Hall, "ConsortiaHall.xml", 391001, 391040},
    {QuestBoard, "ConsortiaTask.xml", 391101, 391130},
    {Embassy, "ConsortiaUnionEmbassy.xml", 391201, 391220},
    {TrainingGround, "ConsortiaElite.xml", 391301, 391320},
    {WarDrum, "ConsortiaWar.xml", 391351, 391370, 391365, 2, 1},
    {Storage, "ConsortiaStorage.xml", 391401, 391415, 391410, 0, 4},
    {Wood, "ConsortiaResDiamond.xml", 391601, 391620, 391616, 0, 1, 391615},
    {Ore, "ConsortiaResSulfur.xml", 391651, 391670, 391666, 1, 1, 391665},
    {Crystal, "ConsortiaResCrystal.xml", 391701, 391720, 391716, 2, 1, 391715},
    {Food, "ConsortiaResMercury.xml", 391751, 391770, 391766, 3, 1, 391765},
};

void BuildingWindowRegistry::SetUp()
{
    for (size_t i = 0; i < Windows.size(); ++i)
    {
        Windows[i].SetUp(Layouts[i]);
    }
    Shrine.SetUp();
}

void BuildingWindowRegistry::HideAll()
{
    std::ranges::for_each(Windows, &BuildingWindow::Hide);
    Shrine.Hide();
}

// One at a time: they have the same place.
void BuildingWindowRegistry::OpenFor(const BuildingId& building)
{
    // A kind that is neither a shrine nor in the table thus leaves every window closed.
    HideAll();
    const auto layout = std::ranges::find(Layouts, building.Kind, &BuildingWindow::Layout::Kind);
    if (IsShrine(building.Kind))
    {
        Shrine.OpenFor(building);
    }
    else if (layout != std::end(Layouts))
    {
        Windows[size_t(layout - Layouts)].OpenFor(building.Index);
    }
}
