#pragma once

#include "Lib_Base/Inc/ByteReader.h"

#include <vector>

enum class LineState : uint8_t
{
    Closed,
    Normal,
    Busy,
    Full,
    Unknown
};

// A copy of the world on a game server.
struct ServerLine
{
    bool IsOpen() const { return State == LineState::Normal || State == LineState::Busy; }

    uint8_t Id;
    LineState State;
};

// As records hold them.
std::vector<ServerLine> ReadServerLines(ByteReader& reader, size_t count);
