#pragma once

#include "Lib_Base/Inc/XMLRow.h"
#include "practice/formats/EffFile.h"
#include "practice/formats/MeshFile.h"

#include <glm/gtc/matrix_transform.hpp>

// How the parts of effects move, as a row of their table says.
constexpr glm::vec3 AxisX(1, 0, 0), AxisY(0, 1, 0), AxisZ(0, 0, 1);
constexpr float FrameSeconds = PracticeAnimation::FrameTime / 1000.0f;

template <typename Value>
Value Read(const XMLRow& row, const char* name, Value otherwise)
{
    row.Read(name, otherwise);
    return otherwise;
}

// Numbers between commas or blanks. Throws when one is none.
std::vector<float> ReadNumbers(const XMLRow& row, const char* name, std::vector<float> otherwise);

// A number for all times, or pairs of a time in seconds and a number.
class Curve
{
public:
    Curve(const XMLRow& row, const char* name, float otherwise);
    float At(float seconds) const;

private:
    std::vector<float> Numbers;
};

// Where something is: somewhere around an upright axis.
class Path
{
public:
    explicit Path(const XMLRow& row);
    // `turn` is added, in degrees; `delay` holds back everything but the turning.
    glm::mat4 At(float seconds, float turn = 0, float delay = 0) const;

private:
    std::vector<float> Middle;
    Curve Rise, Radius, Turn;
};

// A bone that is where `place` says for each moment: a key for each frame, and one for the end.
template <typename Place>
PracticeMesh::Bone MakeBone(size_t frames, Place place)
{
    PracticeMesh::Bone bone;
    bone.Tracks = {{0, uint32_t(frames)}};
    for (size_t frame = 0; frame <= frames; ++frame)
    {
        bone.KeyTimes.push_back(uint32_t(frame) * PracticeAnimation::FrameTime * PracticeMesh::TicksPerSecond / 1000);
        bone.KeyMatrices.push_back(place(FrameSeconds * float(frame)));
    }
    return bone;
}
