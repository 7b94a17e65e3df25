#pragma once

#include "practice/art/Light.h"
#include "practice/formats/MeshFile.h"

#include <glm/vec4.hpp>
#include <span>

// A part of a texture, in texture coordinates.
struct TextureArea
{
    glm::vec2 Low;
    glm::vec2 High;

    glm::vec2 At(float across, float down) const
    {
        return {Low.x + (High.x - Low.x) * across, Low.y + (High.y - Low.y) * down};
    }
};

// Puts a model together from simple shapes, which carry their light in their colours.
class MeshBuilder
{
public:
    MeshBuilder(const std::string& texture, PracticeMesh::Blend blend, PracticeMesh::Cull cull);

    struct Vertex
    {
        glm::vec3 Position;
        glm::vec2 Coordinates;
        glm::vec3 Colour;
    };
    uint16_t Add(const Vertex& vertex);
    // Clockwise, as seen from the side that shows.
    void AddTriangle(uint16_t first, uint16_t second, uint16_t third);
    // Upper left, upper right, lower left, lower right.
    void AddQuad(const std::array<Vertex, 4>& corners);
    // Fills the squares between points that were added in rows, from the upper left on: one more in each direction.
    void AddSheet(uint16_t first, uint32_t rows, uint32_t columns);

    // What a point adds to the texture.
    struct Paint
    {
        glm::vec3 Tint{1.0f};
        float Open = 1; // the share of the sky that it sees
        float Sun = 1;
    };

    struct Joint
    {
        glm::vec3 Position;
        float Radius;
        Paint Surface;
    };
    // A round stick that bends at its joints. The texture hangs down from the last one; an area that is as high as the
    // whole texture goes on and on.
    void AddTube(std::span<const Joint> joints, uint32_t sides, const TextureArea& area, float textureHeight);

    // A box with sides along the axes, that may narrow towards its top. Each side shows the whole area.
    struct Box
    {
        glm::vec3 Low;
        glm::vec3 High;
        float TopScale = 1;
    };
    void AddBox(const Box& box, const TextureArea& area, const Paint& paint);

    const PracticeMesh& Get() const { return Mesh; }

private:
    PracticeMesh Mesh;
};

// The colour of a point with that normal.
inline glm::vec3 Illuminate(const MeshBuilder::Paint& paint, const glm::vec3& normal)
{
    return paint.Tint * MorningLight::Get(normal, paint.Open, paint.Sun);
}
