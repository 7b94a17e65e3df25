#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <glm/vec2.hpp>
#include <map>

class XMLBase;

// Where stalls may stand on a map.
struct StallArea
{
    glm::vec2 Top, Bottom; // two of its corners
    float Tax = 0;         // the part of each sale that its keeper does not get
};

class StallConfig final : public GameManager, public Singleton<StallConfig>
{
public:
    void SetUp() override;
    void Read(const XMLBase& table);

    // Null for a map without stalls.
    const StallArea* GetStallArea(uint16_t map) const;

private:
    std::map<uint16_t, StallArea> Areas;
};
