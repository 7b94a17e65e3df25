#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Numbers as content files write them: blanks in front are skipped, the number ends at the first other character, and
// a text without one is 0. An integer that does not fit gives the nearest that does; such a float gives 0.
int32_t ToInt(std::string_view text);
float ToFloat(std::string_view text);
