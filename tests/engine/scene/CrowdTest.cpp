/*
 * Draws a crowd in a window until its frames are warm, then counts the allocations of one more
 * frame and expects none.
 */
#include "practice/folder/Shaders.h"
#include "tests/CountAllocations.h"
#include "tests/Crowd.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <gtest/gtest.h>

TEST(Crowd, AFrameAllocatesNothingOnceItIsWarm)
{
    GameFolder folder;
    WriteShaders(std::filesystem::current_path());
    GlWindow window;
    QZ3D::gfxRenderer* renderer = QZ3D::CreateRenderer(0, window, false, 0);
    {
        // The block ends the crowd before the renderer that it was given is destroyed.
        Crowd crowd(*renderer, 20);
        crowd.DrawFrame();
        crowd.DrawFrame(); // the first one began with other states, and so with other programs
        EmptyOpenGl empty;
        EXPECT_EQ(CountAllocations([&] { crowd.DrawFrame(); }), 0u);
    }
    QZ3D::DestroyRenderer(false, false);
}
