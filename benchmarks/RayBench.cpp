/*
 * Measures how long it takes to find the closest hit of a ray on a hilly mesh: with
 * MeshRayCollider, by testing every triangle, and with Embree. All three take the same mesh and
 * the same rays from TheHills and run through ShootRays, which passes one ray to the given
 * function in each iteration. Each of them returns the distance, or infinity for a miss.
 */
#include "benchmarks/Compare.h"
#include "engine/collide/MeshRayCollider.h"

#include <cmath>
#include <embree3/rtcore.h>
#include <glm/geometric.hpp>
#include <random>

using namespace QZ3D;

namespace
{
struct Hills
{
    static constexpr uint32_t Cells = 224; // along a side: 100,352 triangles
    std::vector<glm::vec3> Vertices;
    std::vector<glm::uvec3> Triangles;
    std::vector<qzRay> Rays; // from anywhere above or below the hills to anywhere else
    CollisionModel Model;

    Hills()
    {
        // A grid of 225 by 225 points, one unit apart: number 226 lies at x 1, z 1.
        for (uint32_t i = 0; i < (Cells + 1) * (Cells + 1); ++i)
        {
            float x = float(i % (Cells + 1)), z = float(i / (Cells + 1));
            float height = 8.0f * std::sin(x * 0.1f) * std::cos(z * 0.13f) + std::sin(x * 1.7f + z);
            Vertices.emplace_back(x, height, z);
        }
        for (uint32_t i = 0; i < Cells * Cells; ++i)
        {
            // Rows of points are one longer than rows of cells. Cell 225 is the second of the
            // second row: a is 226, b 227, c 451 and d 452, and its two triangles share the edge
            // from b to c.
            uint32_t a = i / Cells * (Cells + 1) + i % Cells, b = a + 1, c = a + Cells + 1, d = c + 1;
            Triangles.insert(Triangles.end(), {{a, b, c}, {b, d, c}});
        }
        // The fixed seed gives the same rays in every run.
        std::mt19937 random(1);
        std::uniform_real_distribution<float> side(0.0f, Cells), height(-15.0f, 40.0f);
        auto point = [&] { return glm::vec3(side(random), height(random), side(random)); };
        for (int i = 0; i < 200000; ++i)
        {
            glm::vec3 from = point();
            Rays.push_back({from, glm::normalize(point() - from)});
        }
        Model.Build({.Triangles = Triangles, .Vertices = Vertices});
    }
};

const Hills& TheHills()
{
    // Built at the first call. The benchmarks call this before their loops, so building is not
    // timed.
    static const Hills hills;
    return hills;
}

// One ray for each iteration.
template <typename ClosestHit>
void ShootRays(benchmark::State& state, ClosestHit closestHit)
{
    const std::vector<qzRay>& rays = TheHills().Rays;
    size_t next = 0;
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(closestHit(rays[next]));
        next = next + 1 == rays.size() ? 0 : next + 1;
    }
}

void Collider(benchmark::State& state)
{
    const Hills& hills = TheHills();
    StabbedFaceList faces;
    MeshRayCollider collider;
    collider.SetPointers(hills.Triangles, hills.Vertices);
    collider.ClosestHit = true;
    collider.Culling = false;
    collider.Faces = &faces;
    ShootRays(state,
              [&](const qzRay& ray)
              {
                  collider.Collide(ray, &hills.Model);
                  return faces.empty() ? INFINITY : faces[0].Distance;
              });
}

float HitAmongAll(const qzRay& ray)
{
    const Hills& hills = TheHills();
    float closest = INFINITY;
    for (const glm::uvec3& corners : hills.Triangles)
    {
        const glm::vec3& a = hills.Vertices[corners.x];
        glm::vec3 ab = hills.Vertices[corners.y] - a, ac = hills.Vertices[corners.z] - a;
        glm::vec3 p = glm::cross(ray.Direction, ac), fromA = ray.Origin - a;
        // The sign of the divisor is not looked at, so triangles count from both sides.
        float scale = 1.0f / glm::dot(ab, p);
        float u = glm::dot(fromA, p) * scale;
        // Written as a negation so that NaN is refused, too: a ray parallel to the triangle
        // divides by zero, and u becomes infinite or NaN.
        if (!(u >= 0.0f && u <= 1.0f))
        {
            continue;
        }
        glm::vec3 q = glm::cross(fromA, ab);
        float v = glm::dot(ray.Direction, q) * scale, distance = glm::dot(ac, q) * scale;
        if (v >= 0.0f && u + v <= 1.0f && distance >= 0.0f && distance < closest)
        {
            closest = distance;
        }
    }
    return closest;
}

void AllTriangles(benchmark::State& state)
{
    ShootRays(state, HitAmongAll);
}

void Embree(benchmark::State& state)
{
    const Hills& hills = TheHills();
    RTCDevice device = rtcNewDevice(nullptr);
    RTCScene scene = rtcNewScene(device);
    RTCGeometry geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
    // Embree allocates and owns both buffers; they have to be filled before the geometry is
    // committed.
    std::ranges::copy(hills.Vertices, static_cast<glm::vec3*>(rtcSetNewGeometryBuffer(
                                          geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, sizeof(glm::vec3),
                                          hills.Vertices.size())));
    std::ranges::copy(hills.Triangles, static_cast<glm::uvec3*>(
                                           rtcSetNewGeometryBuffer(geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3,
                                                                   sizeof(glm::uvec3), hills.Triangles.size())));
    rtcCommitGeometry(geometry);
    rtcAttachGeometry(scene, geometry);
    // The scene holds its own reference since the geometry was attached, so this gives up only
    // ours.
    rtcReleaseGeometry(geometry);
    // Builds the search tree, which must be done before the first ray and stays out of the timing
    // here.
    rtcCommitScene(scene);
    ShootRays(state,
              [&](const qzRay& ray)
              {
                  RTCIntersectContext context;
                  rtcInitIntersectContext(&context);
                  const auto& [o, d] = ray;
                  // Embree shortens tfar to the distance of the closest hit and leaves it alone on
                  // a miss, so infinity comes back then.
                  RTCRayHit hit{.ray = {o.x, o.y, o.z, 0.0f, d.x, d.y, d.z, 0.0f, INFINITY, ~0u, 0, 0}, .hit = {}};
                  hit.hit.geomID = hit.hit.instID[0] = RTC_INVALID_GEOMETRY_ID;
                  rtcIntersect1(scene, &context, &hit);
                  return hit.ray.tfar;
              });
    rtcReleaseScene(scene);
    rtcReleaseDevice(device);
}

const bool AgainstAll = Compare("ray-all", Collider, AllTriangles);
const bool AgainstEmbree = Compare("ray-embree", Collider, Embree);
}
