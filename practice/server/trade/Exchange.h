#pragma once

#include "core/message/NetMessage.h"
#include "logic/thing/ThingPlace.h"
#include "logic/thing/ThingRecord.h"
#include "practice/server/companions/Pets.h"

#include <array>
#include <functional>
#include <optional>

class PracticeField;
class PracticePerson;

// Trades between the player and others. Whoever plays in the meadow takes part in any: he offers a gem and five silver,
// and does each step after the player. Mei has a young wolf to give away as well, and Lin once proposes a trade
// herself.
class PracticeExchange
{
public:
    explicit PracticeExchange(PracticeField& field) : Field(field) {}

    void OnPlayerCame() { End(); } // to his map
    void OnPlayerWalked();

    // What the game asks.
    static constexpr uint16_t Requests[] = {24100, 24101, 24102, 24103, 24104, 24107, 24109, 24110, 24112, 24113};
    void OnRequest(const NetMessage& request);

private:
    struct Offer
    {
        ThingPlace Place;
        ThingRecord Thing;
    };

    void Invite(uint32_t asked);
    void Begin(uint32_t asker, uint32_t asked);
    void End();
    void Put(const ThingPlace& place, uint8_t slot);
    void Remove(uint8_t slot);
    void SetPet(uint16_t request, uint32_t slot, uint32_t pet);
    void OfferWolf();
    void SetMoney(uint32_t amount);
    void Lock();
    void Confirm();
    void Complete();

    bool IsNear(const PracticePerson& person);
    void Stop(PracticePerson& person);
    // The step of one of them; the partner takes his own a moment after the player.
    void TellStep(uint16_t identifier, bool isPartner);
    void Later(uint32_t milliseconds, std::function<void()> action); // in this trade

    PracticeField& Field;
    uint32_t Partner = 0; // who trades, or waits for an answer
    bool IsOpen = false, IsLocked = false, IsConfirmed = false;
    std::array<std::optional<Offer>, 5> Things;
    std::array<uint32_t, 3> Pets{}; // that the player offers; 0 for none
    uint32_t Money = 0;
    uint32_t Trades = 0; // that have begun or ended
    bool HasAsked = false;
    std::optional<PracticePets::PracticePet> Wolf; // that Mei offers
    bool HasGivenWolf = false;
};
