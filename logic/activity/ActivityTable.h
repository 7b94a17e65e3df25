#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <array>
#include <cstdint>
#include <glm/vec2.hpp>
#include <map>
#include <string>
#include <vector>

// 24:00 is the end of the day.
struct TimeOfDay
{
    auto operator<=>(const TimeOfDay&) const = default;
    int32_t GetMinutes() const { return Hour * 60 + Minute; }

    uint8_t Hour = 0, Minute = 0;
};

// Something that happens at certain times, and who has it for the player.
struct ActivityRecord
{
    bool IsWholeDay() const { return BeginTime == TimeOfDay{0, 0} && EndTime == TimeOfDay{24, 0}; }
    // Whether it has begun, or begins within so many hours, and does not end before they are over. One that ends at an
    // earlier time of day than it begins goes on over midnight.
    bool IsOpen(uint8_t withinHours = 0) const;
    bool IsOpenAt(int64_t calendarSeconds, uint8_t withinHours = 0) const;

    uint8_t MinLevel = 0, MaxLevel = 0;
    uint8_t Star = 0;    // up to five
    uint8_t WeekDay = 0; // a bit for each on which it begins, from Sunday on
    TimeOfDay BeginTime, EndTime;
    uint32_t GiverMap = 0;
    glm::i16vec2 GiverPos{0};
    uint32_t Total = 0;               // how often one can take part; 0 for no limit
    std::array<uint32_t, 8> Reward{}; // numbers of ThingInfo; 0 for none
    std::u16string Title, ShowGiver, Hard, Description;
};

// "Activities.xml", by their numbers, without its texts.
std::map<uint32_t, ActivityRecord> ReadActivities(const XMLBase& table);

// "Activities.xml" and its texts.
class ActivityTable final : public Singleton<ActivityTable>
{
public:
    ActivityTable();

    const ActivityRecord* Find(uint32_t activity) const; // null when there is none
    // Those for players of that level.
    std::vector<uint32_t> CollectForLevel(uint8_t level) const;

private:
    std::map<uint32_t, ActivityRecord> Activities;
};
