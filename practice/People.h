#pragma once

#include "practice/Figures.h"

#include <memory>

// What those of a calling wear from the beginning.
AvatarParts GetFirstClothes(uint8_t job);

// Who lives in the meadow or plays there: the smith and his neighbours, the wolves, Lin and Mei.
std::vector<std::unique_ptr<PracticeFigure>> MakeMeadowPeople();

// So many more players, of all callings. They talk on the square and walk about there.
std::vector<std::unique_ptr<PracticeFigure>> MakeCrowd(size_t count);
