#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/Thing.h"

#include <map>

class XMLBase;

// The rows of the table, by number. None when one of them has no number of its own.
std::map<uint32_t, ThingRecord> ReadThingInfo(const XMLBase& table);

// Things that nobody has yet, as rewards and offers show them: each with its count, its strength and its gems. With a
// mistake in its table there are none: nobody shall choose another thing than he gets.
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
