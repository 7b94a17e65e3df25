#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "logic/pet/PetEventHub.h"
#include "logic/talk/NpcVisit.h"
#include "logic/trade/OfferedPets.h"
#include "logic/trade/OfferedThings.h"

#include <array>

class PlayerObject;

class ITradeEvent : public virtual ListenerBase
{
public:
    // Another player asks for a trade; null once he has his answer, or asks no longer.
    virtual void OnTradeWanted(const PlayerObject* /*asker*/) {}
    virtual void OnTradeOpened(bool /*isOpen*/) {}
    // One of them offers something else, or has locked or confirmed.
    virtual void OnTradeChanged() {}

protected:
    ~ITradeEvent() = default;
};

// A trade with another player who stands near. Each of them offers things, pets and money, locks his offer, and
// confirms both when both are locked. What the player has confirmed is what he gets: an offer that changes after its
// own lock ends the trade.
class TradeManager final : public GameManager,
                           public RecordReceiver,
                           public IContainerEvent,
                           public IPetEvent,
                           public ITimer,
                           public Singleton<TradeManager>
{
public:
    static constexpr int32_t SlotCount = OfferedThings::SlotCount, PetSlotCount = OfferedPets::SlotCount;

    void SetUp() override;
    void Release() override;

    void AddListener(ITradeEvent* listener) { Listeners.Add(listener); }

    // The player reads why not.
    void RequestTrade(const GameObject& partner);
    void RequestTrade(const std::u16string& name);
    // The answer to the player who asks.
    void Accept() { Answer(TradeReply::Accepted); }
    void Refuse() { Answer(TradeReply::Refused); }
    // Nobody is asked any more.
    void SetRefuseAll(bool refuses) { RefusesAll = refuses; }
    bool GetRefuseAll() const { return RefusesAll; }

    bool IsOpen() const { return Now == Stage::Open; }
    void Cancel();
    const std::u16string& GetPartnerName() const { return PartnerName; } // also of one who asks

    void Put(const ThingPlace& place, int32_t slot);
    void Remove(int32_t slot);
    int32_t FindFreeSlot() const { return Things.FindFreeSlot(); }
    // Into the first free slot; he reads why not.
    void PutPet(uint32_t pet);
    void RemovePet(size_t slot);
    // The offer is to have that money, and no change from now on. False, and nothing happens, when he has less.
    bool Lock(uint64_t money);
    void Confirm();

    // He may change his offer. Not while it is on its way to a lock.
    bool CanChange() const { return IsOpen() && !AskedMoney && !IsLocked(TradeSide::Own); }
    // All that he has changed is known to the server.
    bool CanLock() const { return CanChange() && !IsWaiting(); }
    // Both are locked, and there was time to look at the other one's offer.
    bool CanConfirm() const;

    // Null for an empty slot.
    const Thing* GetThing(TradeSide side, int32_t slot) const { return Things.Get(side, slot); }
    const PetRecord* GetPet(TradeSide side, size_t slot) const { return Pets.Get(side, slot); }
    uint32_t GetMoney(TradeSide side) const { return Get(side).Money; }
    bool IsLocked(TradeSide side) const { return Get(side).IsLocked; }
    const std::deque<TradeLogRecord>& GetLog() const { return Log.GetRecords(); } // the latest at the end

private:
    static constexpr float Reach = 8;

    enum class Stage
    {
        None,
        Open,
        Ending // the player has left it, but the server has the last word
    };
    struct Side
    {
        uint32_t Money = 0;
        bool IsLocked = false, IsConfirmed = false;
    };

    void OnInvitation(const TradeInvitation& invitation);
    void OnReply(const TradeReply& reply);
    void OnThingAnswer(const TradeThingAnswer& answer);
    void OnRemovalAnswer(const TradeRemovalAnswer& answer);
    void OnMoneyAnswer(const TradeMoneyAnswer& answer);
    void OnOtherThing(const TradeThingNotice& notice);
    void OnOtherRemoval(const TradeThingRemoval& notice);
    void OnOtherMoney(const TradeMoneyNotice& notice);
    void OnPetAnswer(const PetOffered& answer);
    void OnPetRemovalAnswer(const PetTakenBack& answer);
    void OnOtherPet(const TradePetNotice& notice);
    void OnOtherPetRemoval(const TradePetRemoval& notice);
    void OnLocked(const TradeLocked& notice) { SetLocked(notice.IsOther ? TradeSide::Other : TradeSide::Own); }
    void OnConfirmed(const TradeConfirmed& notice);
    void OnCancelled(const TradeCancelled& notice);
    void OnCompleted(const TradeCompletion&);
    void OnFailed(const TradeFailure& failure);

    void OnThingsChanged() override;
    void OnPetsChanged() override;
    void OnTimer(int32_t, uintptr_t) override;

    void Answer(TradeReply::Answer answer);
    void ForgetAsker();
    void Begin(const GameObject& partner);
    void OnVisitEnded();
    // The player reads why.
    void Break();
    void Reset();

    Side& Get(TradeSide side) { return Sides[size_t(side)]; }
    const Side& Get(TradeSide side) const { return Sides[size_t(side)]; }
    bool IsWaiting() const;
    void Await();
    // After a wish of his, and after an answer of the server.
    void Follow(bool isAsked);
    void Follow(OfferChange change);
    void SendLock();
    void SetLocked(TradeSide side);
    void SetOtherThing(size_t slot, std::shared_ptr<const Thing> thing);
    void SetOtherPet(size_t slot, std::shared_ptr<const PetRecord> pet);
    bool MayOtherChange();
    void TellChanged();

    Stage Now = Stage::None;
    NpcVisit Visit{[this] { OnVisitEnded(); }, Reach}; // whoever asks, or trades
    uint32_t Asker = 0;                                // 0 for nobody
    ObjectRef Invited;                                 // may begin a trade: the player has asked him, or accepted
    uint64_t InvitationTime = 0;
    std::u16string PartnerName;
    bool RefusesAll = false;

    std::array<Side, 2> Sides;
    OfferedThings Things;
    OfferedPets Pets;
    std::optional<uint32_t> AskedMoney; // the lock follows its answer
    bool IsConfirming = false;
    bool IsToldWhy = false;  // it ends
    uint64_t LastChange = 0; // of the other one's offer
    TradeLog Log;
    Register<ITradeEvent> Listeners;
};
