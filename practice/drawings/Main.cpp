#include "practice/drawings/Cursors.h"
#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"

#include <cstdio>
#include <exception>
#include <glm/vec3.hpp>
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

// What is turned or stretched mixes texels, and black ones would leave a dark rim around it. Those that cannot be seen
// take the colour of what is beside them.
void ColourHidden(PracticeImage& image)
{
    for (uint32_t i = 0; i < image.Pixels.size(); ++i)
    {
        const uint32_t x = i % image.Width, y = i / image.Width;
        glm::vec4 seen{0, 0, 0, 0};
        for (uint32_t j = 0; image.Pixels[i].a == 0 && j < 9; ++j)
        {
            const uint32_t besideX = x + j % 3 - 1, besideY = y + j / 3 - 1; // outside, they are huge
            if (besideX < image.Width && besideY < image.Height)
            {
                const glm::vec4& beside = image.At(besideX, besideY);
                seen += glm::vec4(glm::vec3(beside) * beside.a, beside.a);
            }
        }
        if (seen.a > 0)
        {
            image.Pixels[i] = glm::vec4(glm::vec3(seen) / seen.a, 0);
        }
    }
}
}

// Makes a picture of the interface, or the cursors, from what rsvg-convert has drawn.
int main(int argc, char** argv)
{
    if (argc != 3 && argc != 4)
    {
        fputs("usage: practice-drawing PNG DDS\n"
              "       practice-drawing PNG SVG FOLDER\n",
              stderr);
        return 2;
    }
    try
    {
        PracticeImage picture = ReadPng(argv[1]);
        if (argc == 4)
        {
            WriteCursors(picture, argv[2], argv[3]);
            return 0;
        }
        ColourHidden(picture);
        WriteContent(argv[2], MakeDdsFile(picture, DdsFormat::A8R8G8B8, false, 1));
    }
    catch (const std::exception& failure)
    {
        fprintf(stderr, "practice-drawing: %s: %s\n", argv[1], failure.what());
        return 1;
    }
    return 0;
}
