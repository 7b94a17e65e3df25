#pragma once

#include "practice/server/Area.h"
#include "records/RoleRecord.h"
#include "records/WorldRecords.h"

#include <map>

// The first map of new heroes: the meadow under another number. Whoever has killed his first wolf there may fly on, on
// the dragon that the keeper knows.
class PracticePrologue final : public PracticeArea
{
public:
    static constexpr uint16_t Map = 99;

    explicit PracticePrologue(PracticeField& field);

    // A new role comes there first.
    void Begin(uint32_t roleId, const RoleRecord& role);
    bool IsNew(uint32_t role) const
    {
        const auto hero = Heroes.find(role);
        return hero != Heroes.end() && hero->second;
    }
    void OnPlayerCame() override;
    void OnKilled(const PracticeMonster& prey) override;
    void Fly();

private:
    void OnVictorySeen(const PrologueEnded&);

    std::map<uint32_t, bool> Heroes; // and whether they have yet to win
};
