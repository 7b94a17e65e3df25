#include "practice/art/Water.h"

#include "practice/land/Angles.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace
{
// Waves that fit a whole number of times into the picture and into the time of all frames.
struct Wave
{
    float Across;
    float Down;
    float Turns;
    float Height;
    float Start;
};
constexpr Wave Waves[] = {{1, 2, 1, 0.26f, 0.0f},
                          {-1, 3, 1, 0.17f, 1.7f},
                          {2, 3, -1, 0.11f, 3.1f},
                          {-2, 5, 2, 0.07f, 0.6f},
                          {3, 4, 1, 0.06f, 4.4f}};

glm::vec2 GetSlope(const glm::vec2& position, float time)
{
    glm::vec2 slope(0.0f);
    for (const Wave& wave : Waves)
    {
        float phase = TwoPi * (wave.Across * position.x + wave.Down * position.y - wave.Turns * time) + wave.Start;
        slope += wave.Height * std::cos(phase) * glm::vec2(wave.Across, wave.Down) * 0.4f;
    }
    return slope;
}
}

PracticeImage PaintWater(uint32_t frame)
{
    constexpr uint32_t size = 128; // the game has room for no other
    constexpr glm::vec3 deep(0.30f, 0.50f, 0.55f), bright(0.62f, 0.78f, 0.78f), glint(1.0f, 0.97f, 0.86f);
    PracticeImage image(size, size);
    for (uint32_t i = 0; i < size * size; ++i)
    {
        glm::vec2 position(float(i % size) + 0.5f, float(i / size) + 0.5f);
        glm::vec2 slope = GetSlope(position / float(size), float(frame) / WaterFrameCount);
        // What slopes away reflects more of the sky, and a few places the sun.
        glm::vec3 colour = glm::mix(deep, bright, glm::smoothstep(-1.0f, 1.0f, slope.y));
        float sun = glm::smoothstep(0.55f, 0.95f, slope.y) * glm::smoothstep(0.35f, 0.0f, std::abs(slope.x - 0.1f));
        image.Pixels[i] = glm::vec4(glm::mix(colour, glint, 0.65f * sun), 1);
    }
    return image;
}
