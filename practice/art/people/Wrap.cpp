/*
 * Turns sculpts, which are known only by their distance function, into meshes with bone weights
 * and painted textures. A Sheet gives each net a rectangle in the texture and a ray for each place
 * on it; Land follows the ray inwards to the surface. MakeMesh does this for the knots of a net
 * and PaintTexture for its texels. Both lay out the sheets through MakeSheets, which gives the
 * same result for the same part, and so texture coordinates meet the right texels. Dye counts
 * through the vertices in the order in which MakeMesh adds them, so the two must change together.
 */
#include "practice/art/people/Wrap.h"

#include "practice/art/Light.h"
#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <cmath>
#include <glm/geometric.hpp>

Holds HangOnChain(std::vector<ChainLink> links, float soft)
{
    // Each link takes its share from all before it, so the shares keep a sum of 1: right at a
    // link's place it has half, and the earlier ones split the other half. There must be at least
    // one link, neighbours need different places to give a direction, and `soft` must be above 0.
    return [links = std::move(links), soft](const glm::vec3& point)
    {
        std::vector<Hold> holds{{links[0].Bone, 1}};
        for (size_t i = 1; i < links.size(); ++i)
        {
            glm::vec3 way = glm::normalize(links[i].From - links[i - 1].From);
            float share = glm::smoothstep(-soft, soft, glm::dot(point - links[i].From, way));
            for (Hold& hold : holds)
            {
                hold.Share *= 1 - share;
            }
            holds.push_back({links[i].Bone, share});
        }
        return holds;
    };
}

Holds HangFrom(uint32_t bone)
{
    return [bone](const glm::vec3&) { return std::vector<Hold>{{bone, 1}}; };
}

Net CoverLying(const glm::vec3& start, const glm::vec3& end, float radius, uint32_t rows, uint32_t columns,
               const Holds& holds, float detail)
{
    // Filled by position, so the order must stay that of the fields of Net. The front points up,
    // hence the line must not be vertical.
    return {start, end, radius, rows, columns, holds, false, false, {0, 1, 0}, detail};
}

namespace
{
constexpr float QuarterTurn = TwoPi / 4;

// Where a net's texture lies, in texels, and how the net runs there.
struct Sheet
{
    // Only a reference: the part must outlive its sheets.
    const Lump& Source;
    glm::vec3 Along, Front, Side;
    float StartCap, EndCap, Length;
    glm::ivec2 Low{0}, Size{0};

    explicit Sheet(const Lump& lump) : Source(lump)
    {
        const Net& wrap = lump.Cover;
        Along = glm::normalize(wrap.End - wrap.Start);
        // Front is made square to the line. That needs a start apart from the end, and a front
        // that is not parallel to the line.
        Front = glm::normalize(wrap.Front - Along * glm::dot(wrap.Front, Along));
        Side = glm::cross(Along, Front);
        // The length of a quarter circle, so that rows on the caps are spaced like those between
        // them. A radius of 0.1 adds 0.157 at each closed end.
        StartCap = wrap.OpenStart ? 0 : wrap.Radius * QuarterTurn;
        EndCap = wrap.OpenEnd ? 0 : wrap.Radius * QuarterTurn;
        Length = StartCap + glm::distance(wrap.Start, wrap.End) + EndCap;
    }

