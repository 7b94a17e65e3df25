/*
 * Paints a small portrait straight from the sculpted shapes, without a mesh. A Tracer for each
 * piece follows rays into the scene and keeps the nearest hit in a grid of dots shared by the
 * pieces. When all of them are traced, GetColour compares neighbouring dots to add ink lines,
 * light and shadow, and Paint averages the dots into texels.
 */
#include "practice/art/people/Easel.h"

#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"

#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Size = 64, Fineness = 2; // of the picture in texels, and of each of them in dots
constexpr uint32_t Width = Size * Fineness;
constexpr float Reach = 0.35f, Step = 2 * Reach / float(Width); // to each side, and from dot to dot
constexpr float Nearest = -0.8f, GroundDepth = 1;               // all that somebody wears lies between them

// Depth grows away from the viewer. The pointer serves to tell pieces apart, and the motifs have
// to outlive the dots.
struct Dot
{
    glm::vec3 Colour{0.0f};
    float Depth = GroundDepth;
    const Lump* Piece = nullptr; // null for the ground
};
using Dots = std::vector<Dot>;

// Puts what is seen of one piece before the others.
class Tracer
{
public:
    Tracer(const Motif& motif, const Lump& piece, Dots& dots)
        : Middle(motif.Middle), View(motif.View), Dye(piece.Dyed ? motif.Dye : glm::vec3(1)), Piece(piece),
          Near(piece.Body), Target(dots)
    {
    }

    // Follows the rays of a square together until they are close to the surface, then those of its quarters.
    void Trace(const glm::uvec2& corner, uint32_t size, float depth)
    {
        Dot& dot = Target[corner.y * Width + corner.x];
        const bool isDot = size == 1;
        // A square may stop at 0.75 of its side from the surface because its corners are 0.71 from
        // its middle, so none of its rays has passed the surface yet. A square goes on to the
        // ground, as its other dots may be free; a single dot gives up behind what it already
        // shows.
        const float close = isDot ? 0.001f : float(size) * Step * 0.75f, end = isDot ? dot.Depth : GroundDepth;
        const glm::vec2 place = (glm::vec2(corner) + float(size) / 2) * Step - Reach;
        auto getPoint = [&] { return Middle + View * glm::vec3(place.x, -place.y, depth); };
        for (float distance; (distance = Piece.GetDistance(getPoint())) > close;)
        {
            // The least step keeps rays that graze a surface from creeping on forever.
            depth += std::max(distance - close, 0.002f) * 0.85f;
            if (depth >= end)
            {
                return;
            }
        }
        if (isDot)
        {
            dot = {Paint(getPoint()), depth, &Piece};
            return;
        }
        for (uint32_t quarter = 0; quarter < 4; ++quarter)
        {
            // Quarters go on from the depth reached. Halving has to end at 1, so Width must be a
            // power of two.
            Trace(corner + glm::uvec2(quarter % 2, quarter / 2) * (size / 2), size / 2, depth);
        }
    }

private:
    glm::vec3 Paint(glm::vec3 point)
    {
        // Pairs are modelled on the +x side, so the other side looks up its mirrored point.
        point.x = Piece.Pair ? std::abs(point.x) : point.x;
        return PaintPoint(Piece.Body, Near, point, {point.x + point.z, point.y}, Step, 1) * Dye;
    }

    const glm::vec3 Middle;
    const glm::mat3 View;
    const glm::vec3 Dye;
    const Lump& Piece;
    Sculpt::Spot Near;
    Dots& Target;
};

// Whether another piece is nearer by so much, anywhere around that place.
bool IsBehind(const Dots& dots, const Dot& dot, float depth, const glm::ivec2& place, float radius)
{
    const int reach = int(radius);
    // Clipped to the picture; a place beyond its upper or left edge may leave an empty range,
    // which counts as not behind.
    const glm::ivec2 low = glm::max(place - reach, 0), high = glm::min(place + reach, int(Width) - 1);
    for (int y = low.y; y <= high.y; ++y)
    {
        for (int x = low.x; x <= high.x; ++x)
        {
            const Dot& other = dots[size_t(y) * Width + size_t(x)];
            if (other.Piece != dot.Piece && other.Depth < dot.Depth - depth &&
                glm::distance(glm::vec2(x, y), glm::vec2(place)) <= radius)
            {
                return true;
            }
        }
    }
    return false;
}

glm::vec3 GetColour(const Dots& dots, const glm::ivec2& place, const Ground& ground)
{
    constexpr glm::vec3 ink(0.11f, 0.07f, 0.05f), sunny(1.28f, 1.20f, 1.07f), shady(0.82f, 0.80f, 0.86f);
    const Dot& dot = dots[size_t(place.y) * Width + size_t(place.x)];
    // The line is drawn on the dot that lies behind: 3 dots wide on the ground around the figure,
    // but just the direct neighbours, 1.6 dots, where pieces overlap.
    if (IsBehind(dots, dot, 0.05f, place, (dot.Piece ? 0.8f : 1.5f) * Fineness))
    {
        return ink;
    }
    const float far = std::min(glm::distance(glm::vec2(place) / float(Width), {0.4f, 0.34f}) / 0.85f, 1.0f);
    const glm::vec3 colour =
        dot.Piece ? dot.Colour * glm::mix(sunny, shady, far) : glm::mix(ground.Light, ground.Dark, far);
    // Looks 4 dots up and to the left, so shadows fall to the lower right, on the ground as well.
    const bool isShaded = IsBehind(dots, dot, 0.1f, place - 2 * int(Fineness), Fineness);
    return glm::min(colour * (isShaded ? 0.75f : 1.0f), 1.0f);
}

PracticeImage Paint(const std::vector<Motif>& motifs, const Ground& ground)
{
    Dots dots(Width * Width);
    for (const Motif& motif : motifs)
    {
        for (const Lump& piece : motif.Piece.Lumps)
        {
            Tracer(motif, piece, dots).Trace({0, 0}, Width, Nearest);
        }
    }
    PracticeImage picture(Size, Size);
    for (uint32_t i = 0; i < dots.size(); ++i)
    {
        const uint32_t x = i % Width, y = i / Width;
        // Four dots add a quarter each, which smooths the edges and brings alpha to 1.
        picture.At(x / Fineness, y / Fineness) +=
            glm::vec4(GetColour(dots, {x, y}, ground), 1) / float(Fineness * Fineness);
    }
    return picture;
}
}

void WritePortrait(const std::filesystem::path& file, const std::vector<Motif>& motifs, const Ground& ground)
{
    WriteContent(file, MakeDdsFile(Paint(motifs, ground), DdsFormat::A8R8G8B8, false, 1));
}
