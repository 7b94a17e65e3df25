/*
 * Finds a picture by its name among four sources, and paints all its frames into one square sheet.
 * Paint works out from the position of a pixel which frame it belongs to, and PaintTexel averages
 * several calls of the picture's own function there.
 */
#include "practice/art/effects/Pictures.h"

#include <glm/vec3.hpp>
#include <stdexcept>
#include <string>

using glm::vec2, glm::vec3, glm::vec4;

// Several looks at each texel make smooth edges. A transparent one has the colour of what would be seen there.
static vec4 PaintTexel(const EffectPicture& picture, const vec2& corner, float time)
{
    constexpr int looks = 4;
    constexpr float all = looks * looks;
    vec3 colour(0), hidden(0);
    float alpha = 0;
    for (int i = 0; i < looks * looks; ++i)
    {
        const vec2 inside = (vec2(i % looks, i / looks) + 0.5f) / float(looks);
        const vec4 seen = picture.Paint((corner + inside) * (2.0f / float(picture.Size)) - 1.0f, time);
        // Weighed by alpha, so that clear looks do not darken an edge: 4 red ones among 12 clear
        // black ones give pure red with an alpha of 0.25.
        colour += vec3(seen) * seen.a;
        hidden += vec3(seen);
        alpha += seen.a;
    }
    return vec4(alpha > 0 ? colour / alpha : hidden / all, alpha / all);
}

const EffectPicture& FindPicture(std::string_view name)
{
    for (std::span<const EffectPicture> pictures : {GetLights(), GetFlames(), GetCharms(), GetSigns()})
    {
        for (const EffectPicture& picture : pictures)
        {
            if (picture.Name == name)
            {
                return picture;
            }
        }
    }
    throw std::runtime_error("no picture " + std::string(name));
}

PracticeImage Paint(const EffectPicture& picture)
{
    const uint32_t frames = picture.Frames, size = picture.Size;
    PracticeImage sheet(frames * size, frames * size);
    for (uint32_t y = 0; y < sheet.Height; ++y)
    {
        for (uint32_t x = 0; x < sheet.Width; ++x)
        {
            // Frames go row by row. With 4 along each side and 64 texels each, the pixel at 70,
            // 130 lies in frame 2 * 4 + 1 = 9, at time 9 / 16. The time never reaches 1.
            const float time = float(y / size * frames + x / size) / float(frames * frames);
            sheet.At(x, y) = PaintTexel(picture, {x % size, y % size}, time);
        }
    }
    return sheet;
}
