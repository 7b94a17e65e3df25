/*
 * Tells where things hang on a hero, joining a table of offsets with bone numbers. The offsets are
 * chosen by model and work, the bone numbers by work and by whether the model is a woman. An
 * offset only fits the bone it is paired with, so a change to one calls for a look at the other.
 */
#include "practice/art/people/Slots.h"

namespace
{
struct Row
{
    // Shield has a default because only the rows for work 4 give one.
    glm::vec3 Back, ShoulderL, ShoulderR, Weapon, Shield{0.0f};
};

// Indexed by model, then work, both from 0 here. An empty entry marks a shoulder that GetSlots
// leaves out: the right one for women of work 2, the left one for women of work 4.
constexpr Row Offsets[4][4] = {
    {{{0, 2.247f, 0.226f}, {0.236f, 2.369f, 0.035f}, {-0.236f, 2.369f, 0.035f}, {-0.567f, 1.307f, -0.241f}},
     {{0, 2.247f, 0.182f}, {0.228f, 2.33f, 0.005f}, {-0.228f, 2.33f, 0.005f}, {-0.502f, 1.379f, -0.156f}},
     {{0, 2.247f, 0.182f}, {0.188f, 2.367f, 0.01f}, {-0.188f, 2.367f, 0.01f}, {-0.596f, 1.31f, -0.062f}},
     {{0, 2.242f, 0.182f},
      {0.228f, 2.35f, -0.003f},
      {-0.228f, 2.35f, -0.003f},
      {-0.816f, 1.731f, -0.206f},
      {0.689f, 1.554f, -0.03f}}},
    {{{0, 2.127f, 0.244f}, {0.264f, 2.319f, 0.084f}, {-0.264f, 2.319f, 0.084f}, {-0.432f, 1.312f, -0.049f}},
     {{0, 2.125f, 0.167f}, {0.152f, 2.312f, 0.075f}, {}, {-0.365f, 1.379f, -0.037f}},
     {{0, 2.106f, 0.238f}, {0.279f, 2.27f, 0.086f}, {-0.279f, 2.27f, 0.086f}, {-0.454f, 1.3f, -0.072f}},
     {{0, 2.127f, 0.244f}, {}, {0, 2.347f, 0.205f}, {-0.389f, 1.07f, -0.048f}, {0.498f, 1.506f, 0.184f}}},
    {{{0, 2.603f, 0.632f}, {0.335f, 3.078f, 0.015f}, {-0.335f, 3.078f, 0.015f}, {-0.939f, 1.331f, 0.114f}},
     {{0, 2.643f, 0.371f}, {0.365f, 2.993f, 0.123f}, {-0.524f, 2.731f, 0.12f}, {-0.767f, 1.452f, 0.103f}},
     {{0, 2.603f, 0.485f}, {0.413f, 3.004f, 0.065f}, {-0.413f, 3.004f, 0.065f}, {-0.979f, 1.308f, 0.075f}},
     {{0, 2.645f, 0.433f},
      {0.387f, 3.087f, 0.054f},
      {-0.387f, 3.087f, 0.054f},
      {-1.586f, 1.987f, 0.398f},
      {1.242f, 1.807f, 0.354f}}},
    {{{0, 1.367f, 0.094f}, {0.106f, 1.567f, 0.055f}, {-0.111f, 1.564f, 0.055f}, {-0.336f, 0.876f, -0.043f}},
     {{0, 1.362f, 0.094f}, {0.134f, 1.458f, 0.051f}, {}, {-0.254f, 0.912f, 0.053f}},
     {{0, 1.362f, 0.094f}, {0.27f, 1.571f, 0}, {-0.26f, 1.595f, 0}, {-0.336f, 0.872f, -0.043f}},
     {{0, 1.367f, 0.094f}, {}, {0, 1.456f, 0.158f}, {-0.177f, 0.83f, -0.093f}, {0.352f, 1.059f, 0.072f}}}};
}

std::vector<Slot> GetSlots(uint32_t model, uint32_t work)
{
    // Both must be from 1 to 4; model 3 with work 2 reads Offsets[2][1].
    const Row& row = Offsets[model - 1][work - 1];
    // Models 2 and 4 are the women.
    const bool woman = model % 2 == 0;
    // The man's left shoulder has a bone of its own, 13, and his weapon, right shoulder and back
    // are each one number higher than hers: 18, 19 and 20 instead of 17, 18 and 19.
    if (work == 4)
    {
        // A woman's shoulders are one thing, which hangs between them.
        return woman ? std::vector<Slot>{{Slot::Back, 19, row.Back},
                                         {Slot::ShoulderR, 18, row.ShoulderR},
                                         {Slot::Weapon, 17, row.Weapon},
                                         {Slot::Shield, 12, row.Shield}}
                     : std::vector<Slot>{{Slot::Back, 20, row.Back},
                                         {Slot::ShoulderL, 13, row.ShoulderL},
                                         {Slot::ShoulderR, 19, row.ShoulderR},
                                         {Slot::Weapon, 18, row.Weapon},
                                         {Slot::Shield, 12, row.Shield}};
    }
    std::vector<Slot> slots{{Slot::ShoulderL, 12, row.ShoulderL}, {Slot::Weapon, 17, row.Weapon}};
    if (woman && work == 2) // nothing hangs on her right shoulder
    {
        // With no right shoulder, the back takes bone 18, which is otherwise the shoulder's,
        // instead of 19.
        slots.push_back({Slot::Back, 18, row.Back});
        return slots;
    }
    // The order of the slots differs between works, so they should be told apart by Use and not by
    // their position.
    slots.push_back({Slot::ShoulderR, 18, row.ShoulderR});
    slots.push_back({Slot::Back, 19, row.Back});
    return slots;
}
