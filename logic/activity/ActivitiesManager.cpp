#include "logic/activity/ActivitiesManager.h"

#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/object/GameObjectManager.h"
#include "records/ReadList.h"

#include <algorithm>
#include <array>

ActivityCounts::ActivityCounts(ByteReader& reader)
{
    reader.Skip(4);
    const auto readCount = [](ByteReader& entry)
    {
        const auto activity = entry.Read<uint32_t>();
        const auto count = entry.Read<uint16_t>();
        entry.Skip(2);
        return std::pair(activity, count);
    };
    for (const auto& [activity, count] : ReadList(reader, reader.Read<uint32_t>(), readCount))
    {
        Counts[activity] = count;
    }
}

void ActivitiesManager::SetUp()
{
    ActivityTable::Instance(); // read now, and not when somebody asks
    Receive(&ActivitiesManager::OnCounts);
}

void ActivitiesManager::RequestActivities()
{
    constexpr size_t most = 250;
    Activities = ActivityTable::Instance().CollectForLevel(uint8_t(GetMainPlayer().GetLevel()));
    MessageRecord record(28800);
    const size_t count = std::min(Activities.size(), most);
    record.Write(uint32_t(count));
    for (size_t i = 0; i < count; ++i)
    {
        record.Write(Activities[i]);
    }
    SendRecord(std::move(record));
}

uint16_t ActivitiesManager::GetCount(uint32_t activity) const
{
    const uint16_t* count = FindMapValue(Counts, activity);
    return count ? *count : 0;
}

// What is open now stands above, the best of it first.
void ActivitiesManager::OnCounts(const ActivityCounts& answer)
{
    Counts = answer.Counts;
    Sort(Order::Time, true);
    Sort(Order::Star, true);
    std::ranges::stable_partition(Activities,
                                  [](uint32_t activity) { return ActivityTable::Instance().Find(activity)->IsOpen(); });
    Sorting.reset();
    Listeners.Notify([](IActivityGuideEvent& listener) { listener.OnActivitiesReady(); });
}

void ActivitiesManager::SortBy(Order order)
{
    IsDescending = std::exchange(Sorting, order) != order || !IsDescending;
    Sort(order, IsDescending);
}

void ActivitiesManager::Sort(Order order, bool isDescending)
{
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
