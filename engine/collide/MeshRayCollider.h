#pragma once

#include "engine/collide/CollisionModel.h"

#include <cfloat>
#include <glm/mat4x4.hpp>
#include <vector>

namespace QZ3D
{
// With the corners A, B and C: hit = A + U (B - A) + V (C - A) = origin + Distance x direction.
struct StabbedFace
{
    uint32_t Triangle;
    float Distance;
    float U, V;
};
using StabbedFaceList = std::vector<StabbedFace>;

// Finds the triangles of a model that a ray passes through.
class MeshRayCollider
{
public:
    static constexpr uint32_t NoFace = 0xFFFFFFFF; // for an empty face cache

    // The mesh that the next model was built from.
    void SetPointers(std::span<const glm::uvec3> triangles, std::span<const glm::vec3> vertices);

    // These settings last from query to query.
    bool FirstContact = false;        // any face will do: the first of the model's own order
    bool TemporalCoherence = false;   // try the cached face first
    bool ClosestHit = false;          // only the nearest face
    bool Culling = true;              // faces are seen from the front only
    float MaxDistance = FLT_MAX;      // in lengths of the direction; the end itself is out of reach
    StabbedFaceList* Faces = nullptr; // filled anew by each query; none when a hit or a miss is all that counts

    // What is wrong with the settings, or null.
    const char* Validate() const;

    // False when there is nothing to test, true for a hit and for a miss: see ContactFound and the list of faces.
    // `world` places the model and may only turn and move it. `faceCache` gets the first face of the list after a hit.
    bool Collide(const qzRay& worldRay, const CollisionModel* model, const glm::mat4* world = nullptr,
                 uint32_t* faceCache = nullptr);
    bool ContactFound() const { return Contact; }

private:
    // Turns the ray into the z axis, with lengths along it in those of its direction.
    struct RayShear
    {
        RayShear() = default;
        explicit RayShear(const glm::vec3& direction);
        glm::vec3 Apply(const glm::vec3& v) const
        {
            return {v[X] - Scale.x * v[Z], v[Y] - Scale.y * v[Z], Scale.z * v[Z]};
        }

        int X = 0, Y = 1, Z = 2; // the ray runs mostly along Z
        glm::vec3 Scale{0.0f};
    };

    template <typename Tree>
    void Walk(const Tree& tree);
    void Walk(std::monostate) {}
    bool Meets(uint32_t triangle, StabbedFace& face) const;
    void Record(const StabbedFace& face);

    std::span<const glm::uvec3> Triangles;
    std::span<const glm::vec3> Vertices;
    qzRay Ray; // as the model sees it
    RayShear Shear;
    float Limit = FLT_MAX; // only nearer faces count
    bool Contact = false;
};
}
