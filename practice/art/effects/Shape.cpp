/*
 * Makes a model from a row: copies of one form with one picture, spread around a path, and how
 * they look in each frame. Each copy gets two bones, one for its place and a child for its size
 * and roll. They must be there before its corners are added, as AddForm ties these to the last
 * bone and Surround reads the last two. The box around all copies must be complete before the
 * depth test is chosen, which then goes into every frame.
 */
#include "practice/art/effects/Forms.h"
#include "practice/art/effects/Models.h"
#include "practice/art/effects/Pictures.h"
#include "practice/art/Light.h"
#include "practice/land/Random.h"

namespace
{
PracticeMesh::Subset MakeSubset(const XMLRow& row, const EffectPicture& picture, size_t frames)
{
    PracticeMesh::Subset subset;
    subset.BlendMode = picture.IsLight ? PracticeMesh::Blend::Add : PracticeMesh::Blend::Transparent;
    subset.CullMode = PracticeMesh::Cull::None;
    if (picture.Frames > 1)
    {
        subset.Moves = PracticeMesh::Animation::Sheet;
        subset.AnimationX = subset.AnimationY = float(picture.Frames);
        // Without a Play of its own, the sheet runs through once in the whole effect. The row
        // counts in seconds, the mesh in milliseconds.
        subset.Duration = uint32_t(1000 * Read(row, "Play", FrameSeconds * float(frames)));
    }
    return subset;
}

void AddForm(PracticeMesh& mesh, const EffectForm& form, const glm::vec3& tint, float frameSize)
{
    const size_t first = mesh.Positions.size();
    for (const EffectForm::Corner& corner : form.Corners)
    {
        mesh.Positions.push_back(corner.Position);
        // Shrinks the coordinates to the first frame of the sheet: with 4 along each side they run
        // from 0 to 0.25.
        mesh.TextureCoordinates.push_back(corner.Coordinates * frameSize);
        mesh.Colours.push_back(PackColour(tint * corner.Shade));
        mesh.Weights.push_back({255, 0, 0, 0});
        // The number of the bone has to fit into a byte. With two bones for each copy, that is
        // enough for 128 copies.
        mesh.BoneIndices.push_back({uint8_t(mesh.Bones.size() - 1), 0, 0, 0});
    }
    for (uint16_t index : form.Indices)
    {
        mesh.Indices.push_back(uint16_t(first + index));
    }
}

// All that the corners of a form reach on their last two bones. At rest, every copy lies in the middle.
void Surround(PracticeAnimation::Model& look, const EffectForm& form, std::span<const PracticeMesh::Bone> bones)
{
    const auto& places = bones[bones.size() - 2].KeyMatrices;
    const auto& shapes = bones[bones.size() - 1].KeyMatrices;
    for (size_t key = 0; key < places.size(); ++key)
    {
        for (const EffectForm::Corner& corner : form.Corners)
        {
            const glm::vec4 point = shapes[key] * glm::vec4(corner.Position, 1);
            const bool turns = form.Faces != EffectForm::Fixed;
            // How the camera will turn a form is not known here, so a ball around its place stands
            // for each corner, as wide as the corner is far from it. A fixed form gives the exact
            // point.
            const glm::vec3 middle(turns ? places[key][3] : places[key] * point);
            const float reach = turns ? glm::length(glm::vec3(point)) : 0;
            look.Low = glm::min(look.Low, middle - reach);
            look.High = glm::max(look.High, middle + reach);
        }
    }
}

// Light gets darker, paint thinner.
std::vector<PracticeAnimation::Frame> MakeFrames(const Curve& strength, size_t count, bool isLight, bool hasDepthTest)
{
    std::vector<PracticeAnimation::Frame> frames(count);
    for (size_t i = 0; i < count; ++i)
    {
        // Clamped, so that the number fills one byte and does not spill into the next. A strength
        // of 0.5 gives 127, which is 0x7F7F7F7F for light and 0x7FFFFFFF for paint.
        const auto shown = uint32_t(std::clamp(strength.At(FrameSeconds * float(i)), 0.0f, 1.0f) * 255);
        frames[i].Colour = isLight ? shown * 0x01010101 : shown << 24 | 0xFFFFFF;
        frames[i].BlendMode = isLight ? PracticeAnimation::Blend::AddByColour : PracticeAnimation::Blend::Transparent;
        frames[i].Visible = shown > 0;
        frames[i].DepthTest = hasDepthTest;
    }
    return frames;
}
}

