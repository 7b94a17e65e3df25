#pragma once

#include "logic/drag/HandShow.h"

// What the player does with the things of a container by hand: he moves and splits them in it, and throws them away.
void AddContainerCommands(HandKind container);
// Between his bag and what he wears.
void AddEquipCommands();
