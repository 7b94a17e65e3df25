/*
 * Draws 32-bit random numbers from the system or, in a repeatable game, the same sequence in each
 * run.
 */
#include "Lib_Base/Inc/RandomGen.h"

#include "platform/Window.h"

#include <random>
#include <unistd.h>

uint32_t nsTool::RandomGen::Next()
{
    if (GameWindow::IsRepeatable())
    {
        static std::mt19937 numbers;
        return uint32_t(numbers());
    }
    uint32_t number;
    return getentropy(&number, sizeof number) == 0 ? number : UINT32_MAX;
}
