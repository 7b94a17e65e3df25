#pragma once

#include <cstddef>
#include <string_view>

// Lines of the game on the standard output. They wait until the frame ends, or until somebody reads them; once there
// are many, further ones are lost. Logic thread only.
[[gnu::format(printf, 1, 2)]] void PrintLine(const char* format, ...);

void FlushOutput();

// Writes to a standard stream what its reader takes at once, and answers how much that was: a launcher that reads
// nothing, or a halted terminal, must not hold up the game. Safe on every thread.
size_t WriteAtOnce(int stream, std::string_view text);
