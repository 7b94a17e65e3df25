#pragma once

#include "logic/shortcut/Shortcut.h"
#include "UILogic/cell/CellGroup.h"

// What a cell shows of it. It is covered while the player has none.
CellView ShowShortcut(const Shortcut& shortcut);
