#pragma once

#include <cstdint>
#include <set>

class NetMessage;
class PracticeField;

// The first map of new heroes: the meadow under another number. Whoever has killed his first wolf there may fly on, on
// the dragon that the keeper knows.
class PracticePrologue
{
public:
    static constexpr uint16_t Map = 99;

    explicit PracticePrologue(PracticeField& field) : Field(field) {}

    void Begin(uint32_t role) { Heroes.insert(role); }
    bool IsNew(uint32_t role) const { return Heroes.contains(role); }
    void OnKilled();
    void Fly();

    // What the game asks: the scene of his victory is over.
    static constexpr uint16_t Requests[] = {10011};
    void OnRequest(const NetMessage&);

private:
    PracticeField& Field;
    std::set<uint32_t> Heroes; // who have yet to see it
};
