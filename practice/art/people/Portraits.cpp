/*
 * Queues one drawing task for each picture: six faces for each hero model, then one for each
 * villager figure. A hero is put together from hair, head and clothes, a villager from the first
 * three parts of its figure. The parts go to WritePortrait with a matrix each and the ground
 * behind them. Nothing is modelled while the tasks are being added; that work waits until a task
 * runs.
 */
#include "practice/art/people/Portraits.h"

#include "practice/art/people/Easel.h"
#include "practice/art/people/Looks.h"
#include "practice/art/people/Outfit.h"
#include "practice/art/people/VillagerFigures.h"

#include <cstdio>

using namespace Grounds;

namespace
{
struct Sitter
{
    // Dye counts from 1 within the colours that GetDyes gives for this Hair, so it must not be 0.
    uint32_t Hair, Dye;
    Outfit (*Dress)(const Body& body);
    Ground Behind;
    glm::vec3 Pose; // of the head, in degrees
};

// In the order of the game: man, woman, giant, elf woman. Their portraits have the six faces that players can choose;
// the first one shows a role as it begins.
struct Model
{
    bool IsWoman;
    float Breadth;
    std::array<Sitter, 6> Sitters;
};
const std::array<Model, 4> Models{{
    {false,
     1,
     {{{6, 1, DressBowman, Dawn, {2, -22, 4}},
       {2, 3, DressBowman, Water, {0, -30, -4}},
       {3, 8, DressMage, Stone, {-2, -20, 0}},
       {4, 4, DressPoet, Fire, {0, -34, 4}},
       {5, 1, DressPoet, Leaf, {12, -24, -3}},
       {1, 1, DressWarrior, Night, {2, -24, 3}}}}},
    {true,
     1,
     {{{1, 1, DressPoet, Water, {2, -24, 4}},
       {2, 3, DressWarrior, Leaf, {-2, -32, -3}},
       {3, 2, DressMage, Fire, {3, -22, 5}},
       {4, 4, DressBowman, Night, {0, -30, -4}},
       {5, 1, DressPoet, Dawn, {12, -24, 4}},
       {6, 1, DressMage, Stone, {2, -20, -4}}}}},
    {false,
     1.12f,
     {{{1, 1, DressWarrior, Dawn, {0, -24, 3}},
       {4, 6, DressBowman, Night, {0, -34, -4}},
       {3, 5, DressMage, Fire, {-2, -20, 0}},
       {2, 2, DressWarrior, Water, {0, -32, 4}},
       {1, 4, DressPoet, Stone, {0, -24, -3}},
       {5, 3, DressBowman, Leaf, {12, -22, 4}}}}},
    {true,
     0.96f,
     {{{1, 1, DressMage, Stone, {2, -24, 4}},
       {2, 5, DressWarrior, Fire, {-2, -32, -3}},
       {1, 7, DressMage, Night, {3, -22, 5}},
       {4, 8, DressBowman, Dawn, {0, -30, -4}},
       {5, 4, DressPoet, Leaf, {12, -24, 4}},
       {3, 6, DressPoet, Water, {2, -22, -4}}}}},
}};

constexpr glm::vec3 BodyPose(0, -16, 0);

glm::mat3 Turn(const glm::vec3& pose)
{
    // MakeTurn gives the rotation into the pose; the inverse leads from the posed head or body
    // back to the upright one.
    return glm::mat3_cast(glm::inverse(MakeTurn(pose)));
}

void PaintHero(const std::filesystem::path& file, const Model& model, const Sitter& sitter, const Face& face)
{
    // A vector is turned first and only then has its x divided by Breadth; 1.12 gives a factor of
    // about 0.893.
    const glm::mat3 breadth(1 / model.Breadth, 0, 0, 0, 1, 0, 0, 0, 1), head = breadth * Turn(sitter.Pose),
                                                                        body = breadth * Turn(BodyPose);
    const glm::vec3 dye = GetDyes(sitter.Hair)[sitter.Dye - 1];
    Face coloured = face;
    // A face without a beard keeps its own brows. With one, they take the hair's dye at 0.7 of its
    // brightness.
    coloured.Brows = face.Growth == Face::Beard::None ? face.Brows : dye * 0.7f; // and the beard
    WritePortrait(file,
                  {{MakeHeroHair(model.IsWoman, sitter.Hair), head, dye}, // first, as it hides much of the others
                   {MakeHead("", coloured), head},
                   {sitter.Dress(Body(Build())).Clothes, body}},
                  sitter.Behind);
}

void PaintVillager(const std::filesystem::path& file, const Figure& villager)
{
    const std::vector<Part>& parts = villager.Parts;
    const glm::mat3 head = Turn(villager.Pose);
    // Relies on the order in which figures list their parts: body, head, hair. Later parts, such
    // as gloves and boots, are left out of the picture.
    WritePortrait(file, {{parts[2], head}, {parts[1], head}, {parts[0], Turn(BodyPose)}}, villager.Behind);
}
}

void AddPortraits(const std::filesystem::path& folder, Tasks& tasks)
{
    for (uint32_t model = 0; model < Models.size(); ++model)
    {
        for (uint32_t face = 0; face < Models[model].Sitters.size(); ++face)
        {
            // Captured by value, since folder and the loop counters may be gone by the time the
            // task runs.
            tasks.push_back(
                [=]
                {
                    char name[32];
                    snprintf(name, sizeof(name), "portrait_%02u_%02u.dds", model + 1, face + 1);
                    const Model& sitters = Models[model];
                    // The faces depend on IsWoman alone, so man and giant share theirs and differ
                    // by Sitter and Breadth.
                    PaintHero(folder / name, sitters, sitters.Sitters[face], GetFaces(sitters.IsWoman)[face]);
                });
        }
    }
    for (const auto& [name, make] : VillagerFigures)
    {
        tasks.push_back([=] { PaintVillager(folder / (std::string(name) + ".dds"), make()); });
    }
}
