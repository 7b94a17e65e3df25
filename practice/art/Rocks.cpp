/*
 * Builds boulders and pieces of cliff with flat sides, and paints their texture. BuildRock takes a
 * ball of triangles from MakeBall, moves each corner in or out as RockShape says, then lights and
 * tints the result; AddCrag stacks rings of points instead and adds them to a mesh of the caller.
 * Both lay the texture on with ProjectRock. Their random numbers come from the seed alone, so the
 * same arguments give the same rock, and a further draw in between would change all that follow.
 */
#include "practice/art/Rocks.h"

#include "practice/art/GroundMaterials.h"
#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <cmath>

namespace
{
struct Triangle
{
    std::array<glm::vec3, 3> Corners;
};

// A ball of triangles, each divided in four that often. Clockwise from outside.
std::vector<Triangle> MakeBall(int divisions)
{
    constexpr glm::vec3 poles[] = {{0, 1, 0}, {0, -1, 0}}, belt[] = {{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}};
    std::vector<Triangle> triangles;
    for (size_t i = 0; i < 4; ++i)
    {
        triangles.push_back({{poles[0], belt[(i + 1) % 4], belt[i]}});
        triangles.push_back({{poles[1], belt[i], belt[(i + 1) % 4]}});
    }
    for (; divisions > 0; --divisions)
    {
        std::vector<Triangle> finer;
        for (const auto& [corners] : triangles)
        {
            std::array<glm::vec3, 3> middles;
            for (size_t i = 0; i < 3; ++i)
            {
                // Back onto the ball. Neighbours find the same middle for the edge they share,
                // whichever way round they go, so no gaps open.
                middles[i] = glm::normalize(corners[i] + corners[(i + 1) % 3]);
            }
            finer.push_back({{corners[0], middles[0], middles[2]}});
            finer.push_back({{middles[0], corners[1], middles[1]}});
            finer.push_back({{middles[2], middles[1], corners[2]}});
            finer.push_back({middles});
        }
        triangles = std::move(finer);
    }
    return triangles;
}

// A ball from which a few flat pieces were struck off.
class RockShape
{
public:
    explicit RockShape(uint32_t seed) : Seed(seed)
    {
        PracticeRandom random(seed);
        for (glm::vec4& cut : Cuts)
        {
            glm::vec3 normal{random.Between(-1, 1), random.Between(-0.5f, 1), random.Between(-1, 1)};
            // A plane: its normal, and how far it is from the middle. The normals tend upwards, so
            // more is struck off above than below.
            cut = glm::vec4(glm::normalize(normal), random.Between(0.66f, 0.90f));
        }
    }

    // `direction` must have length 1. The same direction gives the same point, so triangles that
    // share a corner on the ball still meet on the rock.
    glm::vec3 Get(const glm::vec3& direction) const
    {
        float distance =
            1 + 0.10f * Noise(glm::vec2(direction.x + direction.y, direction.z - direction.y) * 1.7f, Endless, Seed);
        for (const glm::vec4& cut : Cuts)
        {
            float towards = glm::dot(direction, glm::vec3(cut));
            // Where the ray meets the plane. A plane at 0.8 cuts at 0.8 straight ahead, but where
            // `towards` is 0.5 only at 1.6, which is beyond the ball. Planes on the far side are
            // never met.
            distance = towards > 0 ? std::min(distance, cut.w / towards) : distance;
        }
        return direction * distance;
    }

private:
    uint32_t Seed;
    std::array<glm::vec4, 18> Cuts;
};
}

constexpr glm::vec3 Moss(0.74f, 0.80f, 0.52f);

PracticeImage PaintRockTexture()
{
    Canvas rock = PaintRock();
    PracticeImage image(256, 256);
    for (uint32_t i = 0; i < image.Pixels.size(); ++i)
    {
        glm::vec2 position(float(i % 256) + 0.5f, float(i / 256) + 0.5f);
        // Channels above about 0.74 would pass 1 once they are brightened.
        image.Pixels[i] = glm::vec4(glm::min(glm::vec3(rock.Sample(position / 256.0f)) * 1.35f, 1.0f), 1);
    }
    return image;
}

// The texture seen along the axis to which the side turns most.
glm::vec2 ProjectRock(const glm::vec3& position, const glm::vec3& normal)
{
    glm::vec3 size = glm::abs(normal);
    if (size.y >= size.x && size.y >= size.z)
    {
        return {position.x, position.z};
    }
    return size.x > size.z ? glm::vec2(position.z, position.y) : glm::vec2(position.x, position.y);
}

