#include "engine/collide/MeshRayCollider.h"
#include "engine/math/Transform.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <gtest/gtest.h>
#include <random>

using namespace QZ3D;

namespace
{
struct Mesh
{
    std::vector<glm::vec3> Vertices;
    std::vector<glm::uvec3> Triangles;

    // Two triangles in each square of a grid, seen from above.
    static Mesh Field(uint32_t cells, const std::function<glm::vec3(float x, float z)>& place)
    {
        Mesh mesh;
        for (uint32_t i = 0; i < (cells + 1) * (cells + 1); ++i)
        {
            mesh.Vertices.push_back(place(float(i % (cells + 1)), float(i / (cells + 1))));
        }
        for (uint32_t i = 0; i < cells * cells; ++i)
        {
            uint32_t a = i / cells * (cells + 1) + i % cells, b = a + 1, c = a + cells + 1, d = c + 1;
            mesh.Triangles.insert(mesh.Triangles.end(), {{a, c, b}, {b, c, d}});
        }
        return mesh;
    }
    // Separate triangles, each `growth` times as large and as far out as the one before.
    static Mesh Pieces(uint32_t count, float growth)
    {
        Mesh mesh;
        for (uint32_t i = 0; i < count; ++i)
        {
            float size = std::pow(growth, float(i) - float(count / 2));
            for (const glm::vec3& corner : {glm::vec3(1, 2, 3), glm::vec3(4, 2, 4), glm::vec3(2, 5, 3)})
            {
                mesh.Vertices.push_back(corner * size);
            }
            mesh.Triangles.push_back({3 * i, 3 * i + 1, 3 * i + 2});
        }
        return mesh;
    }
};

float Hill(float x, float z)
{
    return 3.0f * std::sin(x * 0.4f) * std::cos(z * 0.3f) + std::sin(x * 1.7f + z);
}

// What a ray does to a triangle, worked out in double precision. It is not sure when the ray passes so close to an edge
// or an end that floats may see it on the other side.
struct Meeting
{
    bool Hit, Sure;
    double Distance, U, V, Tolerance;
};
Meeting Meet(const Mesh& mesh, uint32_t triangle, const qzRay& ray, const MeshRayCollider& settings)
{
    const glm::uvec3& corners = mesh.Triangles[triangle];
    glm::dvec3 a(mesh.Vertices[corners.x]), ab(mesh.Vertices[corners.y]), ac(mesh.Vertices[corners.z]);
    ab -= a;
    ac -= a;
    glm::dvec3 fromA = glm::dvec3(ray.Origin) - a, direction(ray.Direction), normal = glm::cross(ab, ac);
    double slope = -glm::dot(direction, normal), distance = glm::dot(fromA, normal) / slope;
    glm::dvec3 point = fromA + direction * distance;
    double u = glm::dot(glm::cross(point, ac), normal) / glm::dot(normal, normal);
    double v = glm::dot(glm::cross(ab, point), normal) / glm::dot(normal, normal);

    double inside = std::min({u, v, 1 - u - v, distance, settings.MaxDistance - distance});
    double facing = (settings.Culling ? slope : std::abs(slope)) - 1e-6;
    double side = std::max(glm::length(ab), glm::length(ac));
    double tolerance = 2e-6 * glm::length(fromA) * side * std::max(side, glm::length(direction)) / std::abs(slope);
    return {
        facing >= 0 && inside >= 0, std::abs(inside) > tolerance && std::abs(facing) > 1e-8, distance, u, v, tolerance};
}

// From somewhere around the mesh to somewhere on it, now and then along an axis.
qzRay RandomRay(const Mesh& mesh, const qzBoundingBox& box, std::mt19937& random)
{
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    glm::vec3 size = box.Max - box.Min;
    float margin = 0.2f * std::max({size.x, size.y, size.z});
    glm::vec3 origin;
    for (int axis = 0; axis < 3; ++axis)
    {
        origin[axis] = between(box.Min[axis] - margin, box.Max[axis] + margin);
    }
    const glm::uvec3& corners = mesh.Triangles[random() % mesh.Triangles.size()];
    glm::vec3 a = mesh.Vertices[corners.x], b = mesh.Vertices[corners.y], c = mesh.Vertices[corners.z];
    glm::vec3 target = a + (b - a) * between(0, 0.6f) + (c - a) * between(0, 0.6f);
    if (random() % 4 == 0)
    {
        int axis = int(random() % 3);
        float start = origin[axis];
        origin = target;
        origin[axis] = start;
    }
    return {origin, glm::normalize(target - origin) * between(0.5f, 2.0f)};
}

// The same mesh in all layouts.
std::array<CollisionModel, 4> BuildModels(const Mesh& mesh)
{
    std::array<CollisionModel, 4> models;
    for (int layout = 0; layout < 4; ++layout)
    {
        EXPECT_TRUE(models[layout].Build({.Triangles = mesh.Triangles,
                                          .Vertices = mesh.Vertices,
                                          .SplitAtMean = layout == 0,
                                          .NoLeaf = bool(layout & 1),
                                          .Quantized = bool(layout & 2),
                                          .KeepSource = true}));
    }
    return models;
}

StabbedFaceList Collide(MeshRayCollider collider, const qzRay& ray, const CollisionModel& model)
{
    StabbedFaceList faces;
    collider.Faces = &faces;
    EXPECT_EQ(collider.Validate(), nullptr);
    EXPECT_TRUE(collider.Collide(ray, &model));
    EXPECT_EQ(collider.ContactFound(), !faces.empty());
    return faces;
}

// The faces must be those that the ray meets, in the order of the model.
void Compare(const StabbedFaceList& faces, const std::vector<Meeting>& meetings, const CollisionModel& model)
{
    auto face = faces.begin();
    for (uint32_t triangle : model.GetSource()->Triangles)
    {
        const Meeting& meeting = meetings[triangle];
        bool found = face != faces.end() && face->Triangle == triangle;
        ASSERT_TRUE(found == meeting.Hit || !meeting.Sure) << "triangle " << triangle;
        if (found)
        {
            ASSERT_NEAR(face->Distance, meeting.Distance, meeting.Tolerance);
            ASSERT_NEAR(face->U, meeting.U, meeting.Tolerance);
            ASSERT_NEAR(face->V, meeting.V, meeting.Tolerance);
            ++face;
        }
    }
    ASSERT_EQ(face, faces.end());
}

// A thousand rays in all layouts and settings.
void ShootAt(const Mesh& mesh)
{
    const std::array<CollisionModel, 4> models = BuildModels(mesh);
    const qzBoundingBox box = models[0].GetSource()->Nodes[0].Box;
    std::mt19937 random(7);
    int hits = 0;
    for (int i = 0; i < 1000; ++i)
    {
        qzRay ray = RandomRay(mesh, box, random);
        MeshRayCollider collider;
        collider.SetPointers(mesh.Triangles, mesh.Vertices);
        collider.Culling = i % 2;
        collider.MaxDistance = i % 3 ? FLT_MAX : glm::distance(box.Min, box.Max) * 0.3f;
        std::vector<Meeting> meetings;
        for (uint32_t triangle = 0; triangle < mesh.Triangles.size(); ++triangle)
        {
            meetings.push_back(Meet(mesh, triangle, ray, collider));
        }
        for (const CollisionModel& model : models)
        {
            SCOPED_TRACE(testing::Message() << "layout " << &model - models.data() << ", ray " << i);
            StabbedFaceList faces = Collide(collider, ray, model);
            ASSERT_NO_FATAL_FAILURE(Compare(faces, meetings, model));
            hits += !faces.empty();

            MeshRayCollider first = collider, closest = collider;
            first.FirstContact = closest.ClosestHit = true;
            StabbedFaceList firstFaces = Collide(first, ray, model), closestFaces = Collide(closest, ray, model);
            ASSERT_EQ(firstFaces.size(), !faces.empty());
            ASSERT_EQ(closestFaces.size(), !faces.empty());
            if (!faces.empty())
            {
                ASSERT_EQ(firstFaces[0].Triangle, faces[0].Triangle);
                ASSERT_EQ(closestFaces[0].Distance, std::ranges::min(faces, {}, &StabbedFace::Distance).Distance);
            }
        }
    }
    EXPECT_GT(hits, 500);
    // The layout of the game; the root has its size even for a single triangle.
    EXPECT_LE(std::get<QuantizedNoLeafCollisionTree>(models[3].GetTree()).GetUsedBytes(),
              40 * std::max<size_t>(mesh.Triangles.size(), 2));
}
}

