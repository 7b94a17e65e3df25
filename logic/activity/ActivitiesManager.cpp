/*
 * Keeps the ids of the activities that fit the player's level, and puts them in order.
 * RequestActivities fills the list from ActivityTable and sends it to the server; the answer
 * arrives in OnCounts, which sorts the list and tells the listeners. The ids come from the table,
 * so what Find returns for them is used without a check for null.
 */
#include "logic/activity/ActivitiesManager.h"

#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>
#include <array>

void ActivitiesManager::SetUp()
{
    ActivityTable::Instance(); // read now, and not when somebody asks
    Receive(&ActivitiesManager::OnCounts);
}

void ActivitiesManager::RequestActivities()
{
    Activities = ActivityTable::Instance().CollectForLevel(uint8_t(GetMainPlayer().GetLevel()));
    ActivityRequest request{Activities};
    // Only the request is cut to what it can hold; the list stays whole.
    request.Activities.resize(std::min(Activities.size(), ActivityRequest::Most));
    SendRecord(std::move(request));
}

uint16_t ActivitiesManager::GetCount(uint32_t activity) const
{
    const uint16_t* count = FindMapValue(Counts, activity);
    return count ? *count : 0;
}

// Activities that are open now stand above, the best of them first.
void ActivitiesManager::OnCounts(const ActivityCounts& answer)
{
    Counts.clear();
    for (const auto& [activity, count] : answer.Counts)
    {
        Counts[activity] = count;
    }
    // The sorts are stable, so the last step weighs most: open or not, then the stars, then the
    // time.
    Sort(Order::Time, true);
    Sort(Order::Star, true);
    std::ranges::stable_partition(Activities,
                                  [](uint32_t activity) { return ActivityTable::Instance().Find(activity)->IsOpen(); });
    // Forgets the player's choice, so that the next SortBy starts with the greatest again,
    // whichever order it is.
    Sorting.reset();
    Listeners.Notify([](IActivityGuideEvent& listener) { listener.OnActivitiesReady(); });
}

void ActivitiesManager::SortBy(Order order)
{
    // exchange returns the order before: Star, Star, Count sorts descending, ascending,
    // descending.
    IsDescending = std::exchange(Sorting, order) != order || !IsDescending;
    Sort(order, IsDescending);
}

void ActivitiesManager::Sort(Order order, bool isDescending)
{
    // Places of the key that an order doesn't use are 0 and decide nothing. By time, whole-day
    // activities have the greatest key, so they come first when descending.
    const auto getKey = [&](uint32_t id) -> std::array<int32_t, 3>
    {
        const ActivityRecord& activity = *ActivityTable::Instance().Find(id);
        switch (order)
        {
        case Order::Star: return {activity.Star};
        case Order::MinLevel: return {activity.MinLevel};
        case Order::Count: return {GetCount(id)};
        default: return {activity.IsWholeDay(), activity.BeginTime.GetMinutes(), activity.EndTime.GetMinutes()};
        }
    };
    std::ranges::stable_sort(Activities, [&](uint32_t one, uint32_t other)
                             { return isDescending ? getKey(one) > getKey(other) : getKey(one) < getKey(other); });
}
