#pragma once

#include "records/ShortcutRecords.h"

// How many of it the player has now: 0 for none, and 1 for a skill.
uint32_t GetShortcutCount(const Shortcut& shortcut);
// How much is left until he can use it again: from 1, which is all, to 0.
float GetShortcutCoolDown(const Shortcut& shortcut);
// He reads why he cannot. Without a target, a skill for an area meets the ground below the pointer, or the player
// himself while that is on a window: also when he has clicked the shortcut.
void UseShortcut(const Shortcut& shortcut);
