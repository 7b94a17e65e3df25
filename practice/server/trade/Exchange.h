#pragma once

#include "logic/thing/ThingPlace.h"
#include "logic/thing/ThingRecord.h"
#include "practice/server/Area.h"
#include "practice/server/companions/Pets.h"

#include <array>
#include <functional>
#include <optional>

class PracticePerson;

// Trades between the player and others. Whoever plays in the meadow takes part in any: he offers a gem and five silver,
// and does each step after the player. Mei has a young wolf to give away as well, and Lin once proposes a trade
// herself.
class PracticeExchange final : public PracticeArea
{
public:
    explicit PracticeExchange(PracticeField& field);

    void OnPlayerCame() override { End(); }
    void OnPlayerWalked() override;

private:
    struct Offer
    {
        ThingPlace Place;
        ThingRecord Thing;
    };

    void Invite(const NetMessage& request);
    void OnAnswered(const NetMessage& request); // the invitation of somebody else
    void Cancel(const NetMessage& request);
    void Put(const NetMessage& request);
    void Remove(const NetMessage& request);
    void SetPet(const NetMessage& request);
    void SetMoney(const NetMessage& request);
    void Lock(const NetMessage& request);
    void Confirm(const NetMessage& request);

    void Begin(uint32_t asker, uint32_t asked);
    void End();
    void OfferWolf();
    void Complete();

    bool IsNear(const PracticePerson& person);
    void Stop(PracticePerson& person);
    // The step of one of them; the partner takes his own a moment after the player.
    void TellStep(uint16_t identifier, bool isPartner);
    void Later(uint32_t milliseconds, std::function<void()> action); // in this trade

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
