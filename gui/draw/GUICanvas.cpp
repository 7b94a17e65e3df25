/*
 * Collects quads as vertices, gathered into runs that share a texture, and leaves the drawing to
 * its mesh. AddQuad() clips the place, works out the texture coordinates, lets FindRun() choose
 * the run and then turns and shades the four new vertices. Rotation and corner colours apply to
 * quads added after they were set, and Clear() leaves them as they are. Clear() and AddQuad() set
 * IsChanged, by which the mesh knows that it has to write its vertices again.
 */
#include "gui/draw/GUICanvas.h"

#include "gui/draw/GUIQuadMesh.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/draw/GUITexture.h"
#include "platform/Clock.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace UI
{
namespace
{
// A piece of one axis.
struct Span
{
    float First, Last;

    float GetLength() const { return Last - First; }
};

// The texture coordinates of the part that is shown. What is stretched stays half a texel away from its neighbours in
// the texture, or the filter would mix them in.
Span ToCoordinates(Span place, Span shown, Span source, float textureSize, bool isTurned)
{
    // Texels and pixels match one to one here, within a hundredth of a pixel, so the filter has
    // nothing to mix and the inset is not needed.
    const bool isExact = !isTurned && std::abs(place.GetLength() - source.GetLength()) < 0.01f;
    if (isExact)
    {
        const float shift = source.First - place.First;
        return {(shown.First + shift) / textureSize, (shown.Last + shift) / textureSize};
    }
    constexpr float inset = 0.5f;
    const float first = source.First + inset;
    // A source from 0 to 10 on a place 18 long gives a step of 9 / 18 = 0.5, so the place runs
    // from texel 0.5 to 9.5. If the clip takes off its first 4 pixels, it begins at 0.5 + 4 * 0.5
    // = 2.5. A source of one texel gives step 0 and is read in its middle.
    const float step = (source.GetLength() - 2 * inset) / place.GetLength();
    return {(first + (shown.First - place.First) * step) / textureSize,
            (first + (shown.Last - place.First) * step) / textureSize};
}

// Compares with the bounding box of each quad; edges that merely touch are no overlap. The
// vertices have to come in fours.
bool HasQuadIn(const GUIRect& place, std::span<const GUIVertex> vertices)
{
    for (; !vertices.empty(); vertices = vertices.subspan(4))
    {
        const GUIVertex &a = vertices[0], &b = vertices[1], &c = vertices[2], &d = vertices[3]; // turned, perhaps
        if (std::min({a.X, b.X, c.X, d.X}) < place.Right && place.Left < std::max({a.X, b.X, c.X, d.X}) &&
            std::min({a.Y, b.Y, c.Y, d.Y}) < place.Bottom && place.Top < std::max({a.Y, b.Y, c.Y, d.Y}))
        {
            return true;
        }
    }
    return false;
}
}

GUICanvas::GUICanvas() : Mesh(std::make_unique<GUIQuadMesh>()) {}

GUICanvas::~GUICanvas() = default;

void GUICanvas::Clear()
{
    Pictures.Used = Letters.Used = 0;
    // RenewAt() can only lower the time, so it is set back here before new pictures ask for
    // theirs.
    RenewTime = Never;
    IsChanged = true;
}

bool GUICanvas::IsOutdated() const
{
    return RenewTime != Never && Clock::Milliseconds() >= RenewTime;
}

// Letters hardly overlap, so their order does not count. A picture lies above those before it that it overlaps, and may
// be drawn together with any that came after these.
std::vector<GUIVertex>& GUICanvas::FindRun(GUITexture& texture, const GUIRect& place)
{
    const bool isLetter = texture.GetKind() == GUITexture::Kind::Glyphs;
    Layer& layer = isLetter ? Letters : Pictures;
    // Goes from the newest run back. With runs of textures A and B, another quad of A joins the
    // first run if it misses all quads of B; otherwise the search ends at B and a third run
    // begins.
    for (size_t i = layer.Used; i-- > 0;)
    {
        // Tested before the overlap, as quads within a run are drawn in the order in which they
        // were added.
        if (layer.Runs[i].Texture == &texture)
        {
            return layer.Runs[i].Vertices;
        }
        if (!isLetter && HasQuadIn(place, layer.Runs[i].Vertices))
        {
            break;
        }
    }
    if (layer.Used == layer.Runs.size())
    {
        layer.Runs.emplace_back();
    }
    // The run may still hold vertices from before the last Clear(). The reference returned is good
    // only until the next call, which may make the list of runs grow.
    Run& run = layer.Runs[layer.Used++];
    run.Texture = &texture;
    run.Vertices.clear();
    return run.Vertices;
}

void GUICanvas::FillRect(const GUIRect& place, const ColorRecord& colour, const GUIRect& clip)
{
    AddQuad(GUIRenderManager::Instance().GetWhite(), place, GUIRect::FromEdges(0, 0, 1, 1), colour, clip);
}

void GUICanvas::AddQuad(GUITexture& texture, const GUIRect& place, const GUIRect& source, const ColorRecord& colour,
                        const GUIRect& clip)
{
    const GUIRect shown = IsTurned ? place : place.CutTo(clip);
    const auto width = float(texture.GetWidth()), height = float(texture.GetHeight());
    // ToCoordinates() divides by the width.
    if (shown.IsEmpty() || width == 0)
    {
        return;
    }
    // The place does not shrink along with the source: 0 to 64 on a texture 32 wide becomes 0 to
    // 32, stretched over the same place.
    const Span texelsX{std::max(source.Left, 0.0f), std::min(source.Right, width)};
    const Span texelsY{std::max(source.Top, 0.0f), std::min(source.Bottom, height)};
    const Span u = ToCoordinates({place.Left, place.Right}, {shown.Left, shown.Right}, texelsX, width, IsTurned);
    const Span v = ToCoordinates({place.Top, place.Bottom}, {shown.Top, shown.Bottom}, texelsY, height, IsTurned);
    IsChanged = true;
    const uint32_t packed = colour.Packed();
    // Where a turned quad will lie is not worked out before this, so it counts as lying
    // everywhere; a turned picture then does not slip below an earlier run of another texture.
    std::vector<GUIVertex>& vertices = FindRun(texture, IsTurned ? GUIRect::Everywhere() : shown);
    const GUIVertex corners[] = {{shown.Left, shown.Top, 0, 1, packed, u.First, v.First},
                                 {shown.Right, shown.Top, 0, 1, packed, u.Last, v.First},
                                 {shown.Left, shown.Bottom, 0, 1, packed, u.First, v.Last},
                                 {shown.Right, shown.Bottom, 0, 1, packed, u.Last, v.Last}};
    vertices.insert(vertices.end(), std::begin(corners), std::end(corners));
    const auto added = std::span(vertices).last<4>();
    if (IsTurned)
    {
        Turn(added);
    }
    if (IsShaded)
    {
        Shade(added, colour);
    }
}

void GUICanvas::Turn(std::span<GUIVertex, 4> vertices) const
{
    for (GUIVertex& vertex : vertices)
    {
        // With Y pointing down this is clockwise: a quarter turn takes the arm (1, 0) to (0, 1),
        // from the right to below.
        const GUIPoint arm = GUIPoint{vertex.X, vertex.Y} - Centre;
        vertex.X = Centre.X + arm.X * Cosine - arm.Y * Sine;
        vertex.Y = Centre.Y + arm.X * Sine + arm.Y * Cosine;
    }
}

void GUICanvas::SetRotation(float radians, GUIPoint centre)
{
    IsTurned = radians != 0;
    if (IsTurned)
    {
        Sine = std::sin(radians);
        Cosine = std::cos(radians);
        Centre = centre;
    }
}

void GUICanvas::SetCornerColors(const std::array<ColorRecord, 4>& colors)
{
    CornerColors = colors;
    IsShaded = colors != std::array<ColorRecord, 4>();
}

void GUICanvas::Shade(std::span<GUIVertex, 4> vertices, const ColorRecord& colour) const
{
    // The index of a vertex is also that of its corner, as AddQuad() writes the upper two first,
    // from left to right, and Turn() keeps the order.
    for (size_t i = 0; i < vertices.size(); ++i)
    {
        const ColorRecord& corner = CornerColors[i];
        const ColorRecord mixed{colour.Red * corner.Red, colour.Green * corner.Green, colour.Blue * corner.Blue,
                                colour.Alpha * corner.Alpha};
        vertices[i].Colour = mixed.Packed();
    }
}

void GUICanvas::Show(GUIPoint position, QZ3D::qzOverlayFlushQueue& queue)
{
    // Positions 10.2 and 10.7 both become 10, so a move within one pixel does not make the mesh
    // write its vertices again.
    Mesh->Show(*this, Floor(position), queue);
}
}
