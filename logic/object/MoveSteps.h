#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

// Where a figure is after 20 ms of its walk.
struct MoveStep
{
    glm::vec3 Position;
    float Facing; // radians, from 0 to 2 pi: 0 looks to +z, and a quarter turn to +x
};

// The direction of a line over the ground (x, z).
float GetFacing(const glm::vec2& line);

// Hears once how a walk ends: true with its last step, false when it is given up before.
using MoveStepNotice = std::function<void(bool arrived)>;

// The steps that a figure has yet to take, first in, first out. Straight lines are kept as such, however long they are.
class MoveSteps
{
public:
    MoveSteps() = default;
    MoveSteps(const MoveSteps&) = delete;
    MoveSteps& operator=(const MoveSteps&) = delete;
    ~MoveSteps() { Clear(); }

    bool IsEmpty() const { return First == Lines.size(); }
    // x and z of the last one; only when there is one.
    const glm::vec2& GetEnd() const { return Lines.back().To; }

    void Add(const MoveStep& step);
    // Over the ground, in steps of that length; the last one is shorter. Nothing for a line without length, or a length
    // of no use.
    void AddLine(const glm::vec2& from, const glm::vec2& to, float length);
    // For the last of the steps so far; without any, it is the caller's to tell. One that was there is given up.
    void SetNotice(MoveStepNotice notice);

    // The next one; only when there is one. TellArrival() has to follow once the figure is there.
    MoveStep Take();
    void TellArrival();

    void Clear();

private:
    struct Line
    {
        glm::vec2 From, Stride, To;
        float Height, Facing;
        uint32_t Left; // steps
        uint32_t Taken = 0;
        MoveStepNotice Notice = {};
    };

    std::vector<Line> Lines;
    size_t First = 0; // those before are walked
    MoveStepNotice Arrived;
};
