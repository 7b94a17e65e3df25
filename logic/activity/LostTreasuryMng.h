#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainers.h"
#include "records/ActivityRecords.h"

#include <glm/vec2.hpp>

// What a treasure map says. Its description reads "tool,map,x,z;words".
struct TreasureMap
{
    // Nothing for other things, and for one that nobody has read to the player yet.
    static std::optional<TreasureMap> Read(const Thing& thing);

    uint32_t Tool; // the thing to dig with
    uint32_t Map;
    glm::vec2 Place;
    std::u16string Words;
};

class ILostTreasuryEvent : public virtual ListenerBase
{
public:
    virtual void OnDigResult(uint8_t result) = 0;

protected:
    ~ILostTreasuryEvent() = default;
};

// Digging for a treasure, where a map says.
class LostTreasuryMng final : public GameManager, public RecordReceiver, public Singleton<LostTreasuryMng>
{
public:
    void SetUp() override;

    void AddListener(ILostTreasuryEvent* listener) { Listeners.Add(listener); }

    enum class Result
    {
        Sent = 0,
        NoTool = 1,
        BagFull = 2,
        Busy = 3, // he digs already, or something else holds the map
        NoMap = 4
    };
    // With that map in the bag, which is held until the server has answered.
    Result RequestDig(const ThingPlace& place);

private:
    void OnAnswer(const DigAnswer& answer);

    ThingLock Map;
    Register<ILostTreasuryEvent> Listeners;
};
