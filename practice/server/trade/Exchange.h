#pragma once

#include "practice/server/Area.h"
#include "practice/server/companions/Pets.h"
#include "records/ThingPlace.h"
#include "records/ThingRecord.h"
#include "records/TradeRecords.h"

#include <array>
#include <functional>
#include <map>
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

    void Invite(const TradeRequest& request);
    void OnAnswered(const TradeReply& reply); // the invitation of somebody else
    void Cancel(const CancelTradeRequest&);
    void Put(const OfferThingRequest& request);
    void Remove(const TakeThingBackRequest& request);
    void PutPet(const OfferPetRequest& request);
    void RemovePet(const TakePetBackRequest& request);
    void SetMoney(const OfferMoneyRequest& request);
    void Lock(const LockTradeRequest&);
    void Confirm(const ConfirmTradeRequest&);

    void Begin(uint32_t asker, uint32_t asked);
    void End();
    void OfferWolf();
    void Complete();

    bool IsNear(const PracticePerson& person);
    void Stop(PracticePerson& person);
    void Later(uint32_t milliseconds, std::function<void()> action); // in this trade

    uint32_t Partner = 0; // who trades, or waits for an answer
    bool IsOpen = false, IsLocked = false, IsConfirmed = false;
    std::array<std::optional<Offer>, 5> Things;
    std::array<uint32_t, 3> Pets{}; // that the player offers; 0 for none
    uint32_t Money = 0;
    uint32_t Trades = 0; // that have begun or ended
    bool HasAsked = false;
    std::optional<PracticePets::PracticePet> Wolf; // that Mei offers
    std::map<uint32_t, bool> HaveWolf;             // the roles that have got it
};
