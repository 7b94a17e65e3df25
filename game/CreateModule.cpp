#include "game/Q4GameServiceModule.h"

#include <new>

// C linkage keeps the symbol's name plain and default visibility exports it, so a host can look it
// up by name at run time.
extern "C" __attribute__((visibility("default"))) IGameServiceModule* CreateModule()
{
    // A failed allocation gives null instead of an exception, so the caller must check. The object
    // ends through Release, as the interface's destructor is protected.
    return new (std::nothrow) Q4GameServiceModule;
}
