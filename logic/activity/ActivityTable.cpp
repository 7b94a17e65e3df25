/*
 * Reads the activities from two XML files and tells which of them fit a level and whether one is
 * open. The rules are read first, since the localized texts are then added to the records by their
 * id. Opening times are compared in minutes from the midnight of the day on which an activity
 * begins, so that one can go on past the next midnight.
 */
#include "logic/activity/ActivityTable.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "platform/Clock.h"

namespace
{
// "9:05"
void ReadTime(const XMLRow& row, const char* name, TimeOfDay& time)
{
    std::string_view text;
    if (row.Read(name, text))
    {
        // "9:05" gives "9" and "05". Without a colon the whole text is the hour and the minutes
        // get an empty text; the inner min keeps substr from starting behind the end, where it
        // would throw.
        const size_t colon = std::min(text.find(':'), text.size());
        time = {uint8_t(ToInt(text.substr(0, colon))), uint8_t(ToInt(text.substr(std::min(colon + 1, text.size()))))};
    }
}

int32_t GetMinutes(const tm& time)
{
    return time.tm_hour * 60 + time.tm_min;
}
}

bool ActivityRecord::IsOpen(uint8_t withinHours) const
{
    return IsOpenAt(TimeTools::GetServerTime(), withinHours);
}

// Open means that it has begun by the end of the span and is not over now. It must also last until
// the end of the span, unless it is a whole-day one. With 0 hours both times are the same moment.
bool ActivityRecord::IsOpenAt(int64_t time, uint8_t withinHours) const
{
    constexpr int32_t day = 24 * 60, week = 7;
    const tm now = Clock::LocalTime(time).value_or(tm()),
             later = Clock::LocalTime(time + withinHours * 3600).value_or(tm());
    // An end that is not after the beginning belongs to the next day: 22:00 to 2:00 becomes 1320
    // to 1560.
    const int32_t begin = BeginTime.GetMinutes(), end = EndTime.GetMinutes() + (EndTime <= BeginTime ? day : 0);
    // Yesterday's may go on, and tomorrow's may begin soon.
    for (const int32_t daysAgo : {-1, 0, 1})
    {
        // Both times count from the midnight of the day tried. At 1:00, yesterday's activity sees
        // 60 + 1440 = 1500, which is before 1560, so it is still open. A different weekday adds
        // one day to the later time, so the span may pass one midnight at most.
        const int32_t first = GetMinutes(now) + daysAgo * day,
                      last = GetMinutes(later) + (daysAgo + (later.tm_wday != now.tm_wday)) * day;
        // Bit 0 is Sunday, as in tm_wday. On a Monday, yesterday is (1 + 7 - 1) % 7 = 0 and
        // tomorrow (1 + 7 + 1) % 7 = 2; the added week keeps the number from being negative.
        const bool isItsDay = (WeekDay >> (now.tm_wday + week - daysAgo) % week & 1) != 0;
        if (isItsDay && begin <= last && first < end && (last <= end || IsWholeDay()))
        {
            return true;
        }
    }
    return false;
}

std::map<uint32_t, ActivityRecord> ReadActivities(const XMLBase& table)
{
    std::map<uint32_t, ActivityRecord> activities;
    for (const XMLRow& row : table.GetRows())
    {
        uint32_t id = 0;
        if (!row.Read("ID", id))
        {
            continue;
        }
        // Creates the record when the id is new; a second row with the same id goes into the same
        // one.
        ActivityRecord& activity = activities[id];
        row.Read("MinLevel", activity.MinLevel);
        row.Read("MaxLevel", activity.MaxLevel);
        row.Read("Star", activity.Star);
        row.Read("WeekDay", activity.WeekDay);
        row.Read("GiverMap", activity.GiverMap);
        row.Read("Total", activity.Total);
        row.Read("Reward", activity.Reward);
        std::array<int16_t, 2> place{};
        row.Read("GiverPos", place);
        activity.GiverPos = {place[0], place[1]};
        ReadTime(row, "BeginTime", activity.BeginTime);
        ReadTime(row, "EndTime", activity.EndTime);
    }
    return activities;
}

ActivityTable::ActivityTable()
{
    const ClientConfig& config = ClientConfig::Instance();
    XMLBase table, texts;
    table.Load(config.GetSysSettingsPath() + "Activities.xml");
    Activities = ReadActivities(table);
    texts.Load(config.GetLocalizationPath() + "Text/ActivitiesText.xml");
    for (const XMLRow& row : texts.GetRows())
    {
        uint32_t id = 0;
        // Texts for an id without rules are dropped, so they can't add an activity to the table.
        if (ActivityRecord* activity = row.Read("ID", id) ? FindMapValue(Activities, id) : nullptr)
        {
            row.Read("Title", activity->Title);
            row.Read("ShowGiver", activity->ShowGiver);
            row.Read("Hard", activity->Hard);
            row.Read("Description", activity->Description);
        }
    }
}

// Null for an id that the table doesn't have.
const ActivityRecord* ActivityTable::Find(uint32_t activity) const
{
    return FindMapValue(Activities, activity);
}

// Both limits belong to the range: 30 to 50 fits levels 30 and 50. The ids come out ascending, as
// the map keeps them.
std::vector<uint32_t> ActivityTable::CollectForLevel(uint8_t level) const
{
    std::vector<uint32_t> fitting;
    for (const auto& [id, activity] : Activities)
    {
        if (activity.MinLevel <= level && level <= activity.MaxLevel)
        {
            fitting.push_back(id);
        }
    }
    return fitting;
}
