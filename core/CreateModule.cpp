#include "core/IGameServiceModule.h"

extern "C" __attribute__((visibility("default"))) IGameServiceModule* CreateModule()
{
    return nullptr;
}
