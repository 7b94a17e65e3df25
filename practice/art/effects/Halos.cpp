/*
 * Paints four square pictures and writes them as DDS files into a folder of the game: a ring and a
 * set of leaves, each in two colours. WriteHalos hands a shape and a colour to Paint, which asks
 * the shape for the light at each pixel. The shapes only measure how far a place is from their
 * outline and leave the falloff to Draw.
 */
#include "practice/art/effects/Halos.h"

#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"
#include "practice/land/Angles.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec3.hpp>

namespace
{
constexpr glm::vec3 Foe(1.0f, 0.02f, 0.28f), Friend(0.0f, 0.55f, 0.75f);

float Draw(float distance, float width)
{
    // Full up to half the width and gone at the whole, with a faint glow up to three times as far.
    // On the line itself this makes 1.35, which Paint cuts to 1.
    return glm::smoothstep(width, width * 0.5f, distance) + 0.35f * std::max(1 - distance / (width * 3), 0.0f);
}

// Stands still.
float PaintRing(const glm::vec2& place)
{
    const float far = glm::length(place);
    return Draw(std::abs(far - 0.84f), 0.09f) + (far < 0.84f ? 0.35f * far * far : 0.0f);
}

// Turns around it, and breathes: four pointed leaves.
float PaintLeaves(const glm::vec2& place)
{
    const float far = glm::length(place), turn = glm::fract(std::atan2(place.y, place.x) / TwoPi * 4);
    // This is 0 in the middle of a leaf and 1 between two. The leaf is 0.12 * 0.8 = 0.096 thick to
    // each side at its middle and comes to a point at 0.8.
    const float side = std::abs(turn - 0.5f) * 2;
    return Draw(std::max(std::abs(far - 0.84f) - 0.12f * (0.8f - side), 0.0f), side < 0.8f ? 0.05f : 0.001f);
}

// On black, as the game adds it to the ground.
PracticeImage Paint(float (*shape)(const glm::vec2&), const glm::vec3& colour)
{
    constexpr uint32_t size = 256;
    PracticeImage image(size, size);
    for (uint32_t i = 0; i < size * size; ++i)
    {
        const glm::vec2 place = (glm::vec2(i % size, i / size) + 0.5f) * (2.0f / size) - 1.0f;
        // The ground around repeats the last pixels.
        const float rim = glm::smoothstep(0.98f, 0.92f, glm::length(place));
        const float light = std::min(shape(place), 1.0f) * rim;
        image.Pixels[i] = glm::vec4(colour * light, light);
    }
    return image;
}
}

void WriteHalos(const std::filesystem::path& gameFolder)
{
    auto write = [&](const char* name, const PracticeImage& image)
    { WriteContent(gameFolder / "Mod/Halo" / name, MakeDdsFile(image, DdsFormat::Dxt5)); };
    write("targetobject_1_1.DDS", Paint(PaintRing, Foe));
    write("targetobject_1_2.DDS", Paint(PaintLeaves, Foe));
    write("targetobject_2_1.DDS", Paint(PaintRing, Friend));
    write("targetobject_2_2.DDS", Paint(PaintLeaves, Friend));
}
