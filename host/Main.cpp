#include "platform/window/SdlWindow.h"

int main(int, char**)
{
    SdlWindow window("Game", 1024, 768, false);
    return window.IsOpen() ? 0 : 1;
}
