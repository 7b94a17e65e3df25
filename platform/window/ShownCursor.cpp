/*
 * Turns a cursor shape into SDL cursors and plays its steps in a circle. Set builds the pictures
 * and starts at the first step; after that, Update has to be called again within the time it
 * returned, or the next change comes late.
 */
#include "platform/window/ShownCursor.h"

#include <climits>
#include <utility>

void ShownCursor::Set(const CursorShape& shape)
{
    const std::vector<Picture> last = std::exchange(Pictures, {}); // is seen until the next one is there
    for (const CursorShape::Picture& picture : shape.Pictures)
    {
        Pictures.push_back(MakePicture(picture));
    }
    Steps = shape.Steps;
    Step = 0;
    Show();
}

int ShownCursor::Update()
{
    // A single step never gives way to another, so the caller may wait as long as it likes.
    if (Steps.size() < 2)
    {
        return INT_MAX;
    }
    const uint64_t now = SDL_GetTicks64();
    if (now >= NextChange)
    {
        Step = (Step + 1) % Steps.size();
        Show();
    }
    return int(NextChange - now);
}

void ShownCursor::Show()
{
    SDL_Cursor* picture = Steps.empty() ? nullptr : Pictures[Steps[Step].Picture].get();
    SDL_SetCursor(picture ? picture : SDL_GetDefaultCursor());
    // Counted from now, not from the old end: a late Update lengthens a step but skips none.
    NextChange = SDL_GetTicks64() + (Steps.empty() ? 0 : Steps[Step].Milliseconds);
}

ShownCursor::Picture ShownCursor::MakePicture(const CursorShape::Picture& picture)
{
    auto* pixels = const_cast<uint32_t*>(picture.Pixels.data()); // SDL only reads them
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        pixels, picture.Width, picture.Height, 32, picture.Width * int(sizeof(uint32_t)), SDL_PIXELFORMAT_ARGB8888);
    Picture cursor(surface ? SDL_CreateColorCursor(surface, picture.HotX, picture.HotY) : nullptr);
    SDL_FreeSurface(surface);
    return cursor;
}