TEST(MeshRayCollider, FindsWhatATestOfAllTrianglesFinds)
{
    const std::pair<const char*, Mesh> meshes[] = {
        {"hills", Mesh::Field(20, [](float x, float z) { return glm::vec3(x, Hill(x, z), z); })},
        {"flat", Mesh::Field(16, [](float x, float z) { return glm::vec3(x, 0, z); })},
        {"thin", Mesh::Field(16, [](float x, float z) { return glm::vec3(x * 0.002f, Hill(x, z), z * 5); })},
        {"tiny", Mesh::Field(16, [](float x, float z) { return glm::vec3(x, Hill(x, z), z) * 0.004f; })},
        {"huge", Mesh::Field(16, [](float x, float z) { return glm::vec3(x, Hill(x, z), z) * 1e5f + 1e6f; })},
        {"single", Mesh::Pieces(1, 1)},
        {"heap", Mesh::Pieces(50, 1)},
        {"doubling", Mesh::Pieces(110, 2)}, // only ever one triangle lies beyond the middle of a box
    };
    for (const auto& [name, mesh] : meshes)
    {
        SCOPED_TRACE(name);
        ShootAt(mesh);
    }
}

// Straight down on the corners of the triangles, where boxes end.
TEST(MeshRayCollider, LeavesNoGaps)
{
    const struct
    {
        Mesh Shape;
        float Inwards; // a neighbour may take the ray at the corner itself
    } cases[] = {
        {Mesh::Field(30, [](float x, float z) { return glm::vec3(x * 0.7f + 0.1f, Hill(x, z), z * 0.3f); }), 0.0f},
        {Mesh::Pieces(40, 1.1f), 0.001f},
    };
    for (const auto& [mesh, inwards] : cases)
    {
        MeshRayCollider collider;
        collider.SetPointers(mesh.Triangles, mesh.Vertices);
        for (const CollisionModel& model : BuildModels(mesh))
        {
            for (const glm::uvec3& corners : mesh.Triangles)
            {
                const glm::vec3 &a = mesh.Vertices[corners.x], &b = mesh.Vertices[corners.y],
                                &c = mesh.Vertices[corners.z], middle = (a + b + c) / 3.0f;
                for (const glm::vec3& corner : {a, b, c})
                {
                    glm::vec3 target = glm::mix(corner, middle, inwards);
                    EXPECT_FALSE(Collide(collider, {{target.x, 100, target.z}, {0, -1, 0}}, model).empty())
                        << target.x << ' ' << target.z;
                }
            }
        }
    }
}

