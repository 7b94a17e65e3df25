#include "practice/Server.h"
#include "practice/World.h"

#include <cstdio>
#include <exception>

// practice-world FOLDER: writes a game folder, plays its server, says "ready", and ends with its standard input.
int main(int argc, char** argv)
{
    if (argc != 2)
    {
        fprintf(stderr, "usage: practice-world FOLDER\n");
        return 2;
    }
    try
    {
        PracticeServer server;
        WriteWorld(argv[1], server.GetPort());
        puts("ready");
        fflush(stdout);
        while (getchar() != EOF)
        {
        }
    }
    catch (const std::exception& failure)
    {
        fprintf(stderr, "practice-world: %s\n", failure.what());
        return 1;
    }
    return 0;
}
