#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

class XMLRow;

// When a monster says something. Scripts know these numbers.
enum class MonsterTalkEvent : uint32_t
{
    OnDead = 1,
    OnRefresh = 2, // it appears
    OnEnterFight = 4,
    OnAI = 8,
    OnLeaveFight = 16,
    OnKillPlayer = 32
};

// The lines of monsters, from "Text/MonsterTalk.xml", for the scripts that let them speak ("MonsterTalkAPI").
class MonsterTalkManager final : public GameManager, public Singleton<MonsterTalkManager>
{
public:
    void SetUp() override;

    // Empty when the monster says nothing then.
    std::u16string GetTalk(uint32_t monsterType, MonsterTalkEvent event, int32_t line) const;
    std::u16string GetRandomTalk(uint32_t monsterType, MonsterTalkEvent event) const;

private:
    using Lines = std::map<int32_t, std::u16string>;
    static void ReadLines(const XMLRow& monster, std::string_view event, Lines& lines);
    const Lines* FindLines(uint32_t monsterType, MonsterTalkEvent event) const;

    std::map<std::pair<uint32_t, MonsterTalkEvent>, Lines> Talks;
};
