#pragma once

#include "practice/server/Figures.h"

#include <memory>

// The players among the people of the meadow.
namespace MeadowPeople
{
constexpr uint32_t Lin = 4001, Mei = 4002;
// The role of a player who is away: he has no object.
constexpr uint32_t Bao = 604'003;
}

// A role as it begins, with what its calling wears.
RoleRecord MakeRole(std::u16string name, uint8_t level, const RoleLook& look);

// Everybody in the meadow: the smith and his neighbours, wolves and boars, Lin and Mei.
std::vector<std::unique_ptr<PracticeFigure>> MakeMeadowPeople();

// Everybody at the shore: the ferryman, and boars.
std::vector<std::unique_ptr<PracticeFigure>> MakeShorePeople();

// The wolves of the cave. Each time they have other ids than the seven times before: some of those still lie there.
std::vector<std::unique_ptr<PracticeFigure>> MakeCaveWolves(uint32_t time = 0);

// So many more players, of all peoples and callings. They talk on the square and walk about there.
std::vector<std::unique_ptr<PracticeFigure>> MakeCrowd(size_t count);
