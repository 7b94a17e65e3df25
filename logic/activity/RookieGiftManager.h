#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ActivityRecords.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

class Thing;

// One of the presents that a new player gets, one after the other.
struct RookieGiftRecord
{
    static constexpr size_t CallingCount = 4;

    std::string Texture;                           // with its picture
    std::vector<int32_t> Icon;                     // in it: left, top, right, bottom
    std::u16string GiftName, Message, OverMessage; // the last one once he can have it
    uint32_t Money = 0, BindMoney = 0, Exp = 0, EquipEnergy = 0;
    std::vector<int32_t> NormalThing;                           // numbers of ThingInfo
    std::array<std::vector<int32_t>, CallingCount> ClassThings; // the same, for warriors, archers, mages and poets
};

class IRookieGiftEvent : public virtual ListenerBase
{
public:
    // There is another one, or none any more.
    virtual void OnGiftChanged() = 0;
    // Each second; with 0 he can have it.
    virtual void OnGiftCountDown(uint32_t seconds) = 0;
    // He has it. GetGift() still has it during this call.
    virtual void OnGiftGiven() = 0;

protected:
    ~IRookieGiftEvent() = default;
};

// The present that the server has for the player, and how long he has to wait for it.
class RookieGiftManager final : public GameManager, public RecordReceiver, public Singleton<RookieGiftManager>
{
public:
    void SetUp() override;
    void SlowTick() override;

    void AddListener(IRookieGiftEvent* listener) { Listeners.Add(listener); }

    const RookieGiftRecord* GetGift() const { return Gift; } // null for none
    // All that the player gets, with his calling.
    std::vector<const Thing*> GetThings() const;

    // Asks for it, once the time is over and if the bag has room. He reads why not, and can try again with the next 0.
    void RequestDraw();

private:
    void OnState(const RookieGiftState& state);
    void OnAnswer(const RookieGiftAnswer& answer);
    void SetGift(const RookieGiftRecord* gift);

    std::map<uint32_t, RookieGiftRecord> Gifts; // by number
    const RookieGiftRecord* Gift = nullptr;
    bool IsNew = false; // and nobody has heard of it
    CountDownTimer Time;
    CMSTimer Answer;              // started once he has asked for it
    std::optional<uint32_t> Told; // of its seconds
    Register<IRookieGiftEvent> Listeners;
};