    struct Ray
    {
        glm::vec3 From, Out;
    };
    // `across` goes once around from 0 to 1, the front is at a half.
    Ray GetRay(float across, float down) const
    {
        float turn = across - 0.5f;
        // Spreads the middle and squeezes the back, while the seam at -0.5 and 0.5 stays. With a
        // FrontDetail of 0.9, 0.6 across turns by only 0.016 instead of 0.1. From 1 on the turn
        // would stop or run backwards in front.
        turn -= Source.Cover.FrontDetail * std::sin(turn * TwoPi) / TwoPi;
        glm::vec2 direction = GetDirection(turn * TwoPi);
        glm::vec3 around = Front * direction.x + Side * direction.y;
        float place = down * Length, tilt = 0;
        // On a cap the rays fan out from the end of the line: at 0 down they point straight back
        // along it, halfway over the cap by 45 degrees, and at its edge sideways. An open end has
        // a cap of 0 and doesn't get here as long as `down` stays from 0 to 1, so nothing is
        // divided by 0.
        if (place < StartCap)
        {
            tilt = (place / StartCap - 1) * QuarterTurn;
            place = StartCap;
        }
        else if (place > Length - EndCap)
        {
            tilt = (place - (Length - EndCap)) / EndCap * QuarterTurn;
            place = Length - EndCap;
        }
        return {Source.Cover.Start + Along * (place - StartCap), around * std::cos(tilt) + Along * std::sin(tilt)};
    }
};

// From outside onto the surface; where there is none, the line itself.
glm::vec3 Land(const Lump& lump, const Sheet::Ray& ray)
{
    // The sculpt must lie within three radii of the line along each ray: a start inside it ends
    // the search at once, out there. Coming from outside finds the outermost surface where several
    // lie behind each other.
    float place = lump.Cover.Radius * 3;
    for (int step = 0; step < 60 && place > 0; ++step)
    {
        float distance = lump.Body.GetDistance(ray.From + ray.Out * place);
        if (distance < 0.0008f)
        {
            break;
        }
        // Less than the whole distance, so that a somewhat inexact one does not carry the point
        // through the surface.
        place -= distance * 0.85f;
    }
    return ray.From + ray.Out * std::max(place, 0.0f);
}

struct Surface
{
    glm::vec3 Normal;
    float Edge; // above 0 where it bulges, below where it is hollow
};

// How the distance changes around the point, towards the corners of a tetrahedron.
template <typename Body>
Surface Feel(const Body& body, const glm::vec3& point, float step, float here)
{
    constexpr float third = 0.577f;
    constexpr glm::vec3 corners[] = {
        {third, -third, -third}, {-third, -third, third}, {-third, third, -third}, {third, third, third}};
    // The tiny start keeps the normal defined, pointing up, when all four distances are equal.
    glm::vec3 slope(0, 1e-6f, 0);
    float sum = 0;
    for (const glm::vec3& corner : corners)
    {
        float distance = body.GetDistance(point + corner * step);
        slope += corner * distance;
        sum += distance - here;
    }
    // The corners cancel out on a flat surface, which gives an edge of 0. On a ball it is about
    // twice the step divided by the radius: 0.16 for a step of 0.008 and a radius of 0.1.
    return {glm::normalize(slope), sum * 1.5f / step};
}

// Where two tones meet, the texel has a share of each.
Tone MixTones(const Sculpt::Spot& spot, const glm::vec3& point, const glm::vec3& fine, const glm::vec3& normal,
              float texel)
{
    // The helper axis changes where the normal is nearly vertical, as the cross product would
    // vanish there.
    const glm::vec3 right =
        glm::normalize(glm::cross(normal, std::abs(normal.y) < 0.9f ? glm::vec3(0, 1, 0) : glm::vec3(1, 0, 0)));
    const glm::vec3 up = glm::cross(right, normal);
    auto get = [&](float x, float y) { return spot.GetTone(point + (right * x + up * y) * texel, fine); };
    // Two opposite samples decide whether the other two are needed at all. The four are turned
    // against the texel's sides, so that upright and level borders get steps in between.
    const Tone first = get(-0.25f, -0.4f), last = get(0.25f, 0.4f);
    if (first == last)
    {
        return first; // as nearly everywhere
    }
    // Starts from zero since quarters are added up; a field of Tone that is left out below would
    // be lost along borders.
    Tone mixed{glm::vec3(0), 0, 0, 0, 0};
    for (const Tone& part : {first, get(0.4f, -0.25f), get(-0.4f, 0.25f), last})
    {
        mixed.Colour += part.Colour * 0.25f;
        mixed.Gloss += part.Gloss * 0.25f;
        mixed.Grain += part.Grain * 0.25f;
        mixed.Glow += part.Glow * 0.25f;
        mixed.Flesh += part.Flesh * 0.25f;
    }
    return mixed;
}
}

