#pragma once

#include "logic/drag/HandShow.h"
#include "logic/thing/ThingContainers.h"

// What the player does with the things of a container by hand: he moves and splits them in it, and throws them away.
void AddContainerCommands(HandKind container);
// He reads why a thing of that container stays as it is.
void ShowRefusal(ThingResult result, ContainerType container);
// Between his bags and the slots of another window. What he drops on the ground leaves its slot, too.
void AddSlotCommands(HandKind window, std::function<void(const ThingPlace& place, int32_t slot)> put,
                     std::function<void(int32_t slot)> remove);
// Between his bag and what he wears.
void AddEquipCommands();
