/*
 * Turns an XML table into effects held in memory: for each row, the models of an animation and the
 * meshes that belong to them. A Shape row starts a mesh of its own and fills it with copies of a
 * form that two bones each move; a row of another kind adds an emitter to a mesh that following
 * rows can share. Numbers that change with time go through Curve and Path, which MakeBone samples
 * once per frame into keys. Meshes and Animation.Models must grow together, since a mesh and its
 * model are matched by their index.
 */
#include "practice/art/effects/EffectTable.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "practice/art/Angles.h"
#include "practice/art/effects/EffectForms.h"
#include "practice/art/effects/EffectPictures.h"
#include "practice/art/Light.h"
#include "practice/art/Random.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace
{
using Frame = PracticeAnimation::Frame;

constexpr glm::vec3 AxisX(1, 0, 0), AxisY(0, 1, 0), AxisZ(0, 0, 1);
constexpr float FrameSeconds = PracticeAnimation::FrameTime / 1000.0f;

template <typename Value>
Value Read(const XMLRow& row, const char* name, Value otherwise)
{
    row.Read(name, otherwise);
    return otherwise;
}

// Numbers between commas or blanks.
std::vector<float> ReadNumbers(const XMLRow& row, const char* name, std::vector<float> otherwise)
{
    std::string text;
    if (!row.Read(name, text))
    {
        return otherwise;
    }
    std::replace(text.begin(), text.end(), ',', ' ');
    std::istringstream stream(text);
    std::vector<float> numbers{std::istream_iterator<float>(stream), {}};
    // Reading stops at the first thing that is no number. If that is before the end, as in "1,x",
    // the text is refused; so is a text of nothing but blanks and commas. Only a failed row.Read
    // gives the default.
    if (!stream.eof() || numbers.empty())
    {
        throw std::runtime_error(row.GetPath() + "/" + name + ": " + text);
    }
    return numbers;
}

// Without the attribute this is the origin. With fewer than three numbers at() throws, and numbers
// after the third are ignored.
glm::vec3 ReadPoint(const XMLRow& row, const char* name)
{
    std::vector<float> numbers = ReadNumbers(row, name, {0, 0, 0});
    return {numbers.at(0), numbers.at(1), numbers.at(2)};
}

// Takes red, green and blue from the high byte to the low one: "FF8000" becomes (1, 0.502, 0).
// Text that does not start with a hexadecimal number, such as an empty one, makes stoul throw.
glm::vec3 ToColour(const std::string& text)
{
    auto number = uint32_t(std::stoul(text, nullptr, 16));
    return glm::vec3(number >> 16 & 0xFF, number >> 8 & 0xFF, number & 0xFF) / 255.0f;
}

// A number for all times, or pairs of a time in seconds and a number.
class Curve
{
public:
    Curve(const XMLRow& row, const char* name, float otherwise) : Numbers(ReadNumbers(row, name, {otherwise}))
    {
        // A lone number becomes a pair with time 0, so At finds a time at each even index and its
        // value right after it.
        if (Numbers.size() == 1)
        {
            Numbers.insert(Numbers.begin(), 0);
        }
    }

    // Finds the first key later than `seconds` and mixes it with the one before. Ahead of the
    // first key its value holds, and from the last key on the last value does. With "0 1 2 5" at
    // second 1, next stops at 2 and the result is halfway between 1 and 5, which is 3.
    float At(float seconds) const
    {
        size_t next = 0;
        while (next < Numbers.size() && Numbers[next] <= seconds)
        {
            next += 2;
        }
        if (next == 0 || next >= Numbers.size())
        {
            return Numbers[next == 0 ? 1 : Numbers.size() - 1];
        }
        // The loop has left from <= seconds < to, so the divisor is above zero even if two keys
        // share a time; such a pair makes a jump.
        const float from = Numbers[next - 2], to = Numbers[next];
        return glm::mix(Numbers[next - 1], Numbers[next + 1], (seconds - from) / (to - from));
    }

private:
    std::vector<float> Numbers;
};

// Where something is: somewhere around an upright axis.
struct Path
{
    explicit Path(const XMLRow& row)
        : Middle(ReadPoint(row, "At")), Rise(row, "Rise", 0), Radius(row, "Radius", 0), Turn(row, "Turn", 0)
    {
    }

    // `turn` is added, in degrees; `delay` holds back everything but the turning.
    glm::mat4 At(float seconds, float turn = 0, float delay = 0) const
    {
        // Until the delay is over, Rise and Radius stay at their values for time 0.
        float then = std::max(seconds - delay, 0.0f);
        glm::mat4 place = glm::translate(glm::mat4(1), Middle + AxisY * Rise.At(then));
        // Turning uses the time without the delay, so copies that start later keep their angles to
        // each other. The matrices act from last to first: a point is moved out along Z, then
        // turned about the axis, then lifted to its height. A radius of 2 and a turn of 90 degrees
        // end up 2 along X from the middle.
        place = glm::rotate(place, glm::radians(Turn.At(seconds) + turn), AxisY);
        return glm::translate(place, AxisZ * Radius.At(then));
    }

    glm::vec3 Middle;
    Curve Rise, Radius, Turn;
};

// A key for each frame, and one for the end.
template <typename Place>
PracticeMesh::Bone MakeBone(size_t frames, uint32_t flags, Place place)
{
    // Key times count 4800 to the second, while FrameTime is in milliseconds. Multiplying before
    // dividing keeps the whole-number division from losing more than it must.
    constexpr uint32_t ticksPerFrame = PracticeAnimation::FrameTime * 4800 / 1000;
    PracticeMesh::Bone bone;
    bone.Flags = flags;
    bone.Tracks = {{0, uint32_t(frames)}};
    // Runs to `frames` inclusive, which makes frames + 1 keys; the track above names `frames` as
    // its last one.
    for (size_t frame = 0; frame <= frames; ++frame)
    {
        bone.KeyTimes.push_back(uint32_t(frame) * ticksPerFrame);
        bone.KeyMatrices.push_back(place(FrameSeconds * float(frame)));
    }
    return bone;
}

// Appends the form to what the mesh already holds and ties each corner with full weight to one
// bone. Coordinates are shrunk to the first picture of a sheet: with four columns, 1 across
// becomes 0.25.
void AddCopy(PracticeMesh& mesh, const EffectForm& form, uint8_t bone, const glm::vec3& tint, const glm::vec2& frame)
{
    // Must be taken before the corners are added, as the form's indices count from its own first
    // corner. Indices have 16 bits, which limits the corners of a whole mesh.
    auto first = uint16_t(mesh.Positions.size());
    for (const EffectForm::Corner& corner : form.Corners)
    {
        mesh.Positions.push_back(corner.Position);
        mesh.TextureCoordinates.push_back(corner.Coordinates * frame);
        mesh.Colours.push_back(PackColour(tint * corner.Shade));
        mesh.Weights.push_back({255, 0, 0, 0});
        mesh.BoneIndices.push_back({bone, 0, 0, 0});
    }
    for (uint16_t index : form.Indices)
    {
        mesh.Indices.push_back(uint16_t(first + index));
    }
}

PracticeMesh::Subset MakeSubset(const XMLRow& row, const EffectPicture& picture, float seconds)
{
    PracticeMesh::Subset subset{.BlendMode =
                                    picture.IsLight ? PracticeMesh::Blend::Add : PracticeMesh::Blend::Transparent,
                                .CullMode = PracticeMesh::Cull::None};
    // A single picture needs no sheet animation. Otherwise the sheet runs for Play seconds, by
    // default the length of the effect, stored in milliseconds.
    if (picture.Columns * picture.Rows > 1)
    {
        subset.Moves = PracticeMesh::Animation::Sheet;
        subset.AnimationX = float(picture.Columns);
        subset.AnimationY = float(picture.Rows);
        subset.Duration = uint32_t(1000 * Read(row, "Play", seconds));
    }
    return subset;
}

// What the moved corners of a model reach; so it is seen as long as a part of it is in view.
struct Box
{
    void Include(const glm::vec3& low, const glm::vec3& high)
    {
        Low = glm::min(Low, low);
        High = glm::max(High, high);
    }
    // A form that is not Fixed is turned towards the camera, so its corners can point anywhere
    // around the middle. It is therefore measured by distance: a corner at (3, 4, 0) reaches 5 to
    // each side. A Fixed form is measured where its matrices put it.
    void Include(const EffectForm& form, const glm::mat4& place, const glm::mat4& shape)
    {
        for (const EffectForm::Corner& corner : form.Corners)
        {
            const glm::vec3 point(shape * glm::vec4(corner.Position, 1)), middle(place[3]);
            const glm::vec3 reach(glm::length(point)), fixed(place * glm::vec4(point, 1));
            const bool turns = form.Faces != EffectForm::Fixed;
            Include(turns ? middle - reach : fixed, turns ? middle + reach : fixed);
        }
    }

    // Starts inside out, so that the first point included sets both ends.
    glm::vec3 Low{1000}, High{-1000};
};

// The file number is the count of models before this one is added, so the first is "_0". Call it
// once for each mesh added, or the two lists no longer match.
void AddModel(PracticeEffect& effect, const Box& box, const std::vector<Frame>& frames)
{
    std::string file = Format("%s_%d.msh", effect.Name.c_str(), int(effect.Animation.Models.size()));
    effect.Animation.Models.push_back({std::move(file), box.Low, box.High, frames});
}

// Light gets darker, paint thinner.
std::vector<Frame> MakeFrames(const XMLRow& row, size_t count, bool isLight, bool hasDepthTest)
{
    const Curve strength(row, "Strength", 1);
    std::vector<Frame> frames(count);
    for (size_t i = 0; i < count; ++i)
    {
        // Strength is held to 0 to 1 and becomes a byte: 0.5 gives 127, or 7F. For light it is
        // copied into all four bytes, 7F7F7F7F; for paint it goes only into the top byte,
        // 7FFFFFFF. At 0 the frame is hidden altogether.
        auto shown = uint32_t(std::clamp(strength.At(FrameSeconds * float(i)), 0.0f, 1.0f) * 255);
        frames[i].Colour = isLight ? shown * 0x01010101 : shown << 24 | 0xFFFFFF;
        frames[i].BlendMode = isLight ? PracticeAnimation::Blend::AddByColour : PracticeAnimation::Blend::Transparent;
        frames[i].Visible = shown > 0;
        frames[i].DepthTest = hasDepthTest;
    }
    return frames;
}

// Gives each copy a pair of bones: the first places it in the world, and its child rolls and
// scales it. They are apart because a form that faces the camera must keep its roll and size while
// its placing bone is turned.
void AddShape(PracticeEffect& effect, const XMLRow& row, size_t frames)
{
    const EffectPicture& picture = FindEffectPicture(Read<std::string>(row, "Picture", ""));
    const EffectForm form = MakeEffectForm(Read<std::string>(row, "Form", "Card"));
    PracticeMesh& mesh = effect.Meshes.emplace_back();
    mesh.Textures = {std::string(picture.Name) + ".dds"};
    mesh.Subsets = {MakeSubset(row, picture, FrameSeconds * float(frames))};

    const Path path(row);
    const Curve size(row, "Size", 1), height(row, "Height", 1), lean(row, "Lean", 0), roll(row, "Roll", 0);
    const int copies = Read(row, "Copies", 1);
    const float later = Read(row, "Later", 0.0f), vary = Read(row, "Vary", 0.0f);
    const glm::vec3 tint = ToColour(Read<std::string>(row, "Tint", "FFFFFF"));
    PracticeRandom random(1);
    Box box;
    for (int copy = 0; copy < copies; ++copy)
    {
        // With four copies the turns are 0, 90, 180 and 270 degrees, and with Later at 0.1 the
        // last one starts 0.3 seconds late. A Vary of 0.2 makes a factor from 0.8 to 1.2, which
        // scales the size and the lean.
        const float other = 1 + random.Between(-vary, vary), turn = 360.0f * float(copy) / float(copies),
                    delay = later * float(copy);
        auto place = [&](float time)
        {
            // Path gets time and delay separately because it turns without the delay. The other
            // curves get time - delay; while that is below zero they give their first value.
            const glm::mat4 matrix = path.At(time, turn, delay);
            return form.Faces == EffectForm::Fixed
                       ? glm::rotate(matrix, glm::radians(lean.At(time - delay) * other), AxisX)
                       : glm::translate(glm::mat4(1), glm::vec3(matrix[3])); // the camera turns it
        };
        auto shape = [&](float time)
        {
            // The lower limit keeps a size of 0 from collapsing the matrix. Scaling acts before
            // the roll, so Height stretches the form along its own upright, not along that of the
            // world.
            const float width = std::max(size.At(time - delay) * other, 0.001f);
            const glm::mat4 turned = glm::rotate(glm::mat4(1), glm::radians(roll.At(time - delay)), AxisZ);
            return glm::scale(turned, {width, width * height.At(time - delay), width});
        };
        // Read before the pushes, so it is the number of the placing bone, and parent + 1 that of
        // its child, to which the corners are tied. A corner keeps this number in a byte, which is
        // enough for 128 copies.
        const auto parent = uint32_t(mesh.Bones.size());
        mesh.Bones.push_back(MakeBone(frames, form.Faces, place));
        mesh.Bones.push_back(MakeBone(frames, 0, shape));
        mesh.Bones.back().Parent = parent;
        AddCopy(mesh, form, uint8_t(parent + 1), tint, 1.0f / glm::vec2(picture.Columns, picture.Rows));
        // Uses the same times as the keys of the bones, so the box covers each pose that is
        // stored.
        for (size_t frame = 0; frame <= frames; ++frame)
        {
            box.Include(form, place(FrameSeconds * float(frame)), shape(FrameSeconds * float(frame)));
        }
    }
    // What is flat lies on the ground, and no slope shall hide it.
    const bool hasDepthTest = box.Low.y < box.High.y && !Read(row, "OnTop", false);
    AddModel(effect, box, MakeFrames(row, frames, picture.IsLight, hasDepthTest));
}

// Adds an emitter and its bone to the last mesh, so the caller must have made one that is meant
// for sparks.
void AddSparks(PracticeEffect& effect, const XMLRow& row, size_t frames)
{
    // A curve with one key at time 0, for values that do not change.
    auto always = [&](const char* name, float otherwise) {
        return PracticeMesh::Curve<float>{{0}, {Read(row, name, otherwise)}};
    };
    const EffectPicture& picture = FindEffectPicture(Read<std::string>(row, "Picture", ""));
    PracticeMesh::Particles sparks;
    sparks.Texture = std::string(picture.Name) + ".dds";
    sparks.FrameColumns = uint8_t(picture.Columns);
    sparks.FrameRows = uint8_t(picture.Rows);
    sparks.PlayFrames = picture.Columns * picture.Rows > 1;
    sparks.BlendMode = picture.IsLight ? PracticeMesh::Blend::Add : PracticeMesh::Blend::Transparent;
    sparks.Streaks = Read(row, "Streaks", false);
    sparks.Rate = always("Rate", 20);
    sparks.Life = always("Life", 1);
    sparks.Speed = always("Speed", 0);
    sparks.SpeedSpread = always("Spread", 0);
    sparks.Gravity = always("Gravity", 0);
    sparks.Damping = Read(row, "Damping", 0.0f);
    sparks.MiddleTime = Read(row, "Middle", 0.5f);
    // The game rounds whole numbers between two keys down: born only from the second one to the third.
    const float end = FrameSeconds * float(frames), from = Read(row, "From", 0.0f), to = Read(row, "To", end);
    // With From 0.5 and To 1 in an effect of 2 seconds, the keys are at 0, 500, 1000 and 2000
    // milliseconds.
    sparks.Emission = {{0, uint32_t(from * 1000), uint32_t(to * 1000), uint32_t(end * 1000)}, {0, 1, 1, 0}};

    // Start, middle and end of a spark's life. A list with fewer than three numbers makes at()
    // throw, and a missing colour stays empty, which ToColour refuses.
    const std::vector<float> sizes = ReadNumbers(row, "Sizes", {1, 1, 1}),
                             strengths = ReadNumbers(row, "Strengths", {1, 1, 0});
    std::istringstream colours(Read<std::string>(row, "Colours", "FFFFFF FFFFFF FFFFFF"));
    for (size_t i = 0; i < 3; ++i)
    {
        std::string colour;
        colours >> colour;
        // Light is added as it is: it fades by getting darker.
        sparks.Colours[i] = PackColour(ToColour(colour) * (picture.IsLight ? strengths.at(i) : 1.0f), strengths.at(i));
        sparks.Sizes[i] = sizes.at(i) * 0.70710678f; // of the whole square, not of half its diagonal
    }

    // A cone is a fan that spins around the axis, a little less than half a turn with each key.
    const Path path(row);
    const float aim = glm::radians(Read(row, "Aim", 0.0f)), cone = Read(row, "Cone", 0.0f);
    sparks.FromArc = cone > 0;
    sparks.Arc = {{0}, {glm::radians(cone)}};
    // One number gives a square area, as front and back are then the same; two give width and
    // depth. A cone ignores Area.
    const std::vector<float> area = sparks.FromArc ? std::vector{1.0f} : ReadNumbers(row, "Area", {0});
    sparks.Width = {{0}, {area.front()}};
    sparks.Depth = {{0}, {area.back()}};
    // Divided by the length of a frame, so that key n is turned by n times 2.4 radians.
    const float spin = sparks.FromArc ? 2.4f / FrameSeconds : 0;
    auto place = [&](float time)
    {
        const glm::mat4 matrix = glm::rotate(path.At(time), aim, AxisX);
        return glm::rotate(glm::rotate(matrix, spin * time, AxisY), sparks.FromArc ? TwoPi / 4 : 0, AxisZ);
    };
    PracticeMesh& mesh = effect.Meshes.back();
    // The number the bone is about to get, so this must come before the push.
    sparks.Bone = int8_t(mesh.Bones.size());
    mesh.Bones.push_back(MakeBone(frames, 0, place));
    mesh.Emitters.push_back(sparks);
}

// Something that happens at a time, by its number.
void AddEvents(const XMLRow& row, const char* name, std::vector<Frame>& frames, uint32_t Frame::*event)
{
    // Only the first pair counts. Without the attribute, 0 is written to frame 0. The time is cut
    // down to a whole frame, and one past the last frame makes at() throw.
    const std::vector<float> numbers = ReadNumbers(row, name, {0, 0});
    frames.at(size_t(numbers.at(0) / FrameSeconds)).*event = uint32_t(numbers.at(1));
}

PracticeEffect ReadEffect(const XMLRow& row)
{
    PracticeEffect effect{Read<std::string>(row, "Name", ""), {}, {}};
    const auto frames = size_t(std::lround(Read(row, "Seconds", 1.0f) / FrameSeconds));
    for (const XMLRow& part : row.GetRows())
    {
        // A row with another name than Shape is read as sparks. A Shape between two of them ends
        // the sharing, as its mesh has no emitters.
        if (part.GetName() == "Shape")
        {
            AddShape(effect, part, frames);
            continue;
        }
        // Sparks that follow each other share a model.
        if (effect.Meshes.empty() || effect.Meshes.back().Emitters.empty())
        {
            PracticeMesh& mesh = effect.Meshes.emplace_back();
            mesh.Positions = {glm::vec3(0)}; // a file without texture coordinates is refused
            mesh.TextureCoordinates = {glm::vec2(0)};
            AddModel(effect, {glm::vec3(-2), glm::vec3(2)}, std::vector<Frame>(frames));
        }
        AddSparks(effect, part, frames);
    }
    // Events sit on the first model alone, so they come after the loop; an effect without parts
    // throws here.
    AddEvents(row, "Sound", effect.Animation.Models.at(0).Frames, &Frame::Sound);
    AddEvents(row, "Shake", effect.Animation.Models.at(0).Frames, &Frame::Shake);
    return effect;
}
}

// Keeps the order of the table. One row that cannot be read ends the whole call with an exception.
std::vector<PracticeEffect> ReadEffects(const std::string& table)
{
    XMLBase file;
    if (!file.Load(table))
    {
        throw std::runtime_error("no effects in " + table);
    }
    std::vector<PracticeEffect> effects;
    for (const XMLRow& row : file.GetRows())
    {
        effects.push_back(ReadEffect(row));
    }
    return effects;
}