// Two squares at the heights 0 and 1, and a ray down through both.
class TwoFloors : public testing::Test
{
protected:
    TwoFloors()
    {
        Model.Build({.Triangles = Triangles, .Vertices = Vertices});
        Collider.SetPointers(Triangles, Vertices);
        Collider.Faces = &Faces;
    }

    const std::vector<glm::vec3> Vertices{{0, 0, 0}, {0, 0, 4}, {4, 0, 0}, {0, 1, 0}, {0, 1, 4}, {4, 1, 0}};
    const std::vector<glm::uvec3> Triangles{{0, 1, 2}, {3, 4, 5}};
    const qzRay Down{{1, 3, 1}, {0, -2, 0}};
    CollisionModel Model;
    MeshRayCollider Collider;
    StabbedFaceList Faces;
};

TEST_F(TwoFloors, TriesTheCachedFaceFirst)
{
    Collider.FirstContact = Collider.TemporalCoherence = true;
    uint32_t cache = MeshRayCollider::NoFace;
    Collider.Collide(Down, &Model, nullptr, &cache);
    EXPECT_TRUE(Collider.ContactFound());
    EXPECT_EQ(cache, Faces.at(0).Triangle);
    for (uint32_t cached : {0u, 1u})
    {
        cache = cached;
        Collider.Collide(Down, &Model, nullptr, &cache);
        EXPECT_EQ(Faces.at(0).Triangle, cached);
        EXPECT_EQ(Faces.size(), 1u);
    }
    // What the ray starts on counts, but not when it is the cached face.
    cache = 1;
    Collider.Collide({{1, 1, 1}, {0, -1, 0}}, &Model, nullptr, &cache);
    EXPECT_EQ(Faces.at(0).Triangle, 0u);
    Collider.Collide({{1, 0, 1}, {0, -1, 0}}, &Model);
    EXPECT_TRUE(Collider.ContactFound());
    // A face of some other model.
    cache = 2;
    Collider.Collide(Down, &Model, nullptr, &cache);
    EXPECT_LT(cache, 2u);
}

