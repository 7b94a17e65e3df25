/*
 * Collects points, colours and triangles into one mesh with a single subset. Add is the only way
 * in for points, which keeps positions, coordinates and colours in step; the larger shapes
 * remember the index at which their points begin and count on from there. Indices have 16 bits, so
 * a mesh holds up to 65536 points.
 */
#include "practice/art/MeshBuilder.h"

#include "practice/land/Angles.h"

#include <cmath>

namespace
{
constexpr glm::vec3 AxisX(1, 0, 0), AxisZ(0, 0, 1);
}

MeshBuilder::MeshBuilder(const std::string& texture, PracticeMesh::Blend blend, PracticeMesh::Cull cull)
{
    Mesh.Textures.push_back(texture);
    PracticeMesh::Subset subset;
    subset.BlendMode = blend;
    subset.CullMode = cull;
    Mesh.Subsets.push_back(subset);
}

uint16_t MeshBuilder::Add(const Vertex& vertex)
{
    Mesh.Positions.push_back(vertex.Position);
    Mesh.TextureCoordinates.push_back(vertex.Coordinates);
    Mesh.Colours.push_back(PackColour(vertex.Colour));
    return uint16_t(Mesh.Positions.size() - 1);
}

void MeshBuilder::AddTriangle(uint16_t first, uint16_t second, uint16_t third)
{
    Mesh.Indices.insert(Mesh.Indices.end(), {first, second, third});
}

void MeshBuilder::AddQuad(const std::array<Vertex, 4>& corners)
{
    uint16_t first = Add(corners[0]);
    for (size_t i = 1; i < corners.size(); ++i)
    {
        Add(corners[i]);
    }
    AddTriangle(first, uint16_t(first + 1), uint16_t(first + 2));
    // Starts at the upper right so that it runs clockwise too; both triangles share the edge from
    // the upper right to the lower left.
    AddTriangle(uint16_t(first + 1), uint16_t(first + 3), uint16_t(first + 2));
}

void MeshBuilder::AddSheet(uint16_t first, uint32_t rows, uint32_t columns)
{
    for (uint32_t i = 0; i < rows * columns; ++i)
    {
        // Each row has one point more than it has squares: with 3 columns, square 4 is the second
        // in the second row, so its corners are first + 5, + 6, + 9 and + 10.
        uint16_t upper = uint16_t(first + i / columns * (columns + 1) + i % columns);
        uint16_t lower = uint16_t(upper + columns + 1);
        AddTriangle(upper, uint16_t(upper + 1), lower);
        AddTriangle(uint16_t(upper + 1), uint16_t(lower + 1), lower);
    }
}

void MeshBuilder::AddTube(std::span<const Joint> joints, uint32_t sides, const TextureArea& area, float textureHeight)
{
    uint16_t first = uint16_t(Mesh.Positions.size());
    float length = 0;
    // From the last joint down, because the length of the texture is measured from there. Needs at
    // least two joints, with neighbours apart, or there is no direction to normalize.
    for (size_t i = joints.size(); i-- > 0;)
    {
        const Joint &joint = joints[i], &above = joints[std::min(i + 1, joints.size() - 1)],
                    &below = joints[i - (i > 0)];
        length += glm::distance(joint.Position, above.Position);
        glm::vec3 along = glm::normalize(above.Position - below.Position);
        // A stick along z would leave nothing of the cross product with z, so those close to it
        // take x instead.
        glm::vec3 right = glm::normalize(glm::cross(along, std::abs(along.z) < 0.9f ? AxisZ : AxisX));
        glm::vec3 forward = glm::cross(right, along);
        // One point more than there are sides: the last lies on the first, but has the other edge
        // of the texture.
        for (uint32_t side = 0; side <= sides; ++side)
        {
            float share = float(side) / float(sides);
            glm::vec2 out = GetDirection(share * TwoPi);
            glm::vec3 normal = right * out.x + forward * out.y;
            Add({joint.Position + normal * joint.Radius, area.At(share, length / textureHeight),
                 Illuminate(joint.Surface, normal)});
        }
    }
    AddSheet(first, uint32_t(joints.size() - 1), sides);
}

void MeshBuilder::AddBox(const Box& box, const TextureArea& area, const Paint& paint)
{
    glm::vec3 middle = (box.Low + box.High) * 0.5f, half = (box.High - box.Low) * 0.5f;
    constexpr glm::vec3 normals[] = {{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
    for (const glm::vec3& normal : normals)
    {
        // Top and bottom need an upward direction that is not along their normal, so they take z.
        glm::vec3 up = normal.y == 0 ? glm::vec3(0, 1, 0) : glm::vec3(0, 0, normal.y), right = glm::cross(up, -normal);
        std::array<Vertex, 4> corners;
        for (size_t i = 0; i < corners.size(); ++i)
        {
            float across = i % 2 == 0 ? -1.0f : 1.0f, upwards = i < 2 ? 1.0f : -1.0f;
            glm::vec3 offset = (normal + right * across + up * upwards) * half;
            float scale = offset.y > 0 ? box.TopScale : 1.0f;
            corners[i] = {middle + offset * glm::vec3(scale, 1, scale), area.At(float(i % 2), float(i / 2)),
                          Illuminate(paint, normal)};
        }
        AddQuad(corners);
    }
}
