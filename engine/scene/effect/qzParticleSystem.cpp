#include "engine/scene/effect/qzParticleSystem.h"

#include "engine/math/Transform.h"

#include <cmath>

namespace QZ3D
{
std::unique_ptr<qzParticleSystem> CreateParticleSystem(int32_t maxCount, gfxMesh* mesh, qzParticleSettings settings)
{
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
    float seconds = float(elapsedMilliseconds) / 1000.0f;
    float due = particles.Due + Rate.Sample(time).value_or(0.0f) * seconds;
    float births = std::floor(due);
    if (births >= 1.0f && Emission.Sample(time).value_or(1) != 0)
    {
        float room = float(MaxCount - particles.Live.size());
        Emit(particles.Live, size_t(std::min(births, room)), time, place);
    }
    particles.Due = due > 0.0f ? due - births : 0.0f;
    Move(particles.Live, seconds, Gravity.Sample(time).value_or(0.0f));
}

void qzParticleSystem::Emit(std::vector<qzParticle>& live, size_t count, uint32_t time,
                            const std::optional<glm::mat4>& place)
{
    float width = Width.Sample(time).value_or(0.0f), depth = Depth.Sample(time).value_or(0.0f);
    float speed = Speed.Sample(time).value_or(0.0f), spread = SpeedSpread.Sample(time).value_or(0.0f);
    float life = Life.Sample(time).value_or(0.0f), arc = Arc.Sample(time).value_or(0.0f);
    glm::mat4 matrix = place.value_or(IdentityMatrix), rotation = matrix;
    rotation[3] = IdentityMatrix[3];

    live.reserve(MaxCount); // once for all frames
    for (size_t i = 0; i < count; ++i)
    {
        glm::vec3 start = EmitterOffset, direction = AxisY;
        if (Emitter == qzEmitter::Box)
        {
            start.x += RandomWithin(width / 2.0f);
            start.z += RandomWithin(depth / 2.0f);
        }
        else
        {
            float angle = arc * RandomPart();
            direction = {std::cos(angle) * depth, std::sin(angle) * width, 0.0f};
            if (!place)
            {
                start += direction;
            }
        }
        glm::vec3 position = TransformCoord(start, matrix);
        direction = Normalize(TransformCoord(direction, rotation));
        live.push_back({.Position = position,
                        .Velocity = direction * speed * (1.0f + RandomWithin(spread)),
                        .BirthPosition = position,
                        .Age = 0.0f,
                        .Life = life,
                        .Frame = ChooseFrame()});
    }
}

// All but the last.
uint32_t qzParticleSystem::ChooseFrame()
{
    uint32_t count = FrameRows * FrameColumns;
    return count > 1 ? Random() % (count - 1) : 0;
}

void qzParticleSystem::Move(std::vector<qzParticle>& live, float seconds, float gravity) const
{
    for (size_t i = 0; i < live.size();)
    {
        qzParticle& particle = live[i];
        particle.Age += seconds;
        if (!(particle.Age < particle.Life))
        {
            particle = live.back();
            live.pop_back();
            continue;
        }
        particle.Velocity.y -= gravity * seconds;
        float slowing = Damping > 0.0f ? std::exp(-Damping * particle.Age) : 1.0f;
        particle.Position += particle.Velocity * (slowing * seconds);
        ++i;
    }
}
}
