#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>
#include <png.h>
#include <vector>

// Colours in rows, the top one first.
struct Picture
{
    int Width = 0, Height = 0;
    std::vector<D3DCOLOR> Pixels;

    D3DCOLOR At(int x, int y) const { return Pixels.at(size_t(y * Width + x)); }
};

// Each channel may differ by that much of 255.
inline testing::AssertionResult Near(D3DCOLOR seen, D3DCOLOR expected, int tolerance = 2)
{
    for (int shift = 0; shift < 32; shift += 8)
    {
        if (std::abs(int(seen >> shift & 0xFF) - int(expected >> shift & 0xFF)) > tolerance)
        {
            return testing::AssertionFailure() << std::hex << "seen " << seen << ", expected " << expected;
        }
    }
    return testing::AssertionSuccess();
}

// Empty when there is no such PNG file.
inline Picture ReadPicture(const std::filesystem::path& file)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, file.c_str()))
    {
        return {};
    }
    image.format = PNG_FORMAT_BGRA;
    Picture picture{int(image.width), int(image.height), std::vector<D3DCOLOR>(size_t(image.width) * image.height)};
    return png_image_finish_read(&image, nullptr, picture.Pixels.data(), 0, nullptr) ? picture : Picture();
}

// Without its alpha.
inline void WritePicture(const std::filesystem::path& file, const Picture& picture)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(picture.Width);
    image.height = png_uint_32(picture.Height);
    image.format = PNG_FORMAT_BGRA;
    EXPECT_TRUE(png_image_write_to_file(&image, file.c_str(), false, picture.Pixels.data(), 0, nullptr));
}
