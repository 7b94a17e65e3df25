/*
 * Steps a particle effect along with its time and turns the live particles into quads. SetTime
 * only notes how much time has passed, Update runs the simulation once for it, and FillRenderOp
 * writes the geometry of what is alive then, so they belong in that order. The mesh is the
 * system's, and each fill writes it from the start, so an operation must be drawn before another
 * effect of the same system is filled.
 */
#include "engine/scene/effect/qzParticleSystemCtrl.h"

#include "engine/scene/effect/EffectMesh.h"
#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"

#include <glm/geometric.hpp>

namespace QZ3D
{
namespace
{
// Half the side of a square particle of size 1.
constexpr float HalfSide = 0.70710677f;

// The colour and size of particles by their age, as part of their life.
class Looks
{
public:
    explicit Looks(const qzParticleSystem& system) : MiddleTime(system.MiddleTime)
    {
        const float times[] = {0.0f, MiddleTime, 1.0f};
        for (size_t i = 0; i < Spans.size(); ++i)
        {
            float rate = 1.0f / (times[i + 1] - times[i]); // of a span without length nobody asks
            Spans[i] = {.Start = times[i],
                        .Colour = 255.0f * system.Colours[i],
                        .ColourChange = 255.0f * rate * (system.Colours[i + 1] - system.Colours[i]),
                        .Side = HalfSide * system.Sizes[i],
                        .SideChange = HalfSide * rate * (system.Sizes[i + 1] - system.Sizes[i])};
        }
    }

