#include "practice/art/animals/Animals.h"
#include "practice/art/CursorMark.h"
#include "practice/art/effects/Effects.h"
#include "practice/art/LoginScene.h"
#include "practice/art/people/People.h"
#include "practice/art/sound/Sounds.h"

#include <cstdio>
#include <exception>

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
        Tasks tasks{[=] { WriteLoginScene(folder); }, [=] { WriteCursorMark(folder); }, [=] { WriteEffects(folder); },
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