glm::vec3 ToColour(const std::string& text)
{
    // Throws when the text does not begin with a hexadecimal number. FF8000 gives 1, 0.502 and 0.
    const auto number = uint32_t(std::stoul(text, nullptr, 16));
    return glm::vec3(number >> 16 & 0xFF, number >> 8 & 0xFF, number & 0xFF) / 255.0f;
}

EffectModel MakeShape(const XMLRow& row, size_t frames)
{
    const EffectPicture& picture = FindPicture(Read<std::string>(row, "Picture", ""));
    const EffectForm form = MakeForm(Read<std::string>(row, "Form", "Card"));
    const glm::vec3 tint = ToColour(Read<std::string>(row, "Tint", "FFFFFF"));
    const Path path(row);
    const Curve size(row, "Size", 1), height(row, "Height", 1), lean(row, "Lean", 0), roll(row, "Roll", 0),
        lift(row, "Lift", 0);
    const int copies = Read(row, "Copies", 1);
    const float later = Read(row, "Later", 0.0f), vary = Read(row, "Vary", 0.0f);

    EffectModel model;
    model.Mesh.Textures = {std::string(picture.Name) + ".dds"};
    model.Mesh.Subsets = {MakeSubset(row, picture, frames)};
    // The box starts inside out, so that the first corner sets both of its ends.
    model.Look.Low = glm::vec3(1000);
    model.Look.High = glm::vec3(-1000);
    PracticeRandom random(1);
    for (int copy = 0; copy < copies; ++copy)
    {
        // Four copies stand at 0, 90, 180 and 270 degrees, and each starts later than the one
        // before. A Vary of 0.2 makes their size and lean 0.8 to 1.2 times as large.
        const float other = 1 + random.Between(-vary, vary), turn = 360.0f * float(copy) / float(copies),
                    delay = later * float(copy);
        auto place = [&](float time)
        {
            const glm::mat4 matrix = path.At(time, turn, delay);
            return form.Faces == EffectForm::Fixed
                       ? glm::rotate(matrix, glm::radians(lean.At(time - delay) * other), AxisX)
                       : glm::translate(glm::mat4(1), glm::vec3(matrix[3])); // the camera turns it
        };
        auto shape = [&](float time)
        {
            // Stays above 0, as a width of 0 would collapse the whole matrix.
            const float width = std::max(size.At(time - delay) * other, 0.001f);
            const glm::mat4 lifted = glm::translate(glm::mat4(1), AxisY * lift.At(time - delay));
            // Works from right to left: the form is scaled, then rolled, then lifted. So neither
            // its size nor its roll changes how far it is lifted.
            return glm::scale(glm::rotate(lifted, glm::radians(roll.At(time - delay)), AxisZ),
                              {width, width * height.At(time - delay), width});
        };
        std::vector<PracticeMesh::Bone>& bones = model.Mesh.Bones;
        bones.push_back(MakeBone(frames, place));
        bones.back().Flags = form.Faces;
        bones.push_back(MakeBone(frames, shape));
        bones.back().Parent = uint32_t(bones.size() - 2);
        AddForm(model.Mesh, form, tint, 1.0f / float(picture.Frames));
        Surround(model.Look, form, bones);
    }
    // What is flat lies on the ground, and no slope shall hide it.
    const bool hasDepthTest = model.Look.Low.y < model.Look.High.y && !Read(row, "OnTop", false);
    model.Look.Frames = MakeFrames({row, "Strength", 1}, frames, picture.IsLight, hasDepthTest);
    return model;
}