glm::vec3 PaintPoint(const Sculpt& body, Sculpt::Spot& spot, const glm::vec3& point, const glm::vec2& strokes,
                     float texel, uint32_t seed)
{
    static const glm::vec3 toLight = glm::normalize(glm::vec3(-0.35f, 0.80f, -0.55f));
    static const glm::vec3 toGlance = glm::normalize(toLight + glm::vec3(0, 0.25f, -1));
    // The spot has to be moved before it is asked for distances or tones around this point.
    spot.MoveTo(point);
    const float here = spot.GetDistance(point);
    Surface fine = Feel(spot, point, 0.008f, here), broad = Feel(spot, point, Sculpt::Spot::Reach, here);
    glm::vec3 normal = glm::normalize(fine.Normal + broad.Normal * 0.6f);
    const Tone tone = MixTones(spot, point, fine.Normal, normal, texel);

    float open = 1;
    for (float step : {0.03f, 0.07f, 0.14f})
    {
        // In the open the distance grows as fast as the step and nothing is lost. Where it stays
        // 0, each step takes 0.30, which leaves 0.1; at half the step 0.55 remains.
        open -= std::max(step - body.GetDistance(point + normal * step), 0.0f) * (0.30f / step);
    }
    // In the open, a surface that faces up comes to about 1.1 and one that faces down to 0.16,
    // before edges and strokes.
    float light = 0.30f + 0.24f * normal.y + 0.60f * std::max(glm::dot(normal, toLight), 0.0f);
    light = light * (0.45f + 0.55f * open) + 0.10f * open;
    light += std::clamp(fine.Edge * 0.35f, -0.22f, 0.20f) + std::clamp(broad.Edge * 0.10f, -0.10f, 0.08f);
    // The noise changes faster along the first coordinate than along the second, which draws it
    // out into strokes.
    float stroke = LayeredNoise(strokes * glm::vec2(26, 7), Endless, 2, seed);
    light += stroke * 0.10f * tone.Grain;

    constexpr glm::vec3 cool(0.36f, 0.33f, 0.45f), warm(0.60f, 0.38f, 0.35f), lit(1.14f, 1.08f, 0.95f);
    glm::vec3 shade = glm::mix(cool, warm, tone.Flesh);
    glm::vec3 colour = tone.Colour * glm::mix(shade, lit, std::clamp(light, 0.0f, 1.1f));
    if (tone.Gloss > 0)
    {
        float glance = std::pow(std::max(glm::dot(normal, toGlance), 0.0f), 14.0f);
        float horizon = glm::smoothstep(0.10f, -0.25f, normal.y) * 0.35f; // metal mirrors the dark ground
        colour = colour * (1 - horizon * tone.Gloss) + glm::vec3(1, 0.96f, 0.86f) * glance * tone.Gloss * 0.55f;
    }
    colour = glm::max(glm::mix(colour, tone.Colour, tone.Glow), 0.0f);
    // Dividing by the largest channel, but by no less than 1, makes (1.2, 0.6, 0.3) into (1, 0.5,
    // 0.25).
    return colour / std::max({colour.r, colour.g, colour.b, 1.0f}); // what is too bright keeps its hue
}

