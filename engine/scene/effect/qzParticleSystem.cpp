/*
 * Simulates the particles of an effect over one step of time. Advance turns the rate into a number
 * of births, has Bear make each at its own moment and point on the emitter's way, and then lets
 * Move age and shift old and new alike and drop the dead. The particles come from the caller, who
 * must also store the emitter's place after a step, as Advance only reads it.
 */
#include "engine/scene/effect/qzParticleSystem.h"

#include "engine/scene/effect/EffectPlace.h"

#include <cmath>

namespace QZ3D
{
std::unique_ptr<qzParticleSystem> CreateParticleSystem(int32_t maxCount, gfxMesh* mesh, qzParticleSettings settings)
{
    // Each particle takes four vertices, and 16-bit indices name 65536 of them, which leaves 16384
    // particles.
    constexpr int32_t limit = 0x10000 / 4;
    if (maxCount <= 0 || !mesh)
    {
        return nullptr;
    }
    return std::make_unique<qzParticleSystem>(uint32_t(std::min(maxCount, limit)), *mesh, std::move(settings));
}

void qzParticleSystem::Advance(qzParticles& particles, uint32_t elapsedMilliseconds, uint32_t time,
                               const std::optional<glm::mat4>& place)
{
    const float seconds = float(elapsedMilliseconds) / 1000.0f, rate = Rate.Sample(time).value_or(0.0f);
    // With 0.5 left over, a rate of 20 and a step of 0.1 s, due is 2.5: two births, after 0.025 s
    // and 0.075 s, and 0.5 is kept.
    const float due = particles.Due + rate * seconds, births = std::floor(due);
    if (births >= 1.0f)
    {
        const EffectWay way(particles.Emitter, place);
        const float room = float(MaxCount - particles.Live.size());
        particles.Live.reserve(MaxCount); // once for all frames
        for (float number = 1.0f; number <= std::min(births, room); ++number)
        {
            const float wait = (number - particles.Due) / rate; // until its birth
            const uint32_t then = time - std::min(time, uint32_t((seconds - wait) * 1000.0f));
            if (Emission.Sample(then).value_or(1) != 0)
            {
                particles.Live.push_back(Bear(then, way.At(wait / seconds)));
                // Move adds the whole step to this: after 0.1 s, a wait of 0.025 s has become an
                // age of 0.075 s.
                particles.Live.back().Age = -wait;
            }
        }
    }
    // Births that found no room or were switched off are taken away too, so they are not made up
    // for later.
    particles.Due = due > 0.0f ? due - births : 0.0f;
    Move(particles.Live, seconds, Gravity.Sample(time).value_or(0.0f));
}

qzParticle qzParticleSystem::Bear(uint32_t time, const std::optional<glm::mat4>& place)
{
    const float width = Width.Sample(time).value_or(0.0f), depth = Depth.Sample(time).value_or(0.0f);
    const float speed = Speed.Sample(time).value_or(0.0f), spread = SpeedSpread.Sample(time).value_or(0.0f);
    glm::vec3 start = EmitterOffset, direction = AxisY;
    if (Emitter == qzEmitter::Box)
    {
        start.x += RandomWithin(width / 2.0f);
        start.z += RandomWithin(depth / 2.0f);
    }
    else
    {
        const float angle = Arc.Sample(time).value_or(0.0f) * RandomPart();
        direction = {std::cos(angle) * depth, std::sin(angle) * width, 0.0f};
        if (!place)
        {
            start += direction;
        }
    }
    const glm::mat4 matrix = place.value_or(IdentityMatrix);
    const glm::vec3 position = TransformCoord(start, matrix);
    // Normalised after the matrix, so that neither its scale nor the stretching of the arc changes
    // the speed.
    direction = Normalize(glm::mat3(matrix) * direction);
    return {.Position = position,
            .Velocity = direction * speed * (1.0f + RandomWithin(spread)),
            .BirthPosition = position,
            .Age = 0.0f,
            .Life = Life.Sample(time).value_or(0.0f),
            .Frame = ChooseFrame()};
}

// All but the last.
uint32_t qzParticleSystem::ChooseFrame()
{
    // Of 4 by 2 frames it picks 0 to 6. A single frame must not get to the remainder, which would
    // divide by 0.
    uint32_t count = FrameRows * FrameColumns;
    return count > 1 ? Random() % (count - 1) : 0;
}

// Those that were born in the course of the step have a negative age before it.
void qzParticleSystem::Move(std::vector<qzParticle>& live, float seconds, float gravity) const
{
    for (size_t i = 0; i < live.size();)
    {
        qzParticle& particle = live[i];
        particle.Age += seconds;
        if (!(particle.Age < particle.Life))
        {
            // The last one fills the gap, so the order changes, and i stays to look at it next.
            particle = live.back();
            live.pop_back();
            continue;
        }
        // With the speed that it has in the middle, so that long and short steps lead to the same place.
        const float moved = std::min(seconds, particle.Age), fall = 0.5f * gravity * moved;
        // Worked out from the age each time and kept out of Velocity, or the damping would add up
        // twice.
        const float slowing = Damping > 0.0f ? std::exp(-Damping * (particle.Age - 0.5f * moved)) : 1.0f;
        particle.Velocity.y -= fall;
        particle.Position += particle.Velocity * (slowing * moved);
        particle.Velocity.y -= fall;
        ++i;
    }
}
}