PracticeMesh BuildRock(uint32_t seed)
{
    RockShape shape(seed);
    MeshBuilder mesh(RockTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::CounterClockwise);
    for (const auto& [corners] : MakeBall(3))
    {
        std::array<glm::vec3, 3> positions;
        std::transform(corners.begin(), corners.end(), positions.begin(),
                       [&](const glm::vec3& corner) { return shape.Get(corner); });
        glm::vec3 flat = glm::normalize(glm::cross(positions[1] - positions[0], positions[2] - positions[0]));
        // Each triangle gets three points of its own, since its neighbours have other light and
        // may have another projection: 1536 points in all.
        uint16_t first = uint16_t(mesh.Get().Positions.size());
        for (size_t i = 0; i < 3; ++i)
        {
            const glm::vec3& position = positions[i];
            // Mostly that of the flat side with some of the ball's, so that the edges show, but
            // softly.
            glm::vec3 normal = glm::normalize(glm::mix(flat, corners[i], 0.4f));
            // Moss above, and the ground's shadow below.
            float patches = Noise(glm::vec2(position.x, position.z) * 2.5f, Endless, seed + 1);
            float mossy = glm::smoothstep(0.35f, 0.95f, corners[i].y + 0.5f * patches);
            float open = glm::smoothstep(-0.5f, 0.5f, position.y);
            MeshBuilder::Paint paint{glm::mix(glm::vec3(1), Moss, 0.7f * mossy), 0.45f + 0.55f * open,
                                     0.5f + 0.5f * open};
            // The projection goes by the flat side and not by the corner's own normal. Otherwise
            // corners of one triangle could choose different axes, and the texture would tear.
            mesh.Add({position, ProjectRock(position, flat) * 0.9f, Illuminate(paint, normal)});
        }
        mesh.AddTriangle(first, uint16_t(first + 1), uint16_t(first + 2));
    }
    return mesh.Get();
}

void AddCrag(MeshBuilder& mesh, const glm::vec3& foot, const glm::vec3& size, uint32_t seed)
{
    constexpr int sides = 7, rings = 4; // the last one is the middle of the top
    constexpr float heights[rings + 1] = {0, 0.45f, 0.90f, 1.0f, 1.03f},
                                    widths[rings + 1] = {1.12f, 1.0f, 0.88f, 0.70f, 0};
    PracticeRandom random(seed);
    std::array<std::array<glm::vec3, sides>, rings + 1> points;
    glm::vec2 lean = random.Direction() * 0.16f;
    std::array<float, sides> corners;
    // One number for each side, shared by all rings, so that the edges run up the whole crag.
    std::ranges::generate(corners, [&] { return random.Between(0.78f, 1.12f); });
    for (int ring = 0; ring <= rings; ++ring)
    {
        for (int side = 0; side < sides; ++side)
        {
            // The shift is between 0.39 and 0.56 of a side, so the corners keep their order around
            // the crag.
            glm::vec2 out = GetDirection((float(side) + 0.5f * corners[size_t(side)]) / sides * TwoPi);
            float width = widths[ring] * corners[size_t(side)] * (ring < 3 ? random.Between(0.93f, 1.07f) : 1);
            // Multiplied by the height of the ring, so that the foot stays level, and by the
            // width, so that the middle of the top stays at 1.03.
            float height = heights[ring] + 0.9f * glm::dot(lean, out) * width * heights[ring]; // the top slopes
            points[size_t(ring)][size_t(side)] = foot + size * glm::vec3(out.x * width, height, out.y * width);
        }
    }
    glm::vec3 tint = glm::vec3(1.0f, 0.96f, 0.88f) * random.Between(0.88f, 1.05f);
    for (int i = 0; i < rings * sides; ++i)
    {
        size_t ring = size_t(i / sides), side = size_t(i % sides), next = (side + 1) % sides;
        std::array positions = {points[ring + 1][side], points[ring + 1][next], points[ring][side], points[ring][next]};
        // From the lower and the left edge, because in the topmost ring both upper corners are the
        // same point and the edge between them has no direction.
        glm::vec3 normal = glm::normalize(glm::cross(positions[3] - positions[2], positions[2] - positions[0]));
        std::array<MeshBuilder::Vertex, 4> quad;
        for (size_t corner = 0; corner < quad.size(); ++corner)
        {
            float height = (positions[corner].y - foot.y) / size.y;
            // Steep sides stay bare: moss begins where the normal's y is 0.5 and is full at 0.9.
            float open = glm::smoothstep(-0.1f, 0.9f, height), mossy = glm::smoothstep(0.5f, 0.9f, normal.y);
            quad[corner] = {
                positions[corner], ProjectRock(positions[corner], normal) * 0.45f,
                Illuminate({tint * glm::mix(glm::vec3(1), Moss, mossy), 0.4f + 0.6f * open, 0.5f + 0.5f * open},
                           normal)};
        }
        mesh.AddQuad(quad);
    }
}
