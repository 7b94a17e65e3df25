#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/automation/AutomaticUse.h"
#include "logic/world/map/IMapEvent.h"
#include "logic/world/object/ObjectRef.h"
#include "records/AutomationRecords.h"

#include <array>

struct DeathNotice;

class IAutoFightEvent : public virtual ListenerBase
{
public:
    // He has begun or ended, or wants it in another way.
    virtual void OnAutoFightChanged() = 0;

protected:
    ~IAutoFightEvent() = default;
};

// Lets the player fight on his own around the place where he has begun, as long as the server allows it and his energy
// lasts. He does nothing that he could not do by hand.
class AutoFightLogic final : public GameManager,
                             public RecordReceiver,
                             public IMapEvent,
                             public Singleton<AutoFightLogic>
{
public:
    void SetUp() override;
    void SlowTick() override;
    void Release() override;

    void AddListener(IAutoFightEvent* listener) { Listeners.Add(listener); }

    // Asks the server. The player reads why not.
    void Start();
    void Stop();
    void Toggle() { Running ? Stop() : Start(); }
    bool IsRunning() const { return Running; }

    const AutoFightOptions& GetOptions() const { return Options; }
    // The server keeps them from now on.
    void SetOptions(const AutoFightOptions& options);
    // Only those that he has learned, each once.
    void SetSkill(size_t slot, uint16_t skill);
    void ClearSkill(size_t slot) { SetSkill(slot, 0); }
    void SetItem(uint32_t thing);
    void ClearItem() { SetItem(0); }

    glm::vec2 GetAnchor() const { return Anchor; }
    float GetRadius() const { return Options.Radius == 0 ? AutoFightOptions::FarthestRadius : Options.Radius; }
    uint32_t GetMinutesLeft() const;

private:
    void OnState(const AutoFightState& state);
    void OnCost(const AutoFightCost& cost);
    void OnOptions(const AutoFightOptions& options);
    void OnDeath(const DeathNotice& notice);
    void OnMapUnloading() override { Stop(); }
    void OnLineChanged(uint8_t) override { Stop(); }
    void OnMainPlayerLed() override { Stop(); }

    static bool MayFight();
    static bool IsHeldUp();
    void SetRunning(bool isRunning);
    void TellChanged();

    GameObject* ChooseTarget();
    GameObject* FindNearestFoe() const;
    bool IsWorthFighting(const GameObject& object) const;
    bool MakesProgress(const GameObject& target);
    void GiveUp(const GameObject& target);
    void Fight(GameObject& target);
    bool UseSkills(GameObject& target);
    void ReturnToAnchor();
    void RefillEnergy();

    bool Running = false;
    BehaviorMutexKey Key;
    AutoFightOptions Options;
    uint32_t MinuteCost = 0;
    glm::vec2 Anchor{0.0f};

    struct Opponent
    {
        ObjectRef Foe;
        uint32_t HP = 0;
        float Distance = 0; // the smallest so far
        CMSTimer Patience;  // without progress
    };
    Opponent Present;
    struct Unreachable
    {
        ObjectRef Foe;
        CMSTimer Time;
    };
    std::vector<Unreachable> GivenUp;

    CMSTimer Pause; // between two of his actions
    std::array<CMSTimer, AutoFightOptions::SkillCount> Intervals;
    AutomaticUse EnergyItem;
    Register<IAutoFightEvent> Listeners;
};
