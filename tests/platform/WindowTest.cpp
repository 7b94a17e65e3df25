#include "tests/GlWindow.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

TEST(Window, DrawsOnTheThreadThatOwnsTheContext)
{
    GlWindow window(64, 32);
    glClearColor(1, 0.5f, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    uint8_t pixel[4];
    glReadPixels(63, 31, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    EXPECT_EQ(pixel[0], 255);
    EXPECT_NEAR(pixel[1], 128, 1);
    EXPECT_EQ(pixel[2], 0);
}
