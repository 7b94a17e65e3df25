#pragma once

#include "practice/server/RequestInspection.h"

#include <map>

// Finds what is wrong with a request of one kind.
using RequestCheck = std::vector<std::string> (*)(const NetMessage& request, const KnownIds& isKnown);

// All records that games send, by identifier. The practice server refuses every other.
extern const std::map<uint16_t, RequestCheck> RequestChecks;
