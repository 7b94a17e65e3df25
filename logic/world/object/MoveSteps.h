#pragma once

#include <glm/vec2.hpp>
#include <vector>

// Where a figure is after 20 ms of its walk.
struct MoveStep
{
    glm::vec2 Place; // x and z
    float Facing;    // radians, from 0 to 2 pi: 0 looks to +z, and a quarter turn to +x
};

// The direction of a line over the ground.
float GetFacing(const glm::vec2& line);

// The way that a figure has yet to go: straight lines over the ground, one after the other.
class MoveSteps
{
public:
    bool IsEmpty() const { return First == Lines.size(); }
    size_t GetLineCount() const { return Lines.size() - First; }
    // Only when there is one.
    const glm::vec2& GetEnd() const { return Lines.back().To; }

    // One of less than a finger's breadth is left out: a figure would only turn for it.
    void AddLine(const glm::vec2& from, const glm::vec2& to);
    // The next step, of that length or less: each line is walked to its end. Only when there is one.
    MoveStep Take(float length);
    void Clear();

private:
    struct Line
    {
        glm::vec2 To, Direction;
        float Facing, Left;
    };

    std::vector<Line> Lines;
    size_t First = 0; // those before are walked
};
