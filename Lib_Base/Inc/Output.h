#pragma once

// Lines of the game on the standard output. They wait until the frame ends. Logic thread only.
[[gnu::format(printf, 1, 2)]] void PrintLine(const char* format, ...);

void FlushOutput();
