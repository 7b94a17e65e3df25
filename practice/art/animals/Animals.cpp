#include "practice/art/animals/Animals.h"

#include "practice/Content.h"
#include "practice/formats/IdxFile.h"

void WriteAnimals(const std::filesystem::path& folder)
{
    const std::filesystem::path normal = folder / "Mod/Object/Normal", mounts = folder / "Mod/Object/Mount";
    WriteCreature(normal, "monster_wolf_0001_00", MakeWolf());
    WriteCreature(normal, "monster_boar_0001_00", MakeBoar());
    WriteCreature(normal, "pet_fox_0001_00", MakeFox());
    WriteCreature(normal, "drop_bag_0001_00", MakeDrop());
    WriteCreature(mounts, "horse_00", MakeHorse());
    WriteCreature(mounts, "long_00", MakeDragon());

    // The game shows a sack in place of a model that is missing or still on its way.
    constexpr char sack[] = "monster_ceshi_0001_00";
    WriteCreature(normal, sack, MakeSack());
    for (const char* name : {"99_9999_9999_00", "10_0005_0001_00"})
    {
        WriteContent(normal / (std::string(name) + ".idx"),
                     MakeIdxFile({.Parts = {{.Name = name, .Mesh = std::string(sack) + ".msh"}}}));
    }
}
