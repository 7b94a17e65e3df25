#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "logic/bag/EquipManage.h"
#include "logic/bag/UseItemManager.h"
#include "logic/pet/PetEventHub.h"
#include "logic/pet/PetLock.h"
#include "logic/skill/SkillMgr.h"
#include "logic/trade/stall/IStallEvent.h"
#include "logic/trade/stall/StallData.h"
#include "logic/world/map/IMapEvent.h"

struct OwnStallEntry;
struct OwnStallSale;
struct StallClosed;
struct StallOpened;
struct StallPriceChanged;
struct StallPurchase;
struct StallRenamed;
struct StallThingPut;
struct StallThingTaken;

// Where the player sells what he has to others. He prepares it as he likes, and nobody hears of it. Once it is open, he
// stays there, and the server makes each change, one after the other. Nothing is ever sold for less than he has typed:
// when the server has another price, the stall closes.
class OwnStall final : public RecordReceiver,
                       public IContainerEvent,
                       public IPetEvent,
                       public IMapEvent,
                       public ISkillPrechecker,
                       public IEquipEquipmentCheck,
                       public IUseItemCheck,
                       public ITimer
{
public:
    explicit OwnStall(Register<IStallEvent>& listeners) : Listeners(listeners) {}
    void SetUp();
    void Release();

    bool IsOpen() const { return IsOn; }
    // For an answer. Until then, or for ten seconds, nothing can be changed.
    bool IsWaiting() const { return IsAsking; }
    const StallData& GetData() const { return Data; }
    std::u16string GetName() const; // one for each player until he has given it another

    // While he looks at it, or it is open, nothing else can be done with what is in it.
    void Hold(bool isLookedAt);

    // So many, and what each of them costs.
    struct Offer
    {
        uint32_t Count, Price;
    };
    // Whether that thing of a bag can lie there; he reads why not.
    bool CanPut(const ThingPlace& place, int32_t cell) const;
    void Put(const ThingPlace& place, int32_t cell, const Offer& offer);
    // Pets are put in, and have their prices, before the stall opens; he reads why not.
    bool CanArrangePets() const;
    // The same for one of them, which has any cell of those for pets.
    bool CanPutPet(uint32_t pet) const;
    void PutPet(uint32_t pet, uint32_t price);
    // Of an entry of his: so many he has, whether they are all for sale or not.
    static uint16_t GetMost(const StallEntry& entry);
    // The thing or pet has that number; another one may lie there by now.
    void ChangeOffer(int32_t cell, uint64_t number, const Offer& offer);
    void Remove(int32_t cell, uint64_t number);

    void Open(const std::u16string& name);
    void Close();
    void Rename(const std::u16string& name);

private:
    void OnOpened(const StallOpened& opened);
    void OnClosed(const StallClosed& closed);
    void OnPut(const StallThingPut& put);
    void OnTaken(const StallThingTaken& taken);
    void OnPriceChanged(const StallPriceChanged& changed);
    void OnRenamed(const StallRenamed& renamed);
    void OnPurchase(const StallPurchase& purchase);
    void OnSale(const OwnStallSale& sale);

    void OnThingsChanged() override { Review(); }
    void OnPetsChanged() override { Review(); }
    void OnMapUnloading() override { End(); }
    void OnMapLoaded(const glm::vec3&) override { End(); } // that it is open may have been told on the way
    void OnLineChanged(uint8_t) override { End(); }
    bool IsForbidden(uint16_t skill, uint8_t level) const override;
    bool CanEquip(int32_t wornSlot, const Equipment& piece) override;
    bool CanUnequip(int32_t wornSlot, const Equipment& piece) override;
    bool CanUseItem(const Item& item) override;
    void OnTimer(int32_t, uintptr_t) override;

    void Await();
    void StopWaiting();
    bool Refuse() const;
    const StallEntry* Find(int32_t cell, uint64_t number) const;
    void Put(int32_t cell, StallEntry entry);
    void Review();
    bool Renew(StallEntry& entry) const;
    bool Adopt(const OwnStallEntry& told, const StallEntry* typed);
    const StallEntry* FindPrepared(const OwnStallEntry& pet) const;
    void Distrust();
    void Begin(const glm::vec2& place);
    void End();
    void LockAll();
    void TellChanged();

    struct Held
    {
        ThingLock Thing{};
        PetLock Pet{};
        explicit operator bool() const { return Thing || Pet; }
    };
    static Held HoldOwn(const StallEntry& entry);

    StallData Data;
    StallData Prepared; // as it was when he opened it
    std::array<Held, StallData::CellCount> Locks;
    std::u16string Name;
    bool IsOn = false, IsLookedAt = false, IsAsking = false;
    // What he has typed for the latest request, and what is on its way into that cell.
    int32_t AskedCell = -1;
    StallEntry Asked;
    Held AskedHold;
    const BehaviorMutexKey Key;
    Register<IStallEvent>& Listeners;
};
