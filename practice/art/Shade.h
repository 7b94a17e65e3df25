#pragma once

#include "practice/art/Canvas.h"
#include "practice/art/Land.h"
#include "practice/art/SceneThing.h"

#include <span>

constexpr char ShadeTexture[] = "Shade.dds";

// A square of a map, as a picture lies on it.
struct ShadedArea
{
    glm::vec2 UpperLeft; // smallest x, greatest z
    int Cells;           // along each side
    float CellSize = 1;

    // Where on the picture, in cells.
    glm::vec2 GetPlace(const glm::vec2& position) const
    {
        return glm::vec2(position.x - UpperLeft.x, UpperLeft.y - position.y) / CellSize;
    }
};

// The shadows that lie on the ground: a picture, and a model that spreads it over the ground, whose place is the
// origin.
class GroundShade
{
public:
    GroundShade(const Land& land, const ShadedArea& area, std::span<const SceneThing> things);

    PracticeImage GetPicture() const { return Picture.GetPicture(); }
    PracticeMesh Build() const;
    // The share of the light that is left at a place.
    float GetLight(const glm::vec2& position) const { return 1 - Picture.Sample(Area.GetPlace(position)).a; }

private:
    bool IsShaded(const glm::ivec2& cell) const;

    const Land& Ground;
    ShadedArea Area;
    Canvas Picture;
};
