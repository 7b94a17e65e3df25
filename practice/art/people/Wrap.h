#pragma once

#include "practice/art/people/Sculpt.h"
#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

#include <cmath>

// Which bones a point hangs on: up to four with their shares.
struct Hold
{
    uint32_t Bone;
    float Share;
};
using Holds = std::function<std::vector<Hold>(const glm::vec3& point)>;

// Bones one after the other along a line; each takes over around its place on it, within that distance.
struct ChainLink
{
    uint32_t Bone;
    glm::vec3 From;
};
Holds HangOnChain(std::vector<ChainLink> links, float soft);
Holds HangFrom(uint32_t bone); // as a whole

// A net that is pulled onto a sculpt from outside, all around a line and over both of its ends.
struct Net
{
    glm::vec3 Start, End;
    float Radius; // about that of the sculpt: spaces the rows evenly
    uint32_t Rows, Columns;
    Holds Bones;
    bool OpenStart = false, OpenEnd = false; // no cap there
    glm::vec3 Front{0, 0, -1};               // the seam is on the other side
    float Detail = 1;                        // texels, compared with the other nets of the part
    float FrontDetail = 0;                   // up to 0.9: more of them in front
};

// For what lies rather than stands: its front is above, and the seam below.
Net CoverLying(const glm::vec3& start, const glm::vec3& end, float radius, uint32_t rows, uint32_t columns,
               const Holds& holds, float detail = 1);

// One sculpt in its net. A pair is made for the left side; the right side mirrors it and shares its texture.
struct Lump
{
    Sculpt Body;
    Net Cover;
    bool Pair = false;
    bool Dyed = false; // hair, whose colour the vertices bring

    float GetDistance(const glm::vec3& point) const
    {
        return Body.GetDistance(Pair ? glm::vec3(std::abs(point.x), point.y, point.z) : point);
    }
};

// One exchangeable part: a mesh with a texture of its own.
struct Part
{
    std::string Name;
    uint32_t Width, Height; // of the texture
    std::vector<Lump> Lumps;

    float GetDistance(const glm::vec3& point) const
    {
        float distance = 1e3f;
        for (const Lump& lump : Lumps)
        {
            distance = std::min(distance, lump.GetDistance(point));
        }
        return distance;
    }
};

// How much of the sky a point of the whole figure sees.
using Openness = std::function<float(const glm::vec3& point, const glm::vec3& normal)>;

struct FinishedPart
{
    PracticeMesh Mesh;
    PracticeImage Texture;
};
// `mirror` gives the bone on the right side for one on the left.
PracticeMesh MakeMesh(const Part& part, const Openness& openness, uint32_t (*mirror)(uint32_t bone));
// Gives the hair of such a mesh a colour.
PracticeMesh Dye(PracticeMesh mesh, const Part& part, const glm::vec3& colour);
PracticeImage PaintTexture(const Part& part);
// The colour of a point on the surface, in a soft light from above and in front: a figure may turn, and the game lights
// no models. The brush follows the second coordinate of `strokes`.
glm::vec3 PaintPoint(const Sculpt& body, Sculpt::Spot& spot, const glm::vec3& point, const glm::vec2& strokes,
                     float texel, uint32_t seed);
// All in one mesh with one texture: the game takes bones and actions of animals and villagers from a single file.
FinishedPart Join(const std::string& name, std::vector<FinishedPart> parts);
