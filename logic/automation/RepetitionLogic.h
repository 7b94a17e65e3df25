#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/RepetitionRecords.h"

// The time that runs out in an instance, a place that the server has made for the player's team alone.
enum class RepetitionState : uint8_t
{
    None,
    Running,      // the time for it
    OutsideTeam,  // until the player has to leave, because he has left his team
    AwaitsReset,  // until it begins anew
    EverybodyGoes // until all have to leave
};

class IRepetitionEvent : public virtual ListenerBase
{
public:
    // Once a second. Without a state it is over.
    virtual void OnRepetitionTime(RepetitionState state, uint32_t seconds) = 0;
    // How far the player is, in words.
    virtual void OnRepetitionProgress(const std::u16string& /*text*/) {}

protected:
    ~IRepetitionEvent() = default;
};

// Tells the player what the server says of his instance: how long it lasts, how far he is, and how it has ended.
class RepetitionLogic final : public GameManager, public RecordReceiver, public Singleton<RepetitionLogic>
{
public:
    void SetUp() override;
    void SlowTick() override;

    void AddListener(IRepetitionEvent* listener) { Listeners.Add(listener); }

    // It begins, when the player leads his team.
    void RequestActivate();
    // The name of the time that runs out then; empty without a state.
    static std::u16string GetText(RepetitionState state);

private:
    void OnExclusion(const RepetitionExclusion& exclusion) { Begin(RepetitionState::OutsideTeam, exclusion.Seconds); }
    void OnClosing(const RepetitionClosing& closing) { Begin(RepetitionState::EverybodyGoes, closing.Seconds); }
    void OnSync(const RepetitionSync& sync);
    void OnResult(const RepetitionResult& result);
    void OnPrompt(const RepetitionPrompt& prompt);
    void OnProgress(const RepetitionProgress& progress);

    void Begin(RepetitionState state, uint32_t seconds);
    void Tell(uint32_t seconds);

    RepetitionState State = RepetitionState::None;
    CountDownTimer Remaining;
    uint32_t Told = 0; // seconds
    Register<IRepetitionEvent> Listeners;
};
