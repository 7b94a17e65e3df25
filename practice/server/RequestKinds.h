#pragma once

#include "practice/server/RequestInspection.h"

// Everything in a request that no game may send, in words. Ids are taken as they are while nobody can tell which ones
// the game has heard of.
std::vector<std::string> FindFaults(const NetMessage& request, const KnownIds& isKnown);
