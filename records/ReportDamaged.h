#pragma once

#include "Lib_Base/Inc/ByteReader.h"

// A record lacks something. The log has a line for the first such record of an identifier, and says how many there are
// whenever they have become ten times as many: a server may send them without end.
void ReportDamaged(ByteReader record);
