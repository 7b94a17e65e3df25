#pragma once

#include "engine/scene/animation/qzKeyTrack.h"

#include <array>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <optional>
#include <random>

namespace QZ3D
{
class gfxMesh;

struct qzParticle
{
    glm::vec3 Position, Velocity; // units, and units in a second
    glm::vec3 BirthPosition;
    float Age, Life; // seconds
    uint32_t Frame;
};

// The particles of one shown effect.
struct qzParticles
{
    std::vector<qzParticle> Live;
    float Due = 0.0f;                 // how much of the next one has come together
    std::optional<glm::mat4> Emitter; // where it was in the last frame
};

enum class qzEmitter
{
    Box, // anywhere on a rectangle, and upwards
    Arc  // from one point and sideways within an arc; without a place from the arc itself
};

// How the particles of an effect are born, move and look.
struct qzParticleSettings
{
    // Over the time of the effect. Without keys: 0, but Emission is on.
    qzKeyTrack<float> Speed;        // at birth
    qzKeyTrack<float> SpeedSpread;  // 0.2: up to a fifth slower or faster
    qzKeyTrack<float> Arc;          // radians
    qzKeyTrack<float> Gravity;      // downwards, units per second squared
    qzKeyTrack<float> Life;         // seconds
    qzKeyTrack<float> Rate;         // births in a second
    qzKeyTrack<float> Width, Depth; // of the box along x and z; what the arc is stretched by along y and x
    qzKeyTrack<uint32_t> Emission;  // 0: none is born

    qzEmitter Emitter = qzEmitter::Box;
    glm::vec3 EmitterOffset{0.0f};
    float Damping = 0.0f; // a second slows a particle down to exp(-Damping); 0 or less: not at all

    // At birth, at the middle time and at death.
    std::array<glm::vec4, 3> Colours{glm::vec4(1.0f), glm::vec4(1.0f), glm::vec4(1.0f)}; // red, green, blue, alpha
    std::array<float, 3> Sizes{1.0f, 1.0f, 1.0f};
    float MiddleTime = 0.0f; // as a part of the life

    // The frames of the texture. A particle shows one of them, or all in turn.
    uint8_t FrameRows = 1, FrameColumns = 1;
    bool PlayFrames = false;
    // Each particle is a band from its place of birth to its position. Otherwise it is a square.
    bool Streaks = false;
};

// A model's part that all who show the model share. Whatever the settings are, there are never more particles than
// MaxCount.
class qzParticleSystem : public qzParticleSettings
{
public:
    // See CreateParticleSystem.
    qzParticleSystem(uint32_t maxCount, gfxMesh& mesh, qzParticleSettings settings = {})
        : qzParticleSettings(std::move(settings)), MaxCount(maxCount), Mesh(mesh)
    {
    }

    const uint32_t MaxCount;
    gfxMesh& Mesh; // takes the geometry of one effect after the other

    // Bears new ones, moves all and removes the dead. The place is where the emitter is by now in the space of the
    // particles. They are born one after the other on its way there, so that they look the same at any frame rate.
    void Advance(qzParticles& particles, uint32_t elapsedMilliseconds, uint32_t time,
                 const std::optional<glm::mat4>& place);

private:
    qzParticle Bear(uint32_t time, const std::optional<glm::mat4>& place);
    void Move(std::vector<qzParticle>& live, float seconds, float gravity) const;
    uint32_t ChooseFrame();

    // Of our own, so that an effect looks the same in every run.
    uint32_t Random() { return uint32_t(Generator()) >> 16; } // 0 to 32767
    float RandomPart() { return float(Random()) / 32767.0f; }
    float RandomWithin(float limit) { return limit * (2.0f * RandomPart() - 1.0f); }
    std::minstd_rand Generator;
};

// Null for a count of 0 or less and without a mesh. One that 16-bit indices do not reach is cut down.
std::unique_ptr<qzParticleSystem> CreateParticleSystem(int32_t maxCount, gfxMesh* mesh,
                                                       qzParticleSettings settings = {});
}
