#pragma once

#include "platform/crash/writer/CrashedProcess.h"

// The dump is a small core file for debuggers: registers and stacks of all threads and the list of loaded libraries. Of
// the stacks it keeps only what leads from frame to frame, so that no password and no talk of the player leaves his
// machine.
std::string MakeDump(const CrashedProcess& process);
