/*
 * Paints a sheet of four by four small decorations for the ground on a transparent base. A column
 * holds one kind, in the order flowers, tuft, pebbles and petals, and a row holds one variant of
 * each. The drawing functions scatter their strokes around the middle of a unit square and share
 * one generator, so a change in one alters what is drawn after it.
 */
#include "practice/art/Brushwork.h"
#include "practice/art/GroundMaterials.h"
#include "practice/land/Angles.h"

#include <cmath>

namespace
{
void DrawTuft(Canvas& canvas, const glm::vec2& middle, float size, PracticeRandom& random)
{
    for (int i = 0; i < 34; ++i)
    {
        // Up is towards smaller y. With a size of 0.34 at most, feet and tips stay within 0.34 to
        // either side, inside the square.
        glm::vec2 foot = middle + size * random.Within({-0.5f, -0.1f}, {0.5f, 0.35f});
        glm::vec2 tip = foot + size * random.Within({-0.5f, -1.0f}, {0.5f, -0.5f});
        canvas.Blade(foot, tip, 0.012f, {Pick(MeadowColours, random.Between(0.1f, 1)), 0.95f, 0.5f});
    }
}

void DrawFlowers(Canvas& canvas, const glm::vec2& middle, const glm::vec3& colour, PracticeRandom& random)
{
    for (int i = 0; i < 9; ++i)
    {
        glm::vec2 flower = middle + 0.30f * random.Direction() * random.Between(0.1f, 1);
        // The stem is drawn before its flower, whose petals then hide the upper end; the yellow
        // centre comes last and covers where the petals meet.
        canvas.Blade(flower + glm::vec2(0.01f, 0.07f), flower, 0.008f, {MeadowColours[0], 0.9f});
        float radius = random.Between(0.014f, 0.022f);
        for (int petal = 0; petal < 5; ++petal)
        {
            glm::vec2 out = GetDirection(float(petal) / 5 * TwoPi) * radius;
            canvas.Dab(flower + out, out, radius * 0.75f, {colour * random.Between(0.88f, 1.08f), 0.95f, 0.3f});
        }
        canvas.Dab(flower, {radius * 0.5f, 0}, radius * 0.5f, {{0.93f, 0.76f, 0.32f}, 1, 0.4f});
    }
}

void DrawPebbles(Canvas& canvas, const glm::vec2& middle, PracticeRandom& random)
{
    for (int i = 0; i < 7; ++i)
    {
        // The distance is spread evenly, which crowds the pebbles towards the middle. The farthest
        // one reaches 0.355, so it is not cut by the square's edge.
        glm::vec2 place = middle + 0.3f * random.Direction() * random.Between(0.1f, 1);
        float radius = random.Between(0.02f, 0.055f);
        DrawStone(canvas, place, radius, glm::vec3(0.72f, 0.68f, 0.60f) * random.Between(0.8f, 1.1f),
                  random.Between(0, TwoPi));
    }
}

void DrawFallenPetals(Canvas& canvas, const glm::vec2& middle, PracticeRandom& random)
{
    for (int i = 0; i < 26; ++i)
    {
        // The root spreads the petals evenly over the disc: a quarter of them fall within half the
        // radius, which is a quarter of the area.
        glm::vec2 place = middle + 0.38f * random.Direction() * std::sqrt(random.Between(0, 1));
        canvas.Dab(place, random.Direction() * 0.02f, 0.011f,
                   {glm::vec3(0.96f, 0.74f, 0.74f) * random.Between(0.9f, 1.03f), 0.9f, 0.4f});
    }
}
}

Canvas PaintDetails()
{
    constexpr glm::vec3 white(0.97f, 0.95f, 0.88f), violet(0.66f, 0.56f, 0.80f), yellow(0.96f, 0.84f, 0.42f);
    // Transparent parts have the colour of grass, which shows through at the edges of what is drawn.
    Canvas canvas({4, 4}, PixelsPerUnit, glm::vec4(MeadowColours[1], 0));
    PracticeRandom random(15);
    for (int row = 0; row < 4; ++row)
    {
        glm::vec2 middle(0.5f, float(row) + 0.5f);
        constexpr std::array flowers = {white, yellow, violet, white};
        DrawFlowers(canvas, middle, flowers[size_t(row)], random);
        // Set 0.1 lower than the others because the blades rise from their feet.
        DrawTuft(canvas, middle + glm::vec2(1, 0.1f), random.Between(0.22f, 0.34f), random);
        DrawPebbles(canvas, middle + glm::vec2(2, 0), random);
        DrawFallenPetals(canvas, middle + glm::vec2(3, 0), random);
    }
    return canvas;
}
