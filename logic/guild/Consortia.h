#pragma once

#include "records/ConsortiaRecords.h"

// A guild, as far as it is known.
struct Consortia : ConsortiaRecord
{
    std::u16string Declaration;
    int64_t RefreshTime = 0; // when the server has told of it; 0: it should be asked
};
