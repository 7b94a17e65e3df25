#pragma once

#include "Lib_Base/Inc/XMLBase.h"

// A row of a table that stands in three others, with the number that each of those has.
struct NestedRow
{
    XMLRow Row;
    std::array<uint32_t, 3> Numbers{}; // from the outside
};

// In their order; good as long as the table. What is in a row without its number is left out, with a log line.
std::vector<NestedRow> GetNestedRows(const XMLBase& table, const std::array<const char*, 3>& names);
