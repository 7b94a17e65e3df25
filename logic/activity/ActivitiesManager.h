#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/activity/ActivityTable.h"
#include "records/ActivityRecords.h"

#include <optional>

class IActivityGuideEvent : public virtual ListenerBase
{
public:
    // The list of activities has come, with how often the player has taken part.
    virtual void OnActivitiesReady() = 0;

protected:
    ~IActivityGuideEvent() = default;
};

// What there is to do for players of his level, and in which order he reads it.
class ActivitiesManager final : public GameManager, public RecordReceiver, public Singleton<ActivitiesManager>
{
public:
    enum class Order
    {
        Star,
        Time,
        MinLevel,
        Count
    };

    void SetUp() override;

    void AddListener(IActivityGuideEvent* listener) { Listeners.Add(listener); }

    // Asks the server. The listeners hear of the answer, also when nobody has asked.
    void RequestActivities();
    // The greatest first; the same order again turns it round.
    void SortBy(Order order);

    const std::vector<uint32_t>& GetActivities() const { return Activities; }
    uint16_t GetCount(uint32_t activity) const;

private:
    void OnCounts(const ActivityCounts& answer);
    void Sort(Order order, bool isDescending);

    std::vector<uint32_t> Activities;
    std::map<uint32_t, uint16_t> Counts;
    std::optional<Order> Sorting; // as he has asked for
    bool IsDescending = true;
    Register<IActivityGuideEvent> Listeners;
};
