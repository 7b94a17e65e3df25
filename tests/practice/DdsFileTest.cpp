/*
 * Compresses a painted image to the three DXT formats, lets OpenGL unpack the largest level and
 * measures how far the result is from the painting. Decode needs the context of a GlWindow, so the
 * test opens one first.
 */
#include "platform/d3d9/DdsFile.h"
#include "practice/formats/DdsFile.h"
#include "tests/GlWindow.h"

#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>
#include <glm/geometric.hpp>
#include <glm/vec3.hpp>
#include <gtest/gtest.h>

namespace
{
constexpr uint32_t Size = 64;

// Colours that change softly and a round hole with a soft edge, as painted textures have them.
PracticeImage Paint()
{
    PracticeImage image(Size, Size);
    for (uint32_t i = 0; i < image.Pixels.size(); ++i)
    {
        float x = float(i % Size), y = float(i / Size);
        // Alpha is 0 up to 16 pixels from the centre and 1 from 24 on; at 20 it is 0.5.
        image.Pixels[i] = {0.5f + 0.4f * std::sin(x * 0.1f), 0.5f + 0.4f * std::cos(y * 0.08f + x * 0.03f), 0.3f,
                           std::clamp((std::hypot(x - 32, y - 32) - 16) / 8, 0.0f, 1.0f)};
    }
    return image;
}

// What the device makes of the largest level.
std::vector<glm::vec4> Decode(const std::string& bytes, GLenum format)
{
    std::optional<DdsFile> file = DdsFile::Read(std::as_bytes(std::span(bytes)));
    std::vector<glm::vec4> pixels(Size * Size);
    // A side of 64 has seven levels down to 1. If the file can't be read or differs, the pixels
    // stay zero and the comparison fails.
    if (file && file->Width == Size && file->Levels.size() == 7)
    {
        glCompressedTexImage2D(GL_TEXTURE_2D, 0, format, Size, Size, 0, GLsizei(file->Levels[0].size()),
                               file->Levels[0].data());
        glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_FLOAT, pixels.data());
    }
    return pixels;
}
}

TEST(PracticeDdsFileTest, LooksLikeThePainting)
{
    // The order must be that of the first DdsFormat values, since the index is cast to one.
    constexpr GLenum formats[] = {GL_COMPRESSED_RGB_S3TC_DXT1_EXT, GL_COMPRESSED_RGBA_S3TC_DXT3_EXT,
                                  GL_COMPRESSED_RGBA_S3TC_DXT5_EXT};
    // DXT1 is read here without alpha, so its limit of 1 lets the hole differ.
    constexpr float alphaTolerance[] = {1, 0.02f, 0.01f};
    GlWindow window;
    PracticeImage painting = Paint();
    for (size_t format = 0; format < std::size(formats); ++format)
    {
        std::vector<glm::vec4> shown = Decode(MakeDdsFile(painting, DdsFormat(format)), formats[format]);
        float colour = 0, alpha = 0; // the mean squares of the differences
        for (size_t i = 0; i < shown.size(); ++i)
        {
            // Dividing by 64 before squaring divides each square by 4096, the number of pixels, so
            // the sums are means.
            glm::vec4 difference = (shown[i] - painting.Pixels[i]) / float(Size);
            // Weighting by the painting's alpha keeps colours inside the clear hole from counting.
            colour += painting.Pixels[i].a * glm::dot(glm::vec3(difference), glm::vec3(difference));
            alpha += difference.a * difference.a;
        }
        EXPECT_LT(std::sqrt(colour), 0.025f) << format;
        EXPECT_LT(std::sqrt(alpha), alphaTolerance[format]) << format;
    }
}
