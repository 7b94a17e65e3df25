#include "core/config/PicturePlace.h"

#include "core/config/ClientConfig.h"

#include <algorithm>
#include <cmath>

void PicturePlace::SetWindowSize(Window::Point size)
{
    if (size.X == 0 || size.Y == 0)
    {
        return;
    }
    const auto width = float(ClientConfig::Instance().GetScreenWidth()),
               height = float(ClientConfig::Instance().GetScreenHeight());
    Scale = std::min(float(size.X) / width, float(size.Y) / height);
    Corner = {int32_t((float(size.X) - width * Scale) / 2), int32_t((float(size.Y) - height * Scale) / 2)};
}

Window::Point PicturePlace::ToPicture(Window::Point position) const
{
    return {int32_t(float(position.X - Corner.X) / Scale), int32_t(float(position.Y - Corner.Y) / Scale)};
}

Window::Area PicturePlace::ToWindow(const Window::Area& area) const
{
    auto scale = [this](int32_t place, int32_t corner) { return corner + int32_t(std::lround(float(place) * Scale)); };
    return {scale(area.Left, Corner.X), scale(area.Top, Corner.Y), scale(area.Right, Corner.X),
            scale(area.Bottom, Corner.Y)};
}

bool PicturePlace::IsInPicture(Window::Point position)
{
    const ClientConfig& picture = ClientConfig::Instance();
    return 0 <= position.X && position.X < picture.GetScreenWidth() && 0 <= position.Y &&
           position.Y < picture.GetScreenHeight();
}
