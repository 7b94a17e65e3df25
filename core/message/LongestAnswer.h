#pragma once

#include <cstdint>

// Milliseconds. Then nobody waits any more for what the server says to a wish.
constexpr uint32_t LongestAnswer = 10'000;
