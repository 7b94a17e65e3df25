#include "practice/art/animals/Animals.h"
#include "practice/art/BlockMap.h"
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
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"

#include <cstdio>
#include <exception>

namespace
{
// From which places one gets to other maps: the boats.
std::string MakeRouteTable()
{
    struct Link
    {
        uint32_t From, To;
        glm::vec2 Place;
    };
    constexpr Link links[] = {{MeadowPlaces::Map, ShorePlaces::Map, MeadowPlaces::Boat},
                              {ShorePlaces::Map, MeadowPlaces::Map, ShorePlaces::Boat}};
    constexpr uint32_t version = 100;
    constexpr uint8_t linksOfMap = 1;
    PracticeFileWriter file(0);
    file.Write(version);
    file.Write(uint32_t(std::size(links)));
    for (const Link& link : links)
    {
        file.Write(link.From);
        file.Write(linksOfMap);
        file.Write(link.To);
        file.Write(int16_t(link.Place.x));
        file.Write(int16_t(link.Place.y));
    }
    return file.Finish();
}

void WriteMap(const std::filesystem::path& folder, const Scene& scene, std::span<const SceneThing> things)
{
    // For the round map, and for the large one: SceneMap.xml has the names and reaches.
    constexpr std::pair<const char*, float> pictures[] = {{".dds", 256.0f}, {"Map.dds", 48.0f}};
    for (const auto& [ending, reach] : pictures)
    {
        WriteContent(folder / "Localization/zh_cn/Scene/MiniMap" / (std::string(scene.Name) + ending),
                     MakeDdsFile(DrawMap(scene.Ground, things, reach), DdsFormat::Dxt1));
    }
}

void WriteScenes(const std::filesystem::path& folder, const std::filesystem::path& served)
{
    const SceneWriter writer;
    const Scene meadow = PlanMeadow(), shore = PlanShore();
    const std::vector<SceneThing> inMeadow = writer.FindThings(meadow), atShore = writer.FindThings(shore);
    DoAll({[&] { writer.Write(meadow, folder); }, [&] { writer.Write(shore, served); },
           [&] { writer.Write(PlanLoginScene(), folder); },
           [&]
           {
               using namespace MeadowPlaces;
               WriteContent(folder / "Mod/Scene/Meadow/Meadow.aq",
                            MakeBlockMap(meadow.Ground, inMeadow, ReachLow, ReachHigh, Arrival));
               WriteContent(folder / "Mod/Scene/map.rtp", MakeRouteTable());
           },
           [&]
           {
               using namespace ShorePlaces;
               WriteContent(served / "Mod/Scene/Shore/Shore.aq",
                            MakeBlockMap(shore.Ground, atShore, ReachLow, ReachHigh, Arrival));
           },
           [&] { WriteMap(folder, meadow, inMeadow); }, [&] { WriteMap(folder, shore, atShore); }});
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
