#include "practice/art/people/People.h"

#include "practice/art/people/Roles.h"

void WritePeople(const std::filesystem::path& folder)
{
    WriteCreature(folder / "Mod/Object/Normal", "monster_wolf_0001_00", MakeWolf());
}
