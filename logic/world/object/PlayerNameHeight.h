#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <map>

// How high the names of players stand, by the kind and sub-kind of their model.
class PlayerNameHeight final : public Singleton<PlayerNameHeight>
{
public:
    PlayerNameHeight();

    // -1 for a model that the table does not have.
    float GetHeight(uint32_t kind, uint32_t subKind) const;

private:
    std::map<std::pair<uint32_t, uint32_t>, float> Heights;
};