    struct Look
    {
        D3DCOLOR Colour;
        float HalfSide;
    };
    Look At(float age) const
    {
        // With a MiddleTime of 0 no age is below it, and with 1 every age is, as Move keeps only
        // particles younger than their life. So the span without length, whose rate is infinite,
        // is not used.
        const Span& span = Spans[age < MiddleTime ? 0 : 1];
        float time = age - span.Start;
        return {PackColour(span.Colour + span.ColourChange * time), span.Side + span.SideChange * time};
    }

private:
    struct Span
    {
        float Start;
        glm::vec4 Colour, ColourChange;
        float Side, SideChange;
    };
    float MiddleTime;
    std::array<Span, 2> Spans;
};
}

// The constructor relies on this to give the plain members their first values.
void qzParticleSystemCtrl::Bind(qzParticleSystem& system)
{
    System = &system;
    Place = {};
    Camera = nullptr;
    Time = 0;
    Clear();
}

// Time stays as it is, so the next step is measured from there and not from 0.
void qzParticleSystemCtrl::Clear()
{
    Particles.Live.clear(); // and keeps its room
    Particles.Due = 0.0f;
    Particles.Emitter.reset();
    Elapsed = 0;
    Stepped = true;
}

void qzParticleSystemCtrl::SetTime(uint32_t milliseconds)
{
    // The same time again makes no step, so a halted effect stands still. After a step of 16 ms,
    // going from 980 back to 20 takes 16 ms again.
    if (Stepped && milliseconds != Time)
    {
        // Between the end of a loop and its new start lies another frame like the last one.
        Elapsed = milliseconds > Time ? milliseconds - Time : Elapsed;
        Stepped = false;
    }
    Time = milliseconds;
}

void qzParticleSystemCtrl::Update(qzEntity&)
{
    const std::optional<glm::mat4> place = Place.GetMatrix();
    // However often it is updated, a change of time is stepped through once.
    if (!std::exchange(Stepped, true))
    {
        Step(place);
    }
    // Only after the step, which needs the old place as the start of the way. It is stored without
    // a step too, or the next births would be strewn over a move made while time stood still.
    Particles.Emitter = place;
}

void qzParticleSystemCtrl::Step(const std::optional<glm::mat4>& place)
{
    auto getStart = [this](const glm::mat4& matrix) { return TransformCoord(System->EmitterOffset, matrix); };
    // Measured where the particles start, as a turning emitter can swing a far offset a long way
    // without moving itself.
    if (place && Particles.Emitter && glm::distance(getStart(*Particles.Emitter), getStart(*place)) > EffectJump)
    {
        Particles.Emitter.reset();
    }
    constexpr uint32_t longestStep = 1000;
    if (Elapsed <= longestStep)
    {
        System->Advance(Particles, Elapsed, Time, place);
        return;
    }
    // It was out of view, and is to look as if it had gone on.
    Particles.Emitter.reset();
    constexpr uint32_t step = 100, mostSteps = 50;
    // 2350 ms become 23 steps, the last of them at Time itself, and the other 50 ms are dropped.
    // After a longer absence 50 steps, or five seconds, have to do.
    for (uint32_t left = std::min(Elapsed / step, mostSteps); left-- > 0;)
    {
        System->Advance(Particles, step, Time - left * step, place);
    }
}

void qzParticleSystemCtrl::FillRenderOp(qzRenderOp& op, qzEntity& entity)
{
    gfxMesh& mesh = System->Mesh;
    EffectRoom room(mesh);
    // Particles beyond the room of the mesh are not drawn but live on.
    auto count = uint32_t(std::min<size_t>({Particles.Live.size(), room.VertexCount / 4, room.IndexCount / 6}));
    op = {.PrimitiveType = mesh.PrimitiveType, .Mesh = &mesh};
    EffectMeshLock lock(mesh, 4 * count, 6 * count);
    // This is also the way out when nothing is alive, since the lock refuses a count of 0.
    if (!lock.Vertices)
    {
        return;
    }
    WriteQuads(lock.Indices, count);
    qzNode* node = entity.GetAttachedNode();
    // The vertices are in the space of the node, so the axes of the camera are needed in that
    // space too.
    const glm::mat3 view = Camera ? Camera->GetAxesIn(node ? node->GetWorldMatrix() : IdentityMatrix) : glm::mat3(1.0f);
    System->Streaks ? WriteStreaks(lock.Vertices, count, view) : WriteSquares(lock.Vertices, count, view);
    op.PrimitiveCount = 2 * count;
    op.VertexCount = 4 * count;
}

void qzParticleSystemCtrl::WriteSquares(EffectVertex* vertices, size_t count, const glm::mat3& view) const
{
    const Looks looks(*System);
    const uint32_t columns = std::max<uint32_t>(System->FrameColumns, 1);
    const uint32_t rows = std::max<uint32_t>(System->FrameRows, 1);
    const glm::vec2 frameSize(1.0f / float(columns), 1.0f / float(rows));
    for (size_t i = 0; i < count; ++i)
    {
        const qzParticle& particle = Particles.Live[i];
        const float age = particle.Age / particle.Life;
        const auto [colour, side] = looks.At(age);
        // The age is below 1, so the number stays within the frames. With 4 columns, 2 rows and an
        // age of 0.6 it is 4: the first column of the second row, which starts at (0, 0.5).
        uint32_t frame = System->PlayFrames ? uint32_t(float(columns * rows) * age) : particle.Frame;
        glm::vec2 first = glm::vec2(frame % columns, frame / columns) * frameSize, last = first + frameSize;
        const glm::vec3 &middle = particle.Position, right = view[0] * side, up = view[1] * side;
        *vertices++ = {middle - right + up, colour, first};
        *vertices++ = {middle + right + up, colour, {last.x, first.y}};
        *vertices++ = {middle - right - up, colour, {first.x, last.y}};
        *vertices++ = {middle + right - up, colour, last};
    }
}

void qzParticleSystemCtrl::WriteStreaks(EffectVertex* vertices, size_t count, const glm::mat3& view) const
{
    const Looks looks(*System);
    for (size_t i = 0; i < count; ++i)
    {
        const qzParticle& particle = Particles.Live[i];
        const auto [colour, side] = looks.At(particle.Age / particle.Life);
        // At right angles to both the flight and the look, so that the band turns its broad side
        // to the camera. The two corners at the particle come first, as WriteQuads takes them for
        // the upper ones.
        const glm::vec3 toSide = side * Normalize(glm::cross(particle.Position - particle.BirthPosition, view[2]));
        *vertices++ = {particle.Position - toSide, colour, {0.0f, 1.0f}};
        *vertices++ = {particle.Position + toSide, colour, {0.0f, 0.0f}};
        *vertices++ = {particle.BirthPosition - toSide, colour, {1.0f, 1.0f}};
        *vertices++ = {particle.BirthPosition + toSide, colour, {1.0f, 0.0f}};
    }
}
}
