/*
 * Lets up to 1000 lines through in each second of the clock, the last of them replaced by a
 * notice.
 */
#include "Lib_Base/Inc/LineLimit.h"

#include "platform/Clock.h"

bool LineLimit::Admits(std::string& line)
{
    constexpr uint32_t most = 1000;
    uint64_t second = Clock::Milliseconds() / 1000;
    Count = second == Second ? Count + 1 : 1;
    Second = second;
    if (Count == most)
    {
        line = "too many lines; the others of this second are left out";
    }
    return Count <= most;
}
