#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

struct DoubleExpState
{
    static constexpr uint16_t Identifier = 22320;
    explicit DoubleExpState(ByteReader& reader)
    {
        reader.Skip(4);
        IsOn = reader.Read<uint8_t>() != 0;
        reader.Skip(3);
        reader.ReadAll(UserSeconds, SystemSeconds);
    }
    bool IsOn;
    int32_t UserSeconds, SystemSeconds;
};

struct DoubleExpUsedUp
{
    static constexpr uint16_t Identifier = 22323;
    explicit DoubleExpUsedUp(ByteReader&) {}
};

class IDoubleExpEvent : public virtual ListenerBase
{
public:
    virtual void OnDoubleExpChanged() = 0;
    virtual void OnDoubleExpUsedUp() = 0;

protected:
    ~IDoubleExpEvent() = default;
};

// The time in which the player's fights count twice: some is his own, and some a present of the server. He begins and
// stops it as he likes.
class DoubleExpManager final : public GameManager, public RecordReceiver, public Singleton<DoubleExpManager>
{
public:
    void SetUp() override;

    void AddListener(IDoubleExpEvent* listener) { Listeners.Add(listener); }

    bool IsOn() const { return On; }
    // In seconds.
    uint32_t GetUserTime() const { return UserSeconds; }
    uint32_t GetSystemTime() const { return SystemSeconds; }

    // Nothing happens when it is on already. False without any time.
    bool RequestStart() const;
    void RequestStop() const;

private:
    void OnState(const DoubleExpState& state);
    void OnUsedUp(const DoubleExpUsedUp&);

    bool On = false;
    uint32_t UserSeconds = 0, SystemSeconds = 0;
    Register<IDoubleExpEvent> Listeners;
};
