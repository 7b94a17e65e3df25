#include "Lib_Base/Inc/RandomGen.h"

#include <unistd.h>

uint32_t nsTool::RandomGen::Next()
{
    uint32_t number;
    return getentropy(&number, sizeof number) == 0 ? number : UINT32_MAX;
}
