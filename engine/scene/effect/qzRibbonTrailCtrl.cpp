/*
 * Draws a band behind a moving edge. Update turns the way from the last place to the present one
 * into points, which MoveTo adds or shifts and Trim cuts to the band's length. FillRenderOp then
 * writes two vertices for each point into the mesh of the bound trail. SetTime and SetIndex touch
 * no points: they only choose the colour that the whole band gets when it is written.
 */
#include "engine/scene/effect/qzRibbonTrailCtrl.h"

#include "engine/scene/animation/qzAnimationTrack.h"
#include "engine/scene/effect/EffectMesh.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace QZ3D
{
void qzRibbonTrailCtrl::Bind(const qzRibbonTrail& trail)
{
    Trail = &trail;
    Place = {};
    // LastPlace may stay as it was: without points Update does not compare with it.
    Points.clear();
    Index = Ticks = 0;
}

bool qzRibbonTrailCtrl::SetIndex(uint32_t animation)
{
    if (animation >= Trail->Animations.size())
    {
        return false;
    }
    Index = animation;
    return true;
}

void qzRibbonTrailCtrl::SetTime(uint32_t milliseconds)
{
    Ticks = ToTicks(milliseconds);
}

void qzRibbonTrailCtrl::Update(qzEntity&)
{
    const std::optional<glm::mat4> place = Place.GetMatrix();
    if (!place || (!Points.empty() && *place == LastPlace)) // it stands, or the frame draws it once more
    {
        return;
    }
    const EffectWay way(LastPlace, place);
    const size_t count = CountSections(*place);
    for (size_t i = 1; i <= count; ++i)
    {
        // With a count of 3 the way is asked for at 1/3, 2/3 and 1, so a fast stroke gets points
        // between two frames.
        MoveTo(*way.At(float(i) / float(count)));
    }
    LastPlace = *place;
    Trim();
}

// On the way from the newest point: a stroke takes but a few frames.
size_t qzRibbonTrailCtrl::CountSections(const glm::mat4& place) const
{
    constexpr float most = 64.0f;
    const float way = Points.empty() ? 0.0f : glm::distance(GetOrigin(place), Points.back().Position);
    if (way > std::max(EffectJump, GetLength())) // leaves no band behind
    {
        return 1;
    }
    // A way of 25 with sections of 10 gives 3 steps. The edge at rest or without points gives 1.
    return size_t(std::max(1.0f, std::min(most, std::ceil(way / Trail->SectionLength))));
}

void qzRibbonTrailCtrl::MoveTo(const glm::mat4& place)
{
    const glm::vec3 position = GetOrigin(place);
    const glm::vec3 direction = Normalize(TransformCoord(Trail->Origin + Trail->Edge, place) - position);
    const float way = Points.empty() ? 0.0f : glm::distance(position, Points.back().Position);
    // The newest point slides along until its section is full. With sections of 10 and steps of 4
    // its length grows from 0 to 4 and 8; the third step would make 12, so a new point starts with
    // length 4.
    if (!Points.empty() && Points.back().Length + way < Trail->SectionLength)
    {
        Points.back() = {position, direction, Points.back().Length + way};
    }
    else
    {
        Points.push_back({position, direction, way});
    }
}

// Keeps the newest points: as many as the band is long, and no more than can be drawn.
void qzRibbonTrailCtrl::Trim()
{
    EffectRoom room(Trail->Mesh);
    // Each point takes two vertices, and each pair of neighbours six indices, hence one point more
    // than there are pairs.
    size_t most = std::min<size_t>({Points.size(), room.VertexCount / 2, room.IndexCount / 6 + 1});
    size_t count = 0;
    // The point that crosses the length still counts. A band of 30 with points 10 apart keeps 4 of
    // them, which span three sections.
    for (float length = 0.0f; count < most && !(length > GetLength()); ++count)
    {
        length += Points[Points.size() - 1 - count].Length;
    }
    Points.erase(Points.begin(), Points.end() - ptrdiff_t(count));
}

glm::vec4 qzRibbonTrailCtrl::GetColour() const
{
    // SetIndex refuses numbers out of range, but Bind sets 0 even for a trail without animations.
    if (Index >= Trail->Animations.size())
    {
        return glm::vec4(0.0f);
    }
    const auto& [colours, opacities] = Trail->Animations[Index];
    return {colours.Sample(Ticks).value_or(glm::vec3(0.0f)), opacities.Sample(Ticks).value_or(0.0f)};
}

void qzRibbonTrailCtrl::FillRenderOp(qzRenderOp& op, qzEntity&)
{
    op = {.PrimitiveType = Trail->Mesh.PrimitiveType, .Mesh = &Trail->Mesh};
    if (Points.size() < 2)
    {
        return;
    }
    auto count = uint32_t(Points.size());
    // Four points take 8 vertices and 18 indices, which make 6 triangles.
    EffectMeshLock lock(Trail->Mesh, 2 * count, 6 * (count - 1));
    if (!lock.Vertices)
    {
        return;
    }
    Write(lock.Vertices, lock.Indices);
    op.PrimitiveCount = 2 * (count - 1);
    op.VertexCount = 2 * count;
}

// From the newest point to the oldest, where the texture ends.
void qzRibbonTrailCtrl::Write(EffectVertex* vertices, uint16_t* indices) const
{
    const D3DCOLOR colour = PackColour(255.0f * GetColour());
    // A band without length would divide by zero.
    const float scale = GetLength() > 0.0f ? 1.0f / GetLength() : 0.0f;
    float length = 0.0f;
    for (size_t i = Points.size(); i-- > 0;)
    {
        const auto& [position, direction, way] = Points[i];
        float u = i == 0 ? 1.0f : length * scale;
        *vertices++ = {position + direction * Trail->UpperWidth, colour, {u, 0.0f}};
        *vertices++ = {position - direction * Trail->LowerWidth, colour, {u, 1.0f}};
        length += way;
    }
    // Needs at least two points, which FillRenderOp has checked: with none the unsigned size less
    // one would wrap.
    for (size_t corner = 0; corner < 2 * (Points.size() - 1); corner += 2)
    {
        for (size_t next : {0, 2, 1, 2, 3, 1})
        {
            *indices++ = uint16_t(corner + next);
        }
    }
}
}
