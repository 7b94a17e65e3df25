#include "host/Picture.h"

#include <cstdio>
#include <epoxy/gl.h>
#include <png.h>
#include <vector>

bool SavePicture(const std::filesystem::path& file, int width, int height)
{
    GLint source, alignment;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &source);
    glGetIntegerv(GL_PACK_ALIGNMENT, &alignment);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    std::vector<uint8_t> pixels(size_t(width) * height * 3);
    glReadPixels(0, 0, width, height, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
    glPixelStorei(GL_PACK_ALIGNMENT, alignment);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGB;
    // OpenGL's first row is the lowest, which a negative row length tells.
    if (!png_image_write_to_file(&image, file.c_str(), false, pixels.data(), -width * 3, nullptr))
    {
        fprintf(stderr, "%s: %s\n", file.c_str(), image.message);
        return false;
    }
    return true;
}
