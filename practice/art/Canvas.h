#pragma once

#include "practice/formats/Image.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

// A picture that is painted with a brush and repeats in both directions: what leaves it on one side comes in on the
// other. Positions and sizes are in units, whose number of pixels the canvas knows.
class Canvas
{
public:
    // So many units wide and high.
    Canvas(const glm::ivec2& size, uint32_t pixelsPerUnit, const glm::vec4& colour = {0, 0, 0, 0});

    glm::vec4 Sample(const glm::vec2& position) const;

    // Calls back with the position of each pixel and the pixel itself.
    template <typename Call>
    void ForEachPixel(Call call)
    {
        for (uint32_t y = 0; y < Picture.Height; ++y)
        {
            for (uint32_t x = 0; x < Picture.Width; ++x)
            {
                call(glm::vec2(float(x) + 0.5f, float(y) + 0.5f) / Scale, Picture.At(x, y));
            }
        }
    }

    struct Brush
    {
        glm::vec3 Colour;
        float Opacity = 1;
        float Softness = 0.5f; // the share of its radius in which it fades
    };
    // A round or oval touch. `along` reaches from its middle to its end, `width` is half of what it measures across.
    void Dab(const glm::vec2& middle, const glm::vec2& along, float width, const Brush& brush);
    // A stroke that ends in a point.
    void Blade(const glm::vec2& foot, const glm::vec2& tip, float width, const Brush& brush);

    const PracticeImage& GetPicture() const { return Picture; }

private:
    template <typename Cover>
    void Touch(const glm::vec2& low, const glm::vec2& high, const Brush& brush, Cover cover);

    float Scale; // pixels to a unit
    PracticeImage Picture;
};
