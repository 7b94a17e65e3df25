/*
 * Paints soft ground colours and stones on a canvas. Noise gives each pixel a brightness, which
 * becomes a mix of two neighbours in a palette; stones are built from overlapping dabs.
 */
#include "practice/art/Brushwork.h"

#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <algorithm>
#include <glm/common.hpp>

glm::vec3 Pick(std::span<const glm::vec3> palette, float brightness)
{
    // The palette needs at least two colours. Brightness 0.5 in four colours gives 1.5, halfway
    // between the second and the third; stopping at 0.999 keeps index + 1 inside.
    float place = std::clamp(brightness, 0.0f, 0.999f) * float(palette.size() - 1);
    size_t index = size_t(place);
    return glm::mix(palette[index], palette[index + 1], place - float(index));
}

Canvas MakeMottled(const glm::ivec2& size, std::span<const glm::vec3> palette, int grain, uint32_t seed)
{
    Canvas canvas(size, PixelsPerUnit);
    canvas.ForEachPixel(
        [&](const glm::vec2& position, glm::vec4& pixel)
        {
            float value = LayeredNoise(position * float(grain), size * grain, 4, seed);
            pixel = glm::vec4(Pick(palette, 0.5f + 0.5f * value), 1);
        });
    return canvas;
}

void DrawStone(Canvas& canvas, const glm::vec2& middle, float radius, const glm::vec3& colour, float angle)
{
    glm::vec2 along = GetDirection(angle) * radius;
    float width = radius * 0.72f;
    // Later dabs cover earlier ones, so the shadow comes first and the highlight last.
    canvas.Dab(middle + radius * glm::vec2(0.25f, 0.3f), along * 1.1f, width * 1.1f,
               {{0.16f, 0.15f, 0.13f}, 0.45f, 0.6f});
    canvas.Dab(middle, along, width, {colour * 0.72f, 1, 0.15f});
    canvas.Dab(middle - radius * glm::vec2(0.12f, 0.16f), along * 0.8f, width * 0.76f, {colour, 0.9f, 0.5f});
    canvas.Dab(middle - radius * glm::vec2(0.28f, 0.34f), along * 0.4f, width * 0.4f,
               {glm::min(colour * 1.25f, 1.0f), 0.7f, 0.9f});
}
