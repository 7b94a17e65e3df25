#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "logic/bag/UseItemManager.h"
#include "logic/pet/PetObjectManager.h"
#include "logic/pet/PetSysScript.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/object/PetConfig.h"
#include "records/PetRecords.h"

// The player's pets: up to five, one of which may be out in the world with him. He hatches, catches, feeds, refines and
// releases them by asking the server, and reads why not.
class PetSysManager final : public GameManager,
                            public RecordReceiver,
                            public IMapEvent,
                            public IUseItemCheck,
                            public ITimer,
                            public Singleton<PetSysManager>
{
public:
    static constexpr size_t MostPets = 5;

    void SetUp() override;
    void Release() override;

    const std::vector<Ref<PetData>>& GetPetList() const { return Pets; }
    PetData* FindPet(uint32_t id) const; // null for none
    // The one that is out; 0 and null for none.
    uint32_t GetMainPetId() const;
    PetData* GetMainPet() const { return FindPet(GetMainPetId()); }

    void RequestHatch(ThingLock egg, ThingLock nest = {});
    // The selected monster, with that thing.
    void RequestCatch(const ThingPlace& trap);
    void RequestCallOut(uint32_t id);
    void RequestRecall();
    // With the first food for that in his bag.
    void RequestRestore(uint32_t id, PetNeed need);
    // He is asked first: both take the pet from him. Refining makes a soul of it, with so many things that help.
    void AskReleasePet(uint32_t id);
    void AskArtifice(uint32_t id, uint32_t aid, uint16_t aidCount);

    // The server has taken it out of the world, or given it something else to do.
    void Recall(uint32_t id);

    // It lies in a stall or a trade, and can do nothing else. See PetLock.
    static constexpr uint8_t InStall = 1, InTrade = 2;
    bool LockPet(uint32_t id, uint8_t place); // false when it is busy
    void UnlockPet(uint32_t id);

private:
    void OnList(const PetListNotice& list);
    void OnCatchAnswer(const CatchAnswer& answer);
    void OnGained(const PetGained& gained);
    void OnReleased(const PetReleased& released);
    void OnCalledOut(const PetCalledOut& called);
    void OnDismissed(const PetDismissed& dismissed);
    void OnRefined(const PetRefined& refined);

    void OnMapEntered() override { ShowMainPet(); }
    bool CanUseItem(const Item& item) override;

    const char* CheckRelease(const PetData& pet) const;
    const char* CheckCallOut(const PetData& pet) const;
    const char* CheckArtifice(const PetData& pet) const;
    void RequestRelease(uint32_t id);
    void RequestArtifice(uint32_t id, uint32_t aid, uint16_t aidCount);
    void ShowMainPet();
    void Hold(ThingLock thing);
    void FreeThings();
    void OnTimer(int32_t, uintptr_t) override { FreeThings(); }

    std::vector<Ref<PetData>> Pets;
    std::vector<ThingLock> Used; // for what he has asked for, until an answer comes or nobody waits for it any more
    PetObjectManager Objects;
    PetSysScript Scripts;
};
