#pragma once

#include "platform/crash/writer/CrashedProcess.h"

#include <cstdio>

// Appends what happened, the registers and the call stack. Every line is in the file before the next one is worked out,
// since that may fail or take too long.
void WriteReport(const CrashedProcess& process, FILE* file);
