#pragma once

#include "platform/CursorShape.h"

#include <memory>
#include <SDL.h>

// The cursor of the mouse over all windows of this process. Host's thread only.
class ShownCursor
{
public:
    // Without pictures it is the cursor of the desktop.
    void Set(const CursorShape& shape);

    // Shows what is due. Returns after how many milliseconds there is something new to show.
    int Update();

private:
    struct Free
    {
        void operator()(SDL_Cursor* cursor) const { SDL_FreeCursor(cursor); }
    };
    using Picture = std::unique_ptr<SDL_Cursor, Free>;

    static Picture MakePicture(const CursorShape::Picture& picture);
    void Show();

    std::vector<Picture> Pictures; // null where SDL could not make one
    std::vector<CursorShape::Step> Steps;
    size_t Step = 0;
    uint64_t NextChange = 0; // when the step ends
};
