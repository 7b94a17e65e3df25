/*
 * Gets pictures from OpenGL and from PNG files, writes them, shrinks parts of them and compares
 * them. OpenGL and libpng are both asked for BGRA, since a 0xAARRGGBB number lies in the memory of
 * a little-endian machine in just that order of bytes. An empty Picture stands for a failed read
 * or a part without pixels, and LookAlike turns it down.
 */
#include "host/Picture.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <epoxy/gl.h>
#include <png.h>

namespace
{
// The shifts of blue, green and red. Alpha is missing, so it is neither averaged nor compared.
constexpr int Channels[] = {0, 8, 16};

// The square has to lie within the picture; Cut sees to it. Means are rounded down: 10, 10, 10 and
// 13 give 43 / 4 = 10.
uint32_t GetMean(const Picture& picture, int left, int top, int side)
{
    uint32_t mean = 0xFF000000;
    for (const int shift : Channels)
    {
        uint32_t sum = 0;
        for (int i = 0; i < side * side; ++i)
        {
            sum += picture.At(left + i % side, top + i / side) >> shift & 0xFF;
        }
        mean |= sum / uint32_t(side * side) << shift;
    }
    return mean;
}
}

Picture ReadFrame(Window::Point size)
{
    // The game may have bound another framebuffer for reading; it gets it back below.
    GLint source;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &source);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    Picture picture{size.X, size.Y, std::vector<uint32_t>(size_t(size.X) * size_t(size.Y))};
    for (int y = 0; y < size.Y; ++y) // OpenGL's first row is the lowest
    {
        glReadPixels(0, size.Y - 1 - y, size.X, 1, GL_BGRA, GL_UNSIGNED_BYTE, &picture.Pixels[size_t(y * size.X)]);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    // Whatever alpha the game left in the framebuffer would make the saved PNG transparent.
    std::ranges::for_each(picture.Pixels, [](uint32_t& pixel) { pixel |= 0xFF000000; });
    return picture;
}

Picture ReadPicture(const std::filesystem::path& file)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, file.c_str()))
    {
        return {};
    }
    image.format = PNG_FORMAT_BGRA;
    Picture picture{int(image.width), int(image.height), std::vector<uint32_t>(size_t(image.width) * image.height)};
    // A file that breaks off midway gives an empty picture, too, and not half of one.
    return png_image_finish_read(&image, nullptr, picture.Pixels.data(), 0, nullptr) ? picture : Picture();
}

bool WritePicture(const std::filesystem::path& file, const Picture& picture)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(picture.Width);
    image.height = png_uint_32(picture.Height);
    image.format = PNG_FORMAT_BGRA;
    if (!png_image_write_to_file(&image, file.c_str(), false, picture.Pixels.data(), 0, nullptr))
    {
        fprintf(stderr, "%s: %s\n", file.c_str(), image.message);
        return false;
    }
    return true;
}

Picture Cut(const Picture& picture, const Window::Area& part, int side)
{
    // The edges are moved into the picture first, and a part wholly outside gets the size 0
    // instead of a negative one. The division drops squares that are not complete: 10 pixels with
    // a side of 4 give 2.
    const int left = std::max(part.Left, 0), top = std::max(part.Top, 0);
    Picture cut{std::max(std::min(part.Right, picture.Width) - left, 0) / side,
                std::max(std::min(part.Bottom, picture.Height) - top, 0) / side,
                {}};
    for (int i = 0; i < cut.Width * cut.Height; ++i)
    {
        cut.Pixels.push_back(GetMean(picture, left + i % cut.Width * side, top + i / cut.Width * side, side));
    }
    return cut;
}

bool LookAlike(const Picture& one, const Picture& other, int tolerance)
{
    const auto isNear = [=](uint32_t a, uint32_t b)
    {
        return std::ranges::all_of(Channels, [=](int shift)
                                   { return std::abs(int(a >> shift & 0xFF) - int(b >> shift & 0xFF)) <= tolerance; });
    };
    // The height needs no check of its own: with equal widths, another height means another number
    // of pixels, and equal fails on that.
    return !one.Pixels.empty() && one.Width == other.Width && std::ranges::equal(one.Pixels, other.Pixels, isNear);
}
