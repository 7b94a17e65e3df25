#pragma once

#include "practice/Record.h"
#include "practice/Server.h"

// The lines of every server group, as the player finds them.
struct PracticeLine
{
    enum class State : uint8_t
    {
        Closed,
        Normal,
        Busy,
        Full
    };
    uint8_t Id;
    State Load;

    bool IsOpen() const { return Load == State::Normal || Load == State::Busy; }
};
constexpr PracticeLine PracticeLines[] = {
    {1, PracticeLine::State::Normal},
    {2, PracticeLine::State::Busy},
    {3, PracticeLine::State::Full},
    {4, PracticeLine::State::Closed},
};

// The line of that number; null when there is none.
const PracticeLine* FindPracticeLine(uint8_t id);

// All of them, two bytes each, from that offset of the record on.
void WriteLines(PracticeRecord& record, size_t offset);

// Tells the player in the world of the lines and moves him to the one that he asks for.
void ServeLines(PracticeServer& server);
