#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "logic/pet/PetEventHub.h"
#include "logic/pet/PetLock.h"
#include "logic/talk/NpcVisit.h"
#include "logic/thing/ThingContainers.h"
#include "logic/trade/TradeRecords.h"

#include <array>
#include <deque>

class ITradeEvent : public virtual ListenerBase
{
public:
    // Who asks the player for a trade, until it is accepted or refused; null when nobody does any longer.
    virtual void OnTradeWanted(const PlayerObject* /*asker*/) {}
    virtual void OnTradeOpened(bool /*isOpen*/) {}
    // What one of them offers, or how far they are.
    virtual void OnTradeChanged() {}

protected:
    ~ITradeEvent() = default;
};

enum class TradeSide : size_t
{
    Own,
    Other
};

// What has happened in a trade.
struct TradeLogRecord
{
    enum class Kind
    {
        Added,
        Removed,
        Money,
        Locked,
        Confirmed
    };
    TradeSide Side;
    Kind What;
    size_t Slot = 0;
    std::shared_ptr<const Thing> Copy{}; // as it was then
    std::shared_ptr<const PetRecord> Pet{};
    uint32_t Amount = 0;
    uint32_t Number = 0; // in this trade
    int64_t Time = 0;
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
    static constexpr int32_t SlotCount = 5, PetSlotCount = 3;

    void SetUp() override;
    void Release() override;

    void AddListener(ITradeEvent* listener) { Listeners.Add(listener); }

    // The player reads why not.
    void RequestTrade(const GameObject& partner);
    void RequestTrade(const std::u16string& name);
    // Whoever asks him.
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
    int32_t FindFreeSlot() const; // -1 without any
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

    const Thing* GetThing(TradeSide side, int32_t slot) const;  // null for an empty slot
    const PetRecord* GetPet(TradeSide side, size_t slot) const; // the same
    uint32_t GetMoney(TradeSide side) const { return Get(side).Money; }
    bool IsLocked(TradeSide side) const { return Get(side).IsLocked; }
    const std::deque<TradeLogRecord>& GetLog() const { return Log; } // the latest at the end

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
    struct OwnSlot
    {
        ThingLock Asked, Offered;
        ThingRecord Shown{}; // what is offered
        bool IsLeaving = false;
    };
    struct OwnPet
    {
        PetLock Lock;
        bool IsOffered = false; // the server knows of it
        bool IsWaiting = false; // to be offered, or to be taken back
    };
    struct Trade
    {
        std::array<Side, 2> Sides;
        std::array<OwnSlot, SlotCount> OwnThings;
        std::array<std::shared_ptr<const Thing>, SlotCount> OtherThings;
        std::array<OwnPet, PetSlotCount> OwnPets;
        std::array<std::shared_ptr<const PetRecord>, PetSlotCount> OtherPets;
    };

    void OnInvitation(const TradeInvitation& invitation);
    void OnReply(const TradeReply& reply);
    void OnThingAnswer(const TradeThingAnswer& answer);
    void OnRemovalAnswer(const TradeRemovalAnswer& answer);
    void OnMoneyAnswer(const TradeMoneyAnswer& answer);
    void OnOtherThing(const TradeThingNotice& notice);
    void OnOtherRemoval(const TradeNotice<24106>& notice);
    void OnOtherMoney(const TradeMoneyNotice& notice);
    void OnPetAnswer(const TradePetAnswer<24112>& answer);
    void OnPetRemovalAnswer(const TradePetAnswer<24113>& answer);
    void OnOtherPet(const TradePetNotice& notice);
    void OnOtherPetRemoval(const TradePetRemoval& notice);
    void OnLocked(const TradeNotice<24109>& notice) { SetLocked(notice.Value ? TradeSide::Other : TradeSide::Own); }
    void OnConfirmed(const TradeNotice<24110>& notice);
    void OnCancelled(const TradeNotice<24101>& notice);
    void OnCompleted(const TradeCompletion&);
    void OnFailed(const TradeNotice<24116>& notice);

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

    Side& Get(TradeSide side) { return Offers.Sides[size_t(side)]; }
    const Side& Get(TradeSide side) const { return Offers.Sides[size_t(side)]; }
    bool IsWaiting() const;
    void Await();
    void SendLock();
    void SetLocked(TradeSide side);
    void SetOtherThing(size_t slot, std::shared_ptr<const Thing> thing);
    void SetOtherPet(size_t slot, std::shared_ptr<const PetRecord> pet);
    // What lies there from now on, and where the log keeps it.
    template <typename Offer>
    void SetOther(std::shared_ptr<const Offer>& there, std::shared_ptr<const Offer> now, size_t slot,
                  std::shared_ptr<const Offer> TradeLogRecord::*copy);
    bool MayOtherChange();
    void Note(TradeLogRecord record);
    void TellChanged();
    void TellResult() const;
    bool HasRoomForPets() const;

    Stage Now = Stage::None;
    NpcVisit Visit{[this] { OnVisitEnded(); }, Reach}; // whoever asks, or trades
    uint32_t Asker = 0;                                // 0 for nobody
    ObjectRef Invited;                                 // may begin a trade: the player has asked him, or accepted
    uint64_t InvitationTime = 0;
    std::u16string PartnerName;
    bool RefusesAll = false;

    Trade Offers;
    std::optional<uint32_t> AskedMoney; // the lock follows its answer
    bool IsConfirming = false;
    bool IsToldWhy = false;  // it ends
    uint64_t LastChange = 0; // of the other one's offer
    std::deque<TradeLogRecord> Log;
    Register<ITradeEvent> Listeners;
};
