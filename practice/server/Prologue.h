#pragma once

#include <cstdint>
#include <map>

class NetMessage;
class PracticeField;

// The first map of new heroes: the meadow under another number. Whoever has killed his first wolf there may fly on, on
// the dragon that the keeper knows.
class PracticePrologue
{
public:
    static constexpr uint16_t Map = 99;

    explicit PracticePrologue(PracticeField& field) : Field(field) {}

    // False for those who have begun before.
    bool Begin(uint32_t role) { return Heroes.try_emplace(role, true).second; }
    bool IsNew(uint32_t role) const
    {
        const auto hero = Heroes.find(role);
        return hero != Heroes.end() && hero->second;
    }
    void OnKilled();
    void Fly();

    // What the game asks: the scene of his victory is over.
    static constexpr uint16_t Requests[] = {10011};
    void OnRequest(const NetMessage&);

private:
    PracticeField& Field;
    std::map<uint32_t, bool> Heroes; // and whether they have yet to win
};
