/*
 * Divides screen size by window size: a 1600-wide picture in an 800-wide window gives factor 2.
 */
#include "core/state/MouseScale.h"

#include "core/config/ClientConfig.h"

void MouseScale::SetWindowSize(Window::Point size)
{
    if (size.X == 0 || size.Y == 0)
    {
        return;
    }
    X = float(ClientConfig::Instance().GetScreenWidth()) / float(size.X);
    Y = float(ClientConfig::Instance().GetScreenHeight()) / float(size.Y);
}
