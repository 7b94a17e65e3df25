#pragma once

#include "Lib_Base/Inc/XMLBase.h"

// One of the game's own tables, from Settings/Sys.
XMLBase ReadPracticeTable(const std::string& name);
