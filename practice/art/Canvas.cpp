/*
 * Paints on a picture that has no borders. Dab and Blade each work out a box around their shape
 * and a function for how strongly it covers a position; Touch goes over the box and blends the
 * colour in. Pixel coordinates outside the picture wrap round, in Sample too, so that the result
 * can be laid in tiles.
 */
#include "practice/art/Canvas.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace
{
uint32_t Wrap(int value, uint32_t period)
{
    // The remainder of a negative number is negative in C++: -1 with a period of 512 stays -1 here
    // and becomes 511 below.
    int rest = value % int(period);
    return uint32_t(rest < 0 ? rest + int(period) : rest);
}

// 1 inside, falling to 0 at the edge.
float Fade(float distance, float softness)
{
    return std::clamp((1 - distance) / std::max(softness, 0.01f), 0.0f, 1.0f);
}
}

Canvas::Canvas(const glm::ivec2& size, uint32_t pixelsPerUnit, const glm::vec4& colour)
    : Scale(float(pixelsPerUnit)), Picture(uint32_t(size.x) * pixelsPerUnit, uint32_t(size.y) * pixelsPerUnit, colour)
{
}

glm::vec4 Canvas::Sample(const glm::vec2& position) const
{
    // Colours belong to the middles of pixels, hence the half: exactly at a pixel's middle `share`
    // is 0 and that pixel alone counts.
    glm::vec2 pixel = position * Scale - 0.5f, corner = glm::floor(pixel), share = pixel - corner;
    uint32_t left = Wrap(int(corner.x), Picture.Width), right = Wrap(int(corner.x) + 1, Picture.Width);
    uint32_t top = Wrap(int(corner.y), Picture.Height), bottom = Wrap(int(corner.y) + 1, Picture.Height);
    return glm::mix(glm::mix(Picture.At(left, top), Picture.At(right, top), share.x),
                    glm::mix(Picture.At(left, bottom), Picture.At(right, bottom), share.x), share.y);
}

// The colour covers what lies below, also the colour of what was transparent.
template <typename Cover>
void Canvas::Touch(const glm::vec2& low, const glm::vec2& high, const Brush& brush, Cover cover)
{
    glm::ivec2 first(glm::floor(low * Scale)), last(glm::ceil(high * Scale));
    for (int y = first.y; y <= last.y; ++y)
    {
        for (int x = first.x; x <= last.x; ++x)
        {
            float share = brush.Opacity * cover(glm::vec2(float(x) + 0.5f, float(y) + 0.5f) / Scale);
            if (share <= 0)
            {
                continue;
            }
            glm::vec4& pixel = Picture.At(Wrap(x, Picture.Width), Wrap(y, Picture.Height));
            // Over a transparent pixel, a share of 0.5 gives alpha 0.5 and a weight of 1, so the
            // old colour leaves no trace. The test above keeps alpha over 0.
            float alpha = share + pixel.a * (1 - share);
            pixel = glm::vec4(glm::mix(glm::vec3(pixel), brush.Colour, share / alpha), alpha);
        }
    }
}

void Canvas::Dab(const glm::vec2& middle, const glm::vec2& along, float width, const Brush& brush)
{
    // `along` must have a length, as it is divided by. The box takes the longer of both radii, so
    // it holds the oval at any angle.
    float length = glm::length(along), reach = std::max(length, width);
    glm::vec2 direction = along / length, across(-direction.y, direction.x);
    Touch(middle - reach, middle + reach, brush,
          [&](const glm::vec2& position)
          {
              glm::vec2 offset = position - middle;
              return Fade(std::hypot(glm::dot(offset, direction) / length, glm::dot(offset, across) / width),
                          brush.Softness);
          });
}

void Canvas::Blade(const glm::vec2& foot, const glm::vec2& tip, float width, const Brush& brush)
{
    float length = glm::length(tip - foot);
    glm::vec2 direction = (tip - foot) / length, across(-direction.y, direction.x);
    Touch(glm::min(foot, tip) - width, glm::max(foot, tip) + width, brush,
          [&](const glm::vec2& position)
          {
              glm::vec2 offset = position - foot;
              float share = glm::dot(offset, direction) / length;
              // Full width up to 0.375 of the way, where 1.6 * (1 - share) is 1; then it narrows
              // to nothing at the tip.
              float half = width * std::min(1.0f, 1.6f * (1 - share));
              return share < 0 || half <= 0 ? 0 : Fade(std::abs(glm::dot(offset, across)) / half, brush.Softness);
          });
}