namespace
{
// Rows of rectangles, as large as they fit.
void Lay(std::vector<Sheet>& nets, const Part& part)
{
    // The scale is in texels per unit of length and shrinks by 3% until all nets fit. The result
    // depends on nothing but the part, which MakeSheets relies on.
    for (float scale = 1200; scale > 8; scale *= 0.97f)
    {
        int x = 0, y = 0, height = 0;
        bool fits = true;
        for (Sheet& net : nets)
        {
            glm::vec2 size(net.Source.Cover.Radius * TwoPi, net.Length);
            // At least 8 texels each way leave 2 inside the margins, so later divisions by the
            // inner size hold.
            net.Size = glm::max(glm::ivec2(size * scale * net.Source.Cover.Detail), 8);
            if (x + net.Size.x > int(part.Width))
            {
                x = 0;
                y += height;
                height = 0;
            }
            net.Low = {x, y};
            x += net.Size.x;
            height = std::max(height, net.Size.y);
            fits = fits && x <= int(part.Width) && y + height <= int(part.Height);
        }
        if (fits)
        {
            return;
        }
    }
}

constexpr float Margin = 3; // texels around each net, so that neighbours stay out

void PaintNet(const Sheet& net, PracticeImage& texture, uint32_t seed)
{
    glm::vec2 inner = glm::vec2(net.Size) - 2 * Margin;
    float texel = net.Length / inner.y;
    Sculpt::Spot spot(net.Source.Body);
    for (int y = 0; y < net.Size.y; ++y)
    {
        for (int x = 0; x < net.Size.x; ++x)
        {
            glm::vec2 place = (glm::vec2(x, y) + 0.5f - Margin) / inner;
            // In the margin the place leaves the range from 0 to 1. Across it simply runs on
            // around the body, so both sides of the seam get matching colours; down it is clamped
            // and repeats the end row.
            Sheet::Ray ray = net.GetRay(place.x, std::clamp(place.y, 0.0f, 1.0f));
            glm::vec3 point = Land(net.Source, ray);
            glm::vec2 strokes = place * glm::vec2(net.Source.Cover.Radius * TwoPi, net.Length);
            texture.At(uint32_t(net.Low.x + x), uint32_t(net.Low.y + y)) =
                glm::vec4(PaintPoint(net.Source.Body, spot, point, strokes, texel, seed), 1);
        }
    }
}

void AddHolds(PracticeMesh& mesh, std::vector<Hold> holds)
{
    std::ranges::sort(holds, std::greater(), &Hold::Share);
    // Drops the smallest beyond four, or fills up with shares of 0.
    holds.resize(4);
    float sum = 0;
    for (const Hold& hold : holds)
    {
        sum += hold.Share;
    }
    std::array<uint8_t, 4> weights{}, bones{};
    int rest = 255;
    // From the smallest to the largest, which takes what rounding left, so that the sum is exactly
    // 255: shares of 0.6, 0.3 and 0.1 become 154, 76 and 25. The sum of the shares must be above
    // 0.
    for (size_t i = 4; i-- > 0;)
    {
        weights[i] = uint8_t(i == 0 ? rest : int(holds[i].Share / sum * 255));
        bones[i] = uint8_t(holds[i].Bone);
        rest -= weights[i];
    }
    mesh.Weights.push_back(weights);
    mesh.BoneIndices.push_back(bones);
}

struct Knot
{
    glm::vec2 Even; // its place on the sheet, when all are at the same distance
    float Height;   // of the surface there
    glm::vec2 Place = Even;
    float Way = 0.55f; // as a share of that distance; none moves farther
};

float MeasureHeight(const Sheet& sheet, const glm::vec2& place)
{
    const Sheet::Ray ray = sheet.GetRay(place.x, place.y);
    return glm::distance(ray.From, Land(sheet.Source, ray));
}

// When there is a ledge between two neighbours, like a hairline, they move to its edge: without that it would have
// steps.
void MoveToLedge(const Sheet& sheet, Knot* low, Knot* high)
{
    if (low->Height > high->Height)
    {
        std::swap(low, high);
    }
    const float ledge = high->Height - low->Height, middle = (low->Height + high->Height) / 2;
    // For a radius of 0.1 the limit is 0.03, for 0.3 it is 0.051.
    if (ledge < std::max(sheet.Source.Cover.Radius * 0.17f, 0.03f))
    {
        return;
    }
    auto get = [&](float share) { return glm::mix(low->Even, high->Even, share); };
    float before = 0, behind = 1;
    // Halves the stretch seven times, down to 1/128 of the distance between the knots. It searches
    // between the even places, so earlier moves don't shift the result.
    for (int step = 0; step < 7; ++step)
    {
        const float share = (before + behind) / 2;
        (MeasureHeight(sheet, get(share)) < middle ? before : behind) = share;
    }
    // A true ledge still has at least half its height within that last stretch; a slope has spread
    // it out.
    if (MeasureHeight(sheet, get(behind)) - MeasureHeight(sheet, get(before)) < ledge / 2)
    {
        return; // only steep
    }
    // Way holds the shortest move so far, so of several ledges around a knot the nearest wins.
    // With the ledge at 0.7 only the high knot moves, by about 0.3.
    if (before < low->Way)
    {
        low->Way = before;
        low->Place = get(before);
    }
    if (1 - behind < high->Way)
    {
        high->Way = 1 - behind;
        high->Place = get(behind);
    }
}

std::vector<Knot> PlaceKnots(const Sheet& sheet)
{
    const Net& net = sheet.Source.Cover;
    // One knot more than columns: the last lies on the seam again, at the other side of the
    // texture.
    const uint32_t width = net.Columns + 1, count = width * (net.Rows + 1);
    std::vector<Knot> knots;
    for (uint32_t i = 0; i < count; ++i)
    {
        const glm::vec2 place(float(i % width) / float(net.Columns), float(i / width) / float(net.Rows));
        knots.push_back({place, MeasureHeight(sheet, place)});
    }
    // Only after all knots exist, since it needs the heights of later ones and pointers into the
    // vector. Looking right and down meets each pair once.
    for (uint32_t i = 0; i < count; ++i)
    {
        if (i % width < net.Columns)
        {
            MoveToLedge(sheet, &knots[i], &knots[i + 1]);
        }
        if (i + width < count)
        {
            MoveToLedge(sheet, &knots[i], &knots[i + width]);
        }
    }
    return knots;
}

// Two triangles between each four knots; the first knot is that vertex.
void AddFaces(uint32_t first, uint32_t rows, uint32_t columns, PracticeMesh& mesh)
{
    for (uint32_t i = 0; i < rows * columns; ++i)
    {
        // With 14 columns, face 15 is the second of the second row: its upper knot is 16 and its
        // lower one 31.
        const uint32_t upper = first + i / columns * (columns + 1) + i % columns, lower = upper + columns + 1;
        // The shorter diagonal follows ledges like a hairline.
        const std::vector<glm::vec3>& at = mesh.Positions;
        const bool falls = glm::distance(at[upper], at[lower + 1]) < glm::distance(at[upper + 1], at[lower]);
        std::array<uint32_t, 6> corners{upper, upper + 1, lower, upper + 1, lower + 1, lower};
        if (falls)
        {
            corners = {upper, upper + 1, lower + 1, upper, lower + 1, lower};
        }
        mesh.Indices.insert(mesh.Indices.end(), corners.begin(), corners.end());
    }
}

void AddNet(const Part& part, const Sheet& sheet, const Openness& openness, PracticeMesh& mesh)
{
    const Net& net = sheet.Source.Cover;
    glm::vec2 low = glm::vec2(sheet.Low) + Margin, inner = glm::vec2(sheet.Size) - 2 * Margin;
    glm::vec2 texture(part.Width, part.Height);
    auto add = [&](const glm::vec3& point, const glm::vec2& place, float light)
    {
        mesh.Positions.push_back(point);
        mesh.TextureCoordinates.push_back((low + place * inner) / texture);
        mesh.Colours.push_back(PackColour(glm::mix(glm::vec3(0.50f, 0.48f, 0.60f), glm::vec3(1), light)));
        AddHolds(mesh, net.Bones(point));
    };
    uint32_t first = uint32_t(mesh.Positions.size()), rows = net.Rows;
    const std::vector<Knot> knots = PlaceKnots(sheet);
    for (size_t i = 0; i < knots.size(); ++i)
    {
        bool closes = i % (net.Columns + 1) == net.Columns; // its row, where it began
        // The last knot of a row takes the position of the first, even if that was moved, but
        // keeps its own texture place. Otherwise the seam could gape.
        const glm::vec2& start = knots[closes ? i - net.Columns : i].Place;
        glm::vec3 point = Land(sheet.Source, sheet.GetRay(start.x, start.y));
        add(point, knots[i].Place, openness(point, Feel(sheet.Source.Body, point, 0.03f, 0).Normal));
    }
    // Two more rows: the first repeats the rim in a dark colour, so that the dark does not blend
    // into the outside, and the second gathers in one point half a radius inside. Lights below 0
    // go past the shade colour, for red from 0.50 to 0.30 and 0.10.
    if (net.OpenEnd) // a dark hollow, with an edge of its own
    {
        const size_t edge = mesh.Positions.size() - net.Columns - 1;
        for (float deep : {0.0f, 1.0f})
        {
            for (uint32_t column = 0; column <= net.Columns; ++column)
            {
                add(glm::mix(mesh.Positions[edge + column], net.End - sheet.Along * net.Radius * 0.5f, deep),
                    {float(column) / float(net.Columns), 1}, -0.4f - 0.4f * deep);
            }
            ++rows;
        }
    }
    AddFaces(first, rows, net.Columns, mesh);
}

// The right one of a pair: what was added from these on, mirrored.
void AddTwin(size_t firstVertex, size_t firstIndex, uint32_t (*mirror)(uint32_t bone), PracticeMesh& mesh)
{
    // Counted before anything is added, as the loops below make both lists grow.
    const size_t vertices = mesh.Positions.size(), indices = mesh.Indices.size();
    for (size_t i = firstVertex; i < vertices; ++i)
    {
        mesh.Positions.push_back(mesh.Positions[i] * glm::vec3(-1, 1, 1));
        mesh.TextureCoordinates.push_back(mesh.TextureCoordinates[i]);
        mesh.Colours.push_back(mesh.Colours[i]);
        mesh.Weights.push_back(mesh.Weights[i]);
        std::array<uint8_t, 4> bones = mesh.BoneIndices[i];
        std::ranges::transform(bones, bones.begin(), [&](uint8_t bone) { return uint8_t(mirror(bone)); });
        mesh.BoneIndices.push_back(bones);
    }
    // AddFaces writes six indices for each face. With a first vertex of 100 and 250 vertices so
    // far, index 120 becomes 270.
    for (size_t i = firstIndex; i < indices; i += 6)
    {
        for (size_t corner = i + 6; corner-- > i;) // backwards, so that the outside stays outside
        {
            mesh.Indices.push_back(uint16_t(mesh.Indices[corner] + vertices - firstVertex));
        }
    }
}
}

