/*
 * Paints 64 frames of a tumbling petal, and hangs five particle emitters that play them into the
 * crown of a tree.
 */
#include "practice/art/Petals.h"

#include "practice/art/Canvas.h"
#include "practice/land/Angles.h"

#include <algorithm>

namespace
{
constexpr uint8_t Frames = 8; // along each side of the texture
}

PracticeImage PaintPetalTexture()
{
    constexpr glm::vec3 rose(1.0f, 0.86f, 0.88f);
    // The clear pixels are rose as well, so that no other colour bleeds in at the edge of the
    // petal.
    Canvas canvas({Frames, Frames}, 16, glm::vec4(rose, 0));
    for (int i = 0; i < Frames * Frames; ++i)
    {
        // The cosine runs through five whole periods and the direction below through two whole
        // turns, so the last frame leads back to the first. At frame 16 the time is 0.25, `open`
        // is 0 and the petal is at its narrowest.
        float time = float(i) / (Frames * Frames), open = std::abs(std::cos(time * 5 * TwoPi));
        glm::vec2 middle(float(i % Frames) + 0.5f, float(i / Frames) + 0.5f);
        canvas.Dab(middle, GetDirection(time * 2 * TwoPi) * 0.42f, 0.10f + 0.18f * open,
                   {rose * (0.85f + 0.15f * open), 1, 0.4f});
    }
    return canvas.GetPicture();
}

void AddPetals(PracticeMesh& tree, const glm::vec3& crownMiddle, const glm::vec3& crown)
{
    PracticeMesh::Particles petals;
    petals.Speed = PracticeMesh::Always(0.6f);
    petals.SpeedSpread = PracticeMesh::Always(0.7f);
    petals.Arc = PracticeMesh::Always(0.5f);
    petals.Gravity = PracticeMesh::Always(0.13f);
    petals.Life = PracticeMesh::Always(7);
    petals.Rate = PracticeMesh::Always(0.7f);
    petals.Width = PracticeMesh::Always(0.4f); // the wind upwards
    petals.Depth = PracticeMesh::Always(-1);   // and along x
    // White to the end, with only alpha going to 0, so that petals do not darken as they fade.
    petals.Colours = {0xFFFFFFFF, 0xFFFFFFFF, 0x00FFFFFF};
    petals.Sizes.fill(0.11f);
    petals.MiddleTime = 0.9f; // then they fade
    petals.FrameColumns = petals.FrameRows = Frames;
    petals.PlayFrames = true;
    petals.Texture = PetalTexture;
    petals.FromArc = true;
    petals.BlendMode = PracticeMesh::Blend::Transparent;
    petals.Bone = -1;
    for (int i = 0; i < 5; ++i)
    {
        // Steps of 2.4 radians spread the five around the crown without two of them lining up.
        // They share every setting but the offset.
        glm::vec2 side = GetDirection(float(i) * 2.4f) * 0.8f;
        petals.EmitterOffset = crownMiddle + crown * glm::vec3(side.x, -0.3f, side.y);
        tree.Emitters.push_back(petals);
    }
}
