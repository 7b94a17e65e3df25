#pragma once

#include "logic/drag/HandShow.h"
#include "logic/thing/ThingContainers.h"

// What the player does with the things of a container by hand: he moves and splits them in it, and throws them away.
void AddContainerCommands(HandKind container);
// Between his bag and what he wears.
void AddEquipCommands();

// He reads why something did not happen, unless he sees it himself.
void ShowDragError(ThingResult result);
