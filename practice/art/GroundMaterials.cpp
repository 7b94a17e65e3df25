/*
 * Paints the materials of the ground: meadow, undergrowth, sand, sea floor, earth and rock. They
 * start from a mottled base in a few colours, or for the sea floor from the finished sand, and get
 * many small random strokes on top. Each has its own fixed seed, so it comes out the same on every
 * run and does not change with the others.
 */
#include "practice/art/GroundMaterials.h"

#include "practice/art/Brushwork.h"
#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <glm/common.hpp>

namespace
{
void DrawGrass(Canvas& canvas, const glm::vec2& foot, float length, float brightness, PracticeRandom& random)
{
    // The tip is one length above the foot and leans by up to 0.45 of it: a blade of 0.16 leans by
    // 0.072 at most.
    glm::vec2 tip = foot + length * glm::vec2(random.Between(-0.45f, 0.45f), -1);
    canvas.Blade(foot, tip, random.Between(0.008f, 0.016f), {Pick(MeadowColours, brightness), 0.75f, 0.6f});
}
}

Canvas PaintMeadow()
{
    // Larger than the single unit of most materials, so that the repetition shows less. The noise
    // below gets the same size, where open land passes Endless, so that it meets itself at the
    // edges.
    constexpr glm::ivec2 size(8, 4);
    Canvas canvas = MakeMottled(size, std::array{MeadowColours[0], MeadowColours[1], MeadowColours[2]}, 1, 1);
    PracticeRandom random(1);
    for (int i = 0; i < 26000; ++i)
    {
        glm::vec2 foot = random.Within({0, 0}, size);
        // Noise of 0.5 gives 0.625, and the random part moves that between 0.305 and 0.945. The
        // noise makes broad light and dark patches, the random part sets neighbouring blades
        // apart.
        float brightness = 0.45f + 0.35f * LayeredNoise(foot, size, 2, 1) + random.Between(-0.32f, 0.32f);
        DrawGrass(canvas, foot, random.Between(0.07f, 0.16f), brightness, random);
    }
    return canvas;
}

Canvas PaintUndergrowth()
{
    constexpr std::array colours = {glm::vec3(0.28f, 0.36f, 0.19f), glm::vec3(0.36f, 0.45f, 0.23f),
                                    glm::vec3(0.46f, 0.54f, 0.28f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 4, 2);
    PracticeRandom random(2);
    for (int i = 0; i < 420; ++i) // round leaves, as of clover
    {
        glm::vec2 middle = random.Within({0, 0}, {1, 1});
        float radius = random.Between(0.012f, 0.026f);
        glm::vec3 colour = Pick(colours, random.Between(0.1f, 1));
        // A dark copy shifted by half a radius goes first, and the leaf over it, so that it seems
        // to cast a shadow.
        canvas.Dab(middle + radius * 0.5f, {radius, 0}, radius, {colour * 0.55f, 0.5f, 0.6f});
        canvas.Dab(middle, random.Direction() * radius, radius * 0.8f, {colour, 0.9f, 0.35f});
    }
    return canvas;
}

Canvas PaintSand()
{
    constexpr std::array colours = {glm::vec3(0.80f, 0.71f, 0.53f), glm::vec3(0.86f, 0.78f, 0.60f),
                                    glm::vec3(0.91f, 0.84f, 0.67f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 5, 3);
    PracticeRandom random(3);
    for (int i = 0; i < 1500; ++i)
    {
        glm::vec2 middle = random.Within({0, 0}, {1, 1});
        float radius = random.Between(0.004f, 0.009f);
        canvas.Dab(middle, {radius, 0}, radius,
                   {Pick(colours, random.Between(0, 1)) * random.Between(0.85f, 1.08f), 0.5f});
    }
    return canvas;
}

Canvas PaintSeaFloor()
{
    constexpr glm::ivec2 size(4, 4);
    Canvas sand = PaintSand();
    Canvas canvas(size, PixelsPerUnit);
    // The sand covers one unit while positions here run up to 4, so this counts on Sample to
    // repeat it.
    canvas.ForEachPixel([&](const glm::vec2& position, glm::vec4& pixel) { pixel = sand.Sample(position); });
    PracticeRandom random(4);
    for (int i = 0; i < 40; ++i)
    {
        glm::vec2 unit = glm::floor(random.Within({0, 0}, size));
        float radius = random.Between(0.015f, 0.05f);
        // A stone keeps 0.12 from the borders of its unit square. With a radius of 0.05 at most it
        // does not cross them, so a single square can be cut out without halving a stone.
        glm::vec2 middle = unit + 0.12f + random.Within({0, 0}, {1, 1}) * 0.76f;
        glm::vec3 colour =
            glm::mix(glm::vec3(0.62f, 0.58f, 0.50f), glm::vec3(0.85f, 0.78f, 0.66f), random.Between(0, 1));
        DrawStone(canvas, middle, radius, colour, random.Between(0, TwoPi));
    }
    return canvas;
}

Canvas PaintEarth()
{
    constexpr std::array colours = {glm::vec3(0.57f, 0.47f, 0.33f), glm::vec3(0.69f, 0.58f, 0.41f),
                                    glm::vec3(0.79f, 0.69f, 0.51f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 4, 5);
    PracticeRandom random(5);
    for (int i = 0; i < 500; ++i)
    {
        glm::vec2 middle = random.Within({0, 0}, {1, 1});
        float radius = random.Between(0.006f, 0.02f);
        // Flat strokes, within about 23 degrees of level and longer than wide, make the earth look
        // trodden.
        canvas.Dab(middle, GetDirection(random.Between(-0.4f, 0.4f)) * radius * 2.0f, radius,
                   {Pick(colours, random.Between(0, 1)), 0.5f, 0.8f});
    }
    // The stones come after the strokes, which would otherwise smear over them.
    for (int i = 0; i < 22; ++i)
    {
        glm::vec2 middle = random.Within({0, 0}, {1, 1});
        float radius = random.Between(0.008f, 0.022f);
        DrawStone(canvas, middle, radius, glm::vec3(0.74f, 0.67f, 0.56f) * random.Between(0.8f, 1.1f),
                  random.Between(0, TwoPi));
    }
    return canvas;
}

Canvas PaintRock()
{
    constexpr std::array colours = {glm::vec3(0.42f, 0.41f, 0.38f), glm::vec3(0.56f, 0.54f, 0.49f),
                                    glm::vec3(0.68f, 0.65f, 0.58f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 2, 6);
    PracticeRandom random(6);
    for (int i = 0; i < 260; ++i) // broad strokes, as with a dry brush
    {
        glm::vec2 middle = random.Within({0, 0}, {1, 1});
        float length = random.Between(0.04f, 0.13f);
        // The directions stay between 0.15 and 0.85 radians, so the strokes share one slant and
        // look like layers in the rock.
        canvas.Dab(middle, GetDirection(0.5f + random.Between(-0.35f, 0.35f)) * length, length * 0.28f,
                   {Pick(colours, random.Between(0, 1)), 0.55f, 0.5f});
    }
    return canvas;
}
