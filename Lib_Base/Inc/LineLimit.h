#pragma once

#include <cstdint>
#include <string>

// Lets 1000 lines through in each second of the clock: a flood of them, as a hostile server may cause, would fill the
// disk and hold up every frame.
class LineLimit
{
public:
    // False for a line to leave out. The last one that may pass says that others are missing.
    bool Admits(std::string& line);

private:
    uint64_t Second = 0;
    uint32_t Count = 0;
};
