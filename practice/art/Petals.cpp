#include "practice/art/Petals.h"

#include "practice/art/Angles.h"
#include "practice/art/Canvas.h"

#include <algorithm>

namespace
{
constexpr uint8_t Frames = 8; // along each side of the texture
}

PracticeImage PaintPetalTexture()
{
    constexpr glm::vec3 rose(1.0f, 0.86f, 0.88f);
    Canvas canvas({Frames, Frames}, 16, glm::vec4(rose, 0));
    for (int i = 0; i < Frames * Frames; ++i)
    {
        float time = float(i) / (Frames * Frames), open = std::abs(std::cos(time * 5 * TwoPi));
        glm::vec2 middle(float(i % Frames) + 0.5f, float(i / Frames) + 0.5f);
        canvas.Dab(middle, GetDirection(time * 2 * TwoPi) * 0.42f, 0.10f + 0.18f * open,
                   {rose * (0.85f + 0.15f * open), 1, 0.4f});
    }
    return canvas.GetPicture();
}

void AddPetals(PracticeMesh& tree, const glm::vec3& crownMiddle, const glm::vec3& crown)
{
    // Speed, how much it differs, arc, gravity, life in seconds, births in a second, and the wind upwards and along x.
    constexpr std::array settings = {0.6f, 0.7f, 0.5f, 0.13f, 7.0f, 0.7f, 0.4f, -1.0f};
    PracticeMesh::Particles petals;
    std::transform(settings.begin(), settings.end(), petals.Curves.begin(),
                   [](float value) {
                       return PracticeMesh::Curve<float>{{0}, {value}};
                   });
    petals.Colours = {0xFFFFFFFF, 0xFFFFFFFF, 0x00FFFFFF};
    petals.Settings = {0.11f, 0.11f, 0.11f, 0.9f, 0}; // sizes, and when they begin to fade
    petals.Columns = petals.Rows = Frames;
    petals.Texture = PetalTexture;
    petals.Flag = 1;  // sideways
    petals.Count = 1; // frame after frame
    petals.BlendMode = PracticeMesh::Blend::Transparent;
    petals.Bone = -1;
    for (int i = 0; i < 5; ++i)
    {
        glm::vec2 side = GetDirection(float(i) * 2.4f) * 0.8f;
        petals.Vector = crownMiddle + crown * glm::vec3(side.x, -0.3f, side.y);
        tree.Emitters.push_back(petals);
    }
}
