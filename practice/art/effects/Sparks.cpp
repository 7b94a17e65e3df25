#include "practice/art/effects/Models.h"
#include "practice/art/effects/Pictures.h"
#include "practice/art/Light.h"
#include "practice/land/Angles.h"

#include <sstream>

namespace
{
// At birth, at the middle time and at death.
void Dress(PracticeMesh::Particles& sparks, const XMLRow& row, bool isLight)
{
    const std::vector<float> sizes = ReadNumbers(row, "Sizes", {1, 1, 1}),
                             strengths = ReadNumbers(row, "Strengths", {1, 1, 0});
    std::istringstream colours(Read<std::string>(row, "Colours", "FFFFFF FFFFFF FFFFFF"));
    for (size_t i = 0; i < 3; ++i)
    {
        std::string colour;
        colours >> colour;
        // Light is added as it is: it fades by getting darker.
        sparks.Colours[i] = PackColour(ToColour(colour) * (isLight ? strengths.at(i) : 1.0f), strengths.at(i));
        sparks.Sizes[i] = sizes.at(i) * 0.70710678f; // of the whole square, not of half its diagonal
    }
    sparks.MiddleTime = Read(row, "Middle", 0.5f);
}

// From an area and upwards, or from one point into a cone. That is a fan to both sides of its axis, which spins a
// little less than half a turn in each frame.
PracticeMesh::Bone Aim(PracticeMesh::Particles& sparks, const XMLRow& row, size_t frames)
{
    const Path path(row);
    const float aim = glm::radians(Read(row, "Aim", 0.0f)), cone = glm::radians(Read(row, "Cone", 0.0f));
    const std::vector<float> area = ReadNumbers(row, "Area", {0});
    sparks.FromArc = cone > 0;
    sparks.Arc = {{0}, {2 * cone}};
    sparks.Width = {{0}, {sparks.FromArc ? 1 : area.front()}};
    sparks.Depth = {{0}, {sparks.FromArc ? 1 : area.back()}};
    return MakeBone(frames,
                    [&](float time)
                    {
                        const glm::mat4 place = glm::rotate(path.At(time), aim, AxisX);
                        return sparks.FromArc ? glm::rotate(glm::rotate(place, 2.4f * time / FrameSeconds, AxisY),
                                                            TwoPi / 4 - cone, AxisZ)
                                              : place;
                    });
}
}

EffectModel MakeSparks(const XMLRow& row, size_t frames)
{
    auto always = [&](const char* name, float otherwise) { return PracticeMesh::Always(Read(row, name, otherwise)); };
    const EffectPicture& picture = FindPicture(Read<std::string>(row, "Picture", ""));
    PracticeMesh::Particles sparks;
    sparks.Texture = std::string(picture.Name) + ".dds";
    sparks.FrameColumns = sparks.FrameRows = uint8_t(picture.Frames);
    sparks.PlayFrames = picture.Frames > 1;
    sparks.BlendMode = picture.IsLight ? PracticeMesh::Blend::Add : PracticeMesh::Blend::Transparent;
    sparks.Streaks = Read(row, "Streaks", false);
    sparks.Rate = always("Rate", 20);
    sparks.Life = always("Life", 1);
    sparks.Speed = always("Speed", 0);
    sparks.SpeedSpread = always("Spread", 0);
    sparks.Gravity = always("Gravity", 0);
    sparks.Damping = Read(row, "Damping", 0.0f);
    Dress(sparks, row, picture.IsLight);

    // The game rounds whole numbers between two keys down: some are born only from the second one to the third.
    const float end = FrameSeconds * float(frames), from = Read(row, "From", 0.0f), to = Read(row, "To", end);
    sparks.Emission = {{0, uint32_t(from * 1000), uint32_t(to * 1000), uint32_t(end * 1000)}, {0, 1, 1, 0}};

    EffectModel model;
    model.Mesh.Positions = {glm::vec3(0)}; // a file without texture coordinates is refused
    model.Mesh.TextureCoordinates = {glm::vec2(0)};
    model.Mesh.Bones = {Aim(sparks, row, frames)};
    sparks.Bone = 0;
    model.Mesh.Emitters = {sparks};
    model.Look.Frames.resize(frames);
    return model;
}
