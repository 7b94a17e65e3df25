#pragma once

#include "practice/server/Figures.h"

#include <memory>

// The players among the people of the meadow.
namespace MeadowPeople
{
constexpr uint32_t Lin = 4001, Mei = 4002;
// Who is away has no object: his role.
constexpr uint32_t Bao = 604'003;
}

// A role as it begins, with what its calling wears.
RoleRecord MakeRole(std::u16string name, uint8_t level, const RoleLook& look);

// Who lives in the meadow or plays there: the smith and his neighbours, wolves and boars, Lin and Mei.
std::vector<std::unique_ptr<PracticeFigure>> MakeMeadowPeople();

// Who is at the shore: the ferryman, and boars.
std::vector<std::unique_ptr<PracticeFigure>> MakeShorePeople();

// So many more players, of all peoples and callings. They talk on the square and walk about there.
std::vector<std::unique_ptr<PracticeFigure>> MakeCrowd(size_t count);
