#include "logic/route/RouteTable.h"
#include "practice/art/animals/Animals.h"
#include "practice/art/BlockMap.h"
#include "practice/art/Cave.h"
#include "practice/art/CursorMark.h"
#include "practice/art/effects/Effects.h"
#include "practice/art/LoginScene.h"
#include "practice/art/MapPicture.h"
#include "practice/art/Meadow.h"
#include "practice/art/people/People.h"
#include "practice/art/Shore.h"
#include "practice/art/sound/Sounds.h"
#include "practice/folder/Content.h"
#include "practice/folder/Packs.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/FileWriter.h"
#include "practice/land/CavePlaces.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"

#include <cstdio>
#include <exception>

namespace
{
// From which places one gets to other maps: the boats, and the mouth of the cave.
std::string MakeRouteTable()
{
    const std::pair<uint32_t, std::vector<RouteLink>> maps[] = {
        {MeadowPlaces::Map, {{ShorePlaces::Map, MeadowPlaces::Boat}, {CavePlaces::Map, MeadowPlaces::CaveMouth}}},
        {ShorePlaces::Map, {{MeadowPlaces::Map, ShorePlaces::Boat}}},
        {CavePlaces::Map, {{MeadowPlaces::Map, CavePlaces::WayOut}}}};
    constexpr uint32_t version = 100;
    PracticeFileWriter file(0);
    file.Write(version);
    file.Write(uint32_t(std::size(maps)));
    for (const auto& [map, links] : maps)
    {
        file.Write(map);
        file.Write(uint8_t(links.size()));
        for (const auto& [to, place] : links)
        {
            file.Write(to);
            file.Write(int16_t(place.x));
            file.Write(int16_t(place.y));
        }
    }
    return file.Finish();
}

// Where people walk, from there to there.
struct Map
{
    Scene Plan;
    glm::vec2 ReachLow, ReachHigh, Arrival;
    const std::filesystem::path& Folder; // its pictures are in the game's own in any case
    std::vector<SceneThing> Things = {};
};

void WriteWays(const Map& map)
{
    const std::string name = map.Plan.Name;
    WriteContent(map.Folder / "Mod/Scene" / name / (name + ".aq"),
                 MakeBlockMap(map.Plan.Ground, map.Things, map.ReachLow, map.ReachHigh, map.Arrival));
}

void WritePictures(const Map& map, const std::filesystem::path& folder)
{
    // For the round map, and for the large one: SceneMap.xml has the names and reaches.
    const std::pair<const char*, float> pictures[] = {{".dds", 256.0f},
                                                      {"Map.dds", float(map.Plan.Columns) * map.Plan.CellSize / 2}};
    for (const auto& [ending, reach] : pictures)
    {
        WriteContent(folder / "Localization/zh_cn/Scene/MiniMap" / (std::string(map.Plan.Name) + ending),
                     MakeDdsFile(DrawMap(map.Plan.Ground, map.Things, reach), DdsFormat::Dxt1));
    }
}

void WriteScenes(const std::filesystem::path& folder, const std::filesystem::path& served)
{
    const SceneWriter writer;
    Map maps[] = {{PlanMeadow(), MeadowPlaces::ReachLow, MeadowPlaces::ReachHigh, MeadowPlaces::Arrival, folder},
                  {PlanShore(), ShorePlaces::ReachLow, ShorePlaces::ReachHigh, ShorePlaces::Arrival, served},
                  {PlanCave(), CavePlaces::ReachLow, CavePlaces::ReachHigh, CavePlaces::Arrival, folder}};
    Tasks tasks = {[&] { writer.Write(PlanLoginScene(), folder); },
                   [&] { WriteContent(folder / "Mod/Scene/map.rtp", MakeRouteTable()); }};
    for (Map& map : maps)
    {
        map.Things = writer.FindThings(map.Plan);
        tasks.insert(tasks.end(), {[&] { writer.Write(map.Plan, map.Folder); }, [&] { WriteWays(map); },
                                   [&] { WritePictures(map, folder); }});
    }
    DoAll(tasks);
}
}

// Paints what the practice world shows into a folder, and plays its music and sounds. What the game has to download
// comes into another one, packed as a server has it. That takes a while, so it happens once, when the world is built.
// The working folder is that of these sources, where the tables are.
int main(int argc, char** argv)
{
    if (argc != 3)
    {
        fputs("usage: practice-art FOLDER SERVED\n", stderr);
        return 2;
    }
    try
    {
        const std::filesystem::path folder = argv[1], served = argv[2];
        Tasks tasks{[=] { WriteScenes(folder, served); }, [=] { WriteCursorMark(folder); },
                    [=] { WriteEffects(folder); }, [=] { WriteSounds(folder, served); }};
        AddPeople(folder, served, tasks);
        AddAnimals(folder, served, tasks);
        DoAll(tasks);
        PackServed(served);
    }
    catch (const std::exception& failure)
    {
        fprintf(stderr, "practice-art: %s\n", failure.what());
        return 1;
    }
    return 0;
}
