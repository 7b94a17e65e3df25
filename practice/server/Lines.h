#pragma once

#include "practice/server/Record.h"
#include "practice/server/Server.h"

// The worlds that the player can choose. Their lines count from 1.
struct PracticeGroup
{
    enum class Load : uint8_t
    {
        Closed,
        Normal,
        Busy,
        Full
    };

    // Closed when there is none of that number.
    Load GetLoad(uint8_t line) const { return line - 1u < Lines.size() ? Lines[line - 1u] : Load::Closed; }
    bool IsOpen(uint8_t line) const { return GetLoad(line) == Load::Normal || GetLoad(line) == Load::Busy; }

    uint8_t Id;
    uint16_t Field; // the client gives it back with its choice
    const char16_t* Name;
    uint8_t Preference;
    std::vector<Load> Lines;
};
extern const std::vector<PracticeGroup> PracticeGroups;

// The first one for an id that there is not.
const PracticeGroup& FindPracticeGroup(uint8_t id);

// All lines of a group, two bytes each, from that offset of the record on.
void WriteLines(PracticeRecord& record, size_t offset, const PracticeGroup& group);

// Tells the player in the world of the lines and moves him to the one that he asks for. The group is the one that he
// has chosen.
void ServeLines(PracticeServer& server, std::shared_ptr<const uint8_t> group);
