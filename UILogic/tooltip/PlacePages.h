#pragma once

#include "gui/draw/GUIRect.h"

#include <vector>

// Moves the pages of a tooltip, at least one, to their places on the screen: side by side with one top edge, and next
// to the anchor, which they cover only where there is no other room. The first is the nearest to it.
//
// They begin or end at the anchor's height. To keep its row free, or where there is no room beside it, they stand above
// or below it.
std::vector<UI::GUIRect> PlacePages(std::vector<UI::GUIRect> pages, const UI::GUIRect& anchor, bool keepsRowFree,
                                    const UI::GUIRect& screen);
