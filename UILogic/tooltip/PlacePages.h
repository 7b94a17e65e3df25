#pragma once

#include "gui/draw/GUIRect.h"

#include <vector>

// Moves the pages of a tooltip to where they stand side by side, next to the anchor and without covering it as long as
// the screen has room. The first is the nearest.
//
// A high one begins or ends with the anchor. One that stays off its rows stands above or below it, so that what lies
// beside the anchor can still be seen.
std::vector<UI::GUIRect> PlacePages(std::vector<UI::GUIRect> pages, const UI::GUIRect& anchor, bool staysOffRows,
                                    const UI::GUIRect& screen);
