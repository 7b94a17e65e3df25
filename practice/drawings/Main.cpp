#include "practice/Content.h"
#include "practice/formats/DdsFile.h"

#include <cstdio>
#include <exception>
#include <png.h>
#include <stdexcept>

namespace
{
PracticeImage ReadPng(const char* file)
{
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png_image_begin_read_from_file(&png, file);
    png.format = PNG_FORMAT_RGBA;
    std::vector<uint8_t> bytes(PNG_IMAGE_SIZE(png));
    png_image_finish_read(&png, nullptr, bytes.data(), 0, nullptr);
    if (PNG_IMAGE_FAILED(png))
    {
        throw std::runtime_error(png.message);
    }
    PracticeImage image(png.width, png.height);
    for (size_t i = 0; i < image.Pixels.size(); ++i)
    {
        const uint8_t* pixel = &bytes[4 * i];
        image.Pixels[i] = glm::vec4(pixel[0], pixel[1], pixel[2], pixel[3]) / 255.0f;
    }
    return image;
}
}

// Makes a picture of the interface from what rsvg-convert has drawn.
int main(int argc, char** argv)
{
    if (argc != 3)
    {
        fputs("usage: practice-drawing PNG DDS\n", stderr);
        return 2;
    }
    try
    {
        WriteContent(argv[2], MakeDdsFile(ReadPng(argv[1]), DdsFormat::A8R8G8B8, false, 1));
    }
    catch (const std::exception& failure)
    {
        fprintf(stderr, "practice-drawing: %s: %s\n", argv[1], failure.what());
        return 1;
    }
    return 0;
}