TEST_F(TwoFloors, PlacesTheModelInTheWorld)
{
    // z turns to x and x to -z, then the model moves.
    glm::mat4 world = ComposeMatrix({.Rotation = MakeAxisRotation(AxisY, HalfPi), .Translation = {10, 20, 30}});
    Collider.ClosestHit = true;
    Collider.Collide({{13, 23, 29.5f}, {0, -1, 0}}, &Model, &world);
    ASSERT_EQ(Faces.size(), 1u);
    EXPECT_EQ(Faces[0].Triangle, 1u);
    EXPECT_NEAR(Faces[0].Distance, 2.0f, 1e-5f);
    EXPECT_NEAR(Faces[0].U, 0.75f, 1e-5f);
    EXPECT_NEAR(Faces[0].V, 0.125f, 1e-5f);
    Collider.Collide(Down, &Model, &world);
    EXPECT_FALSE(Collider.ContactFound());
}

TEST_F(TwoFloors, EndsBeforeTheMaximumDistance)
{
    for (auto [distance, faces] : {std::pair(0.0f, 0u), {1.0f, 0u}, {1.1f, 1u}, {1.6f, 2u}})
    {
        Collider.MaxDistance = distance;
        Collider.Collide(Down, &Model);
        EXPECT_EQ(Faces.size(), faces) << distance;
    }
}

TEST_F(TwoFloors, RefusesUnusableInput)
{
    EXPECT_FALSE(Collider.Collide(Down, nullptr));
    CollisionModel empty;
    EXPECT_FALSE(Collider.Collide(Down, &empty));
    EXPECT_FALSE(MeshRayCollider().Collide(Down, &Model));

    EXPECT_STREQ(MeshRayCollider().Validate(), "no triangles or vertices are set");
    EXPECT_EQ(Collider.Validate(), nullptr);
    Collider.ClosestHit = Collider.FirstContact = true;
    EXPECT_STREQ(Collider.Validate(), "closest hit excludes first contact");
    Collider.FirstContact = false;
    Collider.TemporalCoherence = true;
    EXPECT_STREQ(Collider.Validate(), "temporal coherence needs first contact");
    Collider.MaxDistance = -1.0f;
    EXPECT_STREQ(Collider.Validate(), "the maximum distance is negative");
}
