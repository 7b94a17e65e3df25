#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

// What runs out in an instance: a place that the server has made for the player's team alone.
enum class RepetitionState : uint8_t
{
    None,
    Running,      // the time for it
    OutsideTeam,  // until the player has to leave, because he has left his team
    AwaitsReset,  // until it begins anew
    EverybodyGoes // until all have to leave
};

template <uint16_t Number, size_t Offset, RepetitionState State>
struct RepetitionCountDown
{
    static constexpr uint16_t Identifier = Number;
    static constexpr RepetitionState What = State;
    explicit RepetitionCountDown(ByteReader& reader)
    {
        reader.Skip(Offset);
        Seconds = reader.Read<uint32_t>();
    }
    uint32_t Seconds;
};

struct RepetitionSync
{
    static constexpr uint16_t Identifier = 25604;
    explicit RepetitionSync(ByteReader& reader)
    {
        reader.Skip(11);
        Code = reader.Read<uint8_t>();
        Seconds = reader.Read<uint32_t>();
    }
    uint8_t Code;
    uint32_t Seconds;
};

struct RepetitionResult
{
    static constexpr uint16_t Identifier = 25602;
    explicit RepetitionResult(ByteReader& reader)
    {
        reader.Skip(6);
        IsComplete = reader.Read<uint8_t>() != 0;
    }
    bool IsComplete;
};

struct RepetitionPrompt
{
    static constexpr uint16_t Identifier = 25605;
    explicit RepetitionPrompt(ByteReader& reader)
    {
        reader.Skip(10);
        Code = reader.Read<uint8_t>();
    }
    uint8_t Code;
};

struct RepetitionProgress
{
    static constexpr uint16_t Identifier = 25610;
    explicit RepetitionProgress(ByteReader& reader)
    {
        reader.Skip(12);
        Count = reader.Read<uint32_t>();
        Total = reader.Read<uint32_t>();
    }
    uint32_t Count, Total;
};

class IRepetitionEvent : public virtual ListenerBase
{
public:
    // Once a second. Without a state it is over.
    virtual void OnRepetitionTime(RepetitionState state, uint32_t seconds) = 0;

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
    // What runs out then; empty without a state.
    static std::u16string GetText(RepetitionState state);

private:
    template <typename Notice>
    void OnCountDown(const Notice& notice)
    {
        Begin(Notice::What, notice.Seconds);
    }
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
