#pragma once

#include "Lib_Base/Inc/XMLBase.h"

// One of the game's own tables, from Settings/Sys.
XMLBase ReadPracticeTable(const std::string& name);

// What stands in that column, in the row whose key is the index; 0 without one.
uint32_t ReadPracticeNumber(const std::string& name, const char* key, uint32_t index, const char* column);
