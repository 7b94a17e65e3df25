#include "engine/scene/effect/qzParticleSystemCtrl.h"

#include "engine/scene/effect/EffectMesh.h"

namespace QZ3D
{
namespace
{
// Half the side of a square particle of size 1.
constexpr float HalfSide = 0.70710677f;

// The colour and size of particles by their age.
class Looks
{
public:
    explicit Looks(const qzParticleSystem& system) : MiddleTime(system.MiddleTime), Sizes(system.Sizes)
    {
        for (size_t i = 0; i < Colours.size(); ++i)
        {
            Colours[i] = system.Colours[i] * 255.0f;
        }
    }

    struct Look
    {
        D3DCOLOR Colour;
        float HalfSide;
    };
    Look At(const qzParticle& particle) const
    {
        float age = particle.Age / particle.Life;
        size_t key = age < MiddleTime ? 0 : 1;
        float factor = key == 0 ? age / MiddleTime : (age - MiddleTime) / (1.0f - MiddleTime);
        return {PackColour(glm::mix(Colours[key], Colours[key + 1], factor)),
                glm::mix(Sizes[key], Sizes[key + 1], factor) * HalfSide};
    }

private:
    float MiddleTime;
    std::array<float, 3> Sizes;
    std::array<glm::vec4, 3> Colours;
};

void WriteIndices(uint16_t* indices, size_t count)
{
    for (size_t base = 0; base < 4 * count; base += 4)
    {
        for (size_t corner : {0, 1, 2, 1, 3, 2})
        {
            *indices++ = uint16_t(base + corner);
        }
    }
}
}

void qzParticleSystemCtrl::Bind(qzParticleSystem& system)
{
    System = &system;
    Place = {};
    Particles.Live.clear();
    Particles.Live.reserve(system.MaxCount);
    Particles.Due = 0.0f;
    Time = Elapsed = 0;
    Stepped = false;
}

void qzParticleSystemCtrl::SetTime(uint32_t milliseconds)
{
    if (Stepped && milliseconds != Time)
    {
        Elapsed = milliseconds - Time;
        Stepped = false;
    }
    Time = milliseconds;
}

void qzParticleSystemCtrl::Update(qzEntity&)
{
    if (!Stepped)
    {
        Stepped = true;
        System->Advance(Particles, Elapsed, Time, Place.GetMatrix());
    }
}

void qzParticleSystemCtrl::FillRenderOp(qzRenderOp& op, qzEntity&)
{
    gfxMesh& mesh = System->Mesh;
    EffectRoom room(mesh);
    auto count = uint32_t(std::min<size_t>({Particles.Live.size(), room.VertexCount / 4, room.IndexCount / 6}));
    op = {.PrimitiveType = mesh.PrimitiveType, .Mesh = &mesh};
    EffectMeshLock lock(mesh, 4 * count, 6 * count);
    if (!lock.Vertices)
    {
        return;
    }
    WriteIndices(lock.Indices, count);
    System->Streaks ? WriteStreaks(lock.Vertices, count) : WriteSquares(lock.Vertices, count);
    op.PrimitiveCount = 2 * count;
    op.VertexCount = 4 * count;
}

void qzParticleSystemCtrl::WriteSquares(EffectVertex* vertices, size_t count) const
{
    const Looks looks(*System);
    const uint32_t columns = std::max<uint32_t>(System->FrameColumns, 1);
    const uint32_t rows = std::max<uint32_t>(System->FrameRows, 1);
    const glm::vec2 frameSize(1.0f / float(columns), 1.0f / float(rows));
    for (size_t i = 0; i < count; ++i)
    {
        const qzParticle& particle = Particles.Live[i];
        const auto [colour, side] = looks.At(particle);
        uint32_t frame =
            System->PlayFrames ? uint32_t(float(columns * rows) * (particle.Age / particle.Life)) : particle.Frame;
        glm::vec2 first = glm::vec2(frame % columns, frame / columns) * frameSize, last = first + frameSize;
        const glm::vec3& middle = particle.Position;
        float left = middle.x - side, right = middle.x + side, top = middle.y + side, bottom = middle.y - side;
        *vertices++ = {{left, top, middle.z}, colour, first};
        *vertices++ = {{right, top, middle.z}, colour, {last.x, first.y}};
        *vertices++ = {{left, bottom, middle.z}, colour, {first.x, last.y}};
        *vertices++ = {{right, bottom, middle.z}, colour, last};
    }
}

void qzParticleSystemCtrl::WriteStreaks(EffectVertex* vertices, size_t count) const
{
    const Looks looks(*System);
    for (size_t i = 0; i < count; ++i)
    {
        const qzParticle& particle = Particles.Live[i];
        const auto [colour, side] = looks.At(particle);
        const glm::vec3 toSide(side, 0.0f, 0.0f);
        *vertices++ = {particle.Position - toSide, colour, {0.0f, 1.0f}};
        *vertices++ = {particle.Position + toSide, colour, {0.0f, 0.0f}};
        *vertices++ = {particle.BirthPosition - toSide, colour, {1.0f, 1.0f}};
        *vertices++ = {particle.BirthPosition + toSide, colour, {1.0f, 0.0f}};
    }
}
}
