#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/Thing.h"

#include <map>

class XMLBase;

// The rows of the table, by number. One that is there twice counts once.
std::map<uint32_t, ThingRecord> ReadThingInfo(const XMLBase& table);

// Things that nobody has yet, as rewards and offers show them: each with its count, its strength and its gems.
class ThingInfo final : public GameManager, public Singleton<ThingInfo>
{
public:
    void SetUp() override;
    void Release() override { Things.clear(); }

    // Null for a number that the table does not have.
    const Thing* Find(uint32_t number) const;

private:
    std::map<uint32_t, std::unique_ptr<Thing>> Things;
};
