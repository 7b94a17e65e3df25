#pragma once

#include "core/message/NetMessage.h"
#include "practice/server/Requests.h"

#include <functional>

struct RequestId
{
    RequestField::Kind What;
    uint32_t Id;
    uint8_t Container; // of a slot
};

// Everything in a request that no game may send, in words that begin with the field's name. Ids are taken as they are
// while nobody can tell which ones the game has heard of.
std::vector<std::string> FindFaults(const NetMessage& request, const std::function<bool(const RequestId& id)>& isKnown);
