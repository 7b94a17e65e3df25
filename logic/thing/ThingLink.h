#pragma once

#include "logic/thing/Thing.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Things as a text, exact enough to make them anew: the auction has them so. It is for programs: bytes of names stand
// in it that are no characters.

// Nothing for more than a hundred.
std::optional<std::string> ThingToLinkText(std::span<const ThingRecord> things);

// Adds all to `things`, null for an empty slot. False when something in the text cannot be; what stands before it is
// there all the same.
bool ThingFromLinkText(std::string_view text, std::vector<std::unique_ptr<Thing>>& things);