static std::vector<Sheet> MakeSheets(const Part& part)
{
    std::vector<Sheet> sheets(part.Lumps.begin(), part.Lumps.end());
    Lay(sheets, part);
    return sheets;
}

PracticeMesh MakeMesh(const Part& part, const Openness& openness, uint32_t (*mirror)(uint32_t bone))
{
    PracticeMesh mesh;
    mesh.Textures = {part.Name + ".dds"};
    mesh.Subsets = {{.BlendMode = PracticeMesh::Blend::AlphaTest}}; // the mouse highlights it
    for (const Sheet& sheet : MakeSheets(part))
    {
        // Taken before the net is added, so that the twin copies just this lump.
        const size_t firstVertex = mesh.Positions.size(), firstIndex = mesh.Indices.size();
        AddNet(part, sheet, openness, mesh);
        if (sheet.Source.Pair)
        {
            AddTwin(firstVertex, firstIndex, mirror, mesh);
        }
    }
    return mesh;
}

PracticeMesh Dye(PracticeMesh mesh, const Part& part, const glm::vec3& colour)
{
    size_t first = 0;
    for (const Lump& lump : part.Lumps)
    {
        // Has to match what AddNet and AddTwin add: one row of knots more than Rows, two more for
        // an open end, and twice that for a pair. With 14 columns and 8 rows this is 135, 165 with
        // an open end.
        const size_t end =
            first + (lump.Cover.Columns + 1) * (lump.Cover.Rows + (lump.Cover.OpenEnd ? 3 : 1)) * (lump.Pair ? 2 : 1);
        for (; first < end; ++first)
        {
            uint32_t light = mesh.Colours[first];
            auto channel = [&](int place) { return float(light >> place & 0xFF) / 255; };
            // Multiplies the light that is already in the vertex, so the shading stays; dyeing a
            // second time would multiply again.
            mesh.Colours[first] =
                lump.Dyed ? PackColour(glm::vec3(channel(16), channel(8), channel(0)) * colour) : light;
        }
    }
    return mesh;
}

PracticeImage PaintTexture(const Part& part)
{
    PracticeImage texture(part.Width, part.Height, {0.5f, 0.5f, 0.5f, 1});
    uint32_t seed = 0;
    for (const Sheet& sheet : MakeSheets(part))
    {
        // Each net gets a seed of its own, so strokes differ between nets. A twin needs no
        // painting, as it uses the texels of the left side.
        PaintNet(sheet, texture, ++seed);
    }
    return texture;
}
