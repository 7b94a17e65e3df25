#include "practice/art/animals/Animals.h"
#include "practice/art/CursorMark.h"
#include "practice/art/LoginScene.h"
#include "practice/art/people/People.h"

#include <cstdio>
#include <exception>

// Paints what the practice world shows into a folder. That takes a while, so it happens once, when the world is built.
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
        Tasks tasks{[=] { WriteLoginScene(folder); }, [=] { WriteCursorMark(folder); }};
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
