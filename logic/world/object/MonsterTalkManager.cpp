/*
 * Reads what monsters say from the localized table and hands it to scripts. SetUp fills a map from
 * monster type and event to lines, which are themselves sorted by their id. Both lookups go
 * through FindLines and give an empty text when nothing is found.
 */
#include "logic/world/object/MonsterTalkManager.h"

#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/RandomGen.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <iterator>

using enum MonsterTalkEvent;

// SetUp looks only for the row names in this list, so an event without an entry here gets no
// lines.
constexpr std::pair<std::string_view, MonsterTalkEvent> Events[] = {
    {"OnDead", OnDead}, {"OnRefresh", OnRefresh},       {"OnEnterFight", OnEnterFight},
    {"OnAI", OnAI},     {"OnLeaveFight", OnLeaveFight}, {"OnKillPlayer", OnKillPlayer},
};

void MonsterTalkManager::SetUp()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetLocalizationPath() + "Text/MonsterTalk.xml");
    for (XMLRow monster : table.GetRows())
    {
        uint32_t type = 0;
        IF_OK(monster.Read("MonsterTypeID", type))
        {
            for (const auto& [name, event] : Events)
            {
                // The brackets create an entry for each event, even when the monster has no lines
                // for it. A second row for the same monster adds to the first.
                ReadLines(monster, name, Talks[{type, event}]);
            }
        }
    }
    LuaSystem& scripts = LuaSystem::Instance();
    // Scripts pass the event as a plain number. One that is no event, such as 3, matches no key
    // and gives an empty text.
    scripts.Bind("MonsterTalkAPI.getMonsterTalk", [](uint32_t type, uint32_t event, int32_t line)
                 { return Instance().GetTalk(type, MonsterTalkEvent(event), line); });
    scripts.Bind("MonsterTalkAPI.getRandomMonsterTalk",
                 [](uint32_t type, uint32_t event) { return Instance().GetRandomTalk(type, MonsterTalkEvent(event)); });
}

void MonsterTalkManager::ReadLines(const XMLRow& monster, std::string_view event, Lines& lines)
{
    for (XMLRow row : monster.GetRows(event))
    {
        for (XMLRow line : row.GetRows())
        {
            int32_t id = 0;
            std::u16string text;
            if (line.Read("ID", id) && line.Read("Content", text))
            {
                // A later line with the same ID replaces the earlier one.
                lines[id] = std::move(text);
            }
        }
    }
}

const MonsterTalkManager::Lines* MonsterTalkManager::FindLines(uint32_t monsterType, MonsterTalkEvent event) const
{
    return FindMapValue(Talks, std::pair(monsterType, event));
}

std::u16string MonsterTalkManager::GetTalk(uint32_t monsterType, MonsterTalkEvent event, int32_t line) const
{
    const Lines* lines = FindLines(monsterType, event);
    const std::u16string* text = lines ? FindMapValue(*lines, line) : nullptr;
    return text ? *text : u"";
}

std::u16string MonsterTalkManager::GetRandomTalk(uint32_t monsterType, MonsterTalkEvent event) const
{
    const Lines* lines = FindLines(monsterType, event);
    return lines && !lines->empty()
               ? std::next(lines->begin(), nsTool::RandomGen::Random(uint32_t(lines->size())))->second
               : u"";
}
