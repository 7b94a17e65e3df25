#include "practice/art/animals/Animals.h"
#include "practice/art/BlockMap.h"
#include "practice/art/CursorMark.h"
#include "practice/art/effects/Effects.h"
#include "practice/art/LoginScene.h"
#include "practice/art/MapPicture.h"
#include "practice/art/Meadow.h"
#include "practice/art/people/People.h"
#include "practice/art/sound/Sounds.h"
#include "practice/Content.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/FileWriter.h"
#include "practice/MeadowPlaces.h"

#include <cstdio>
#include <exception>

namespace
{
// From which places one gets to other maps. There are none yet.
std::string MakeRouteTable()
{
    constexpr uint32_t version = 100, maps = 0;
    PracticeFileWriter file(0);
    file.Write(version);
    file.Write(maps);
    return file.Finish();
}

void WriteScenes(const std::filesystem::path& folder)
{
    const SceneWriter writer(folder);
    const Scene meadow = PlanMeadow();
    const std::vector<SceneThing> things = writer.FindThings(meadow);
    DoAll({[&] { writer.Write(meadow); }, [&] { writer.Write(PlanLoginScene()); },
           [&]
           {
               using namespace MeadowPlaces;
               WriteContent(folder / "Mod/Scene/Meadow/Meadow.aq",
                            MakeBlockMap(meadow.Ground, things, ReachLow, ReachHigh, Arrival));
               WriteContent(folder / "Mod/Scene/map.rtp", MakeRouteTable());
           },
           [&]
           {
               WriteContent(folder / "Localization/zh_cn/Scene/MiniMap/Meadow.dds",
                            MakeDdsFile(DrawMap(meadow.Ground, things), DdsFormat::Dxt1));
           }});
}
}

// Paints what the practice world shows into a folder, and plays its music and sounds. That takes a while, so it happens
// once, when the world is built. The working folder is that of these sources, where the tables are.
int main(int argc, char** argv)
{
    if (argc != 2)
    {
        fputs("usage: practice-art FOLDER\n", stderr);
        return 2;
    }
    try
    {
        const std::filesystem::path folder = argv[1];
        Tasks tasks{[=] { WriteScenes(folder); }, [=] { WriteCursorMark(folder); }, [=] { WriteEffects(folder); },
                    [=] { WriteSounds(folder); }};
        AddPeople(folder, tasks);
        AddAnimals(folder, tasks);
        DoAll(tasks);
    }
    catch (const std::exception& failure)
    {
        fprintf(stderr, "practice-art: %s\n", failure.what());
        return 1;
    }
    return 0;
}
