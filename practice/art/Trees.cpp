/*
 * Paints one texture of bark, dense leaves and two twigs, and builds tree models whose texture
 * coordinates point into those same areas, so areas and painting must change together. A builder
 * first places the clouds of leaves, then adds the trunk, on near trees with branches to the
 * clouds, then a core and loose twigs for each cloud. Its steps draw from one random sequence, so
 * an added or moved draw changes what follows. A wood consists of scaled copies of four far kinds,
 * joined into one mesh with 16-bit indices.
 */
#include "practice/art/Trees.h"

#include "practice/art/Canvas.h"
#include "practice/art/MeshBuilder.h"
#include "practice/land/Angles.h"
#include "practice/land/Random.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace
{
// The texture: bark on the left, then dense leaves, then loose twigs of leaves one above the other.
constexpr TextureArea Bark{{0.01f, 0}, {0.24f, 1}};
constexpr TextureArea BranchBark{{0.10f, 0}, {0.14f, 1}}; // narrow, so that thin branches do not blur into the leaves
constexpr TextureArea DenseLeaves{{0.26f, 0.02f}, {0.46f, 0.98f}};
constexpr TextureArea Twigs[] = {{{0.53f, 0.02f}, {0.97f, 0.48f}}, {{0.53f, 0.52f}, {0.97f, 0.98f}}};

void PaintBark(Canvas& canvas, PracticeRandom& random)
{
    for (int i = 0; i < 900; ++i)
    {
        glm::vec2 middle = random.Within({0.01f, 0}, {0.24f, 1});
        glm::vec3 colour = glm::vec3(0.70f, 0.58f, 0.46f) * random.Between(0.55f, 1.3f);
        canvas.Dab(middle, {random.Between(-0.004f, 0.004f), random.Between(0.02f, 0.07f)}, 0.005f,
                   {colour, 0.8f, 0.5f});
    }
}

void DrawLeaf(Canvas& canvas, const glm::vec2& middle, float angle, float size, float brightness)
{
    glm::vec3 colour = glm::vec3(1.0f, 0.99f, 0.90f) * brightness;
    glm::vec2 along = GetDirection(angle) * size;
    canvas.Dab(middle, along, size * 0.48f, {colour * 0.86f, 1, 0.12f});
    canvas.Dab(middle - 0.2f * along + size * glm::vec2(-0.08f, -0.12f), along * 0.7f, size * 0.26f,
               {colour, 0.8f, 0.7f});
}

void PaintDenseLeaves(Canvas& canvas, PracticeRandom& random)
{
    for (int i = 0; i < 1600; ++i)
    {
        // Later leaves are brighter: the first factor climbs from 0.60 and reaches its cap of 1
        // near i = 1334, so the last leaves differ only by the random one.
        float brightness = std::min(0.60f + 0.0003f * float(i), 1.0f) * random.Between(0.82f, 1);
        glm::vec2 middle = random.Within({0.27f, 0}, {0.455f, 1});
        DrawLeaf(canvas, middle, random.Between(0, TwoPi), 0.018f, brightness);
    }
}

// Leaves that point outwards, the lower ones first.
void PaintTwig(Canvas& canvas, const TextureArea& area, PracticeRandom& random)
{
    constexpr int leaves = 150;
    glm::vec2 middle = area.At(0.5f, 0.5f);
    for (int i = 0; i < leaves; ++i)
    {
        float angle = random.Between(0, TwoPi);
        // The square root spreads the leaves evenly over the disc instead of crowding its middle.
        // The sine cuts five lobes: the reach swings between 0.6 and 1 times 0.168, and the area's
        // own y turns the lobes, so the two twigs differ.
        float distance =
            0.168f * std::sqrt(random.Between(0, 1)) * (0.8f + 0.2f * std::sin(angle * 5 + area.Low.y * 9));
        float brightness = (0.74f + 0.26f * float(i) / leaves) * random.Between(0.88f, 1);
        DrawLeaf(canvas, middle + GetDirection(angle) * distance, angle + random.Between(-0.9f, 0.9f), 0.027f,
                 brightness);
    }
}
}

PracticeImage PaintTreeTexture()
{
    Canvas canvas({1, 1}, 512, {0.8f, 0.8f, 0.72f, 0});
    PracticeRandom random(100);
    canvas.ForEachPixel(
        [](const glm::vec2& position, glm::vec4& pixel)
        {
            // Bark and dense leaves get an opaque ground before they are painted. The twigs, from
            // x = 0.53 on, keep the canvas's own fill, whose last value is 0, so that alpha
            // testing can cut around their leaves.
            if (position.x < 0.48f)
            {
                pixel = position.x < 0.25f ? glm::vec4(0.44f, 0.36f, 0.29f, 1) : glm::vec4(0.4f, 0.4f, 0.36f, 1);
            }
        });
    PaintBark(canvas, random);
    PaintDenseLeaves(canvas, random);
    for (const TextureArea& twig : Twigs)
    {
        PaintTwig(canvas, twig, random);
    }
    return canvas.GetPicture();
}

namespace
{
struct Cloud
{
    glm::vec3 Middle;
    float Radius;
};

class TreeBuilder
{
public:
    explicit TreeBuilder(const TreeShape& shape)
        : Shape(shape), Random(shape.Seed), Mesh(TreeTexture, PracticeMesh::Blend::AlphaTest, PracticeMesh::Cull::None)
    {
        PlaceClouds();
    }

    // Appends to Mesh without clearing it, so a builder serves for one tree.
    PracticeMesh Build()
    {
        if (Shape.TrunkRadius > 0)
        {
            AddTrunk();
        }
        for (const Cloud& cloud : Clouds)
        {
            AddCore(cloud);
            AddTwigs(cloud);
        }
        return Mesh.Get();
    }

private:
    // One on top, the others spread evenly over the crown.
    void PlaceClouds()
    {
        glm::vec3 middle(0, Shape.Height, 0);
        for (int i = 0; i < Shape.Clouds; ++i)
        {
            // Equal steps in height give equal shares of a sphere's surface. With 4 clouds the
            // heights are 0.78, 0.34, -0.09 and -0.53, so none hangs at the very bottom. The turn
            // of 2.4 radians, close to the golden angle, keeps neighbours from lining up.
            float share = (float(i) + 0.5f) / float(Shape.Clouds), height = 1 - 1.75f * share;
            float across = std::sqrt(std::max(1 - height * height, 0.0f));
            glm::vec2 direction = GetDirection(float(i) * 2.4f + Scatter(0.3f));
            glm::vec3 place(direction.x * across, height, direction.y * across);
            float size = (Shape.Crown.x + Shape.Crown.y + Shape.Crown.z) / 3;
            Clouds.push_back({middle + place * Shape.Crown * 0.62f, size * (0.50f + Scatter(0.08f))});
        }
    }

    void AddTrunk()
    {
        if (Shape.IsFar)
        {
            // A straight, tapering tube without branches. It draws no random numbers, so a near
            // tree of otherwise equal shape has the same clouds but other twigs.
            const std::array joints = {MeshBuilder::Joint{{0, -0.6f, 0}, Shape.TrunkRadius * 1.3f, {}},
                                       MeshBuilder::Joint{{0, Shape.Height, 0}, Shape.TrunkRadius * 0.8f, {}}};
            return Mesh.AddTube(joints, 5, Bark, 1.6f);
        }
        glm::vec3 bend(Scatter(0.4f), 0, Scatter(0.4f));
        std::vector<MeshBuilder::Joint> joints;
        for (int i = 0; i <= 5; ++i)
        {
            float share = float(i) / 5;
            // The sine is 0 at the foot, which therefore stays in place, peaks at a share of about
            // 0.6 and falls to 0.52 at the top, so the trunk bows out and comes partly back.
            glm::vec3 position =
                bend * std::sin(share * 2.6f) * 0.4f + glm::vec3(0, glm::mix(-0.45f, Shape.Height, share), 0);
            // The exponential flares the foot: the factor is 1.7 at share 0, 1.05 at 0.2 and 0.40
            // at the top.
            float radius = Shape.TrunkRadius * (1.0f - 0.6f * share + 0.7f * std::exp(-7 * share));
            joints.push_back({position, radius, {glm::vec3(1), 0.75f - 0.4f * share, 0.9f - 0.8f * share}});
        }
        Mesh.AddTube(joints, 8, Bark, 1.6f);
        for (const Cloud& cloud : Clouds)
        {
            AddBranch(joints[3].Position, cloud.Middle);
        }
    }

    void AddBranch(const glm::vec3& fork, const glm::vec3& tip)
    {
        constexpr MeshBuilder::Paint shaded{glm::vec3(1), 0.4f, 0.15f};
        glm::vec3 middle = glm::mix(fork, tip, 0.5f) + glm::vec3(0, -0.15f, 0);
        std::array joints = {MeshBuilder::Joint{fork, Shape.TrunkRadius * 0.45f, shaded},
                             MeshBuilder::Joint{middle, Shape.TrunkRadius * 0.28f, shaded},
                             MeshBuilder::Joint{tip, Shape.TrunkRadius * 0.15f, shaded}};
        Mesh.AddTube(joints, 5, BranchBark, 1.6f);
    }

    // Light on leaves at that place: the crown hides the sky from its own lower and inner parts.
    glm::vec3 Shade(const Cloud& cloud, const glm::vec3& position, float brightness)
    {
        // Counted in half sizes of the crown: 0 at its middle, length 1 on its surface. At the
        // middle outside is 0, which leaves the paint its lowest values, 0.62 and 0.45. The
        // position must differ from the cloud's middle, or the direction below has no length to
        // normalise.
        glm::vec3 inCrown = (position - glm::vec3(0, Shape.Height, 0)) / Shape.Crown;
        glm::vec3 normal =
            glm::normalize(glm::normalize(position - cloud.Middle) + 0.6f * inCrown + glm::vec3(0, 0.25f, 0));
        float height = glm::smoothstep(-1.0f, 0.9f, inCrown.y);
        float outside = glm::smoothstep(0.2f, 0.95f, glm::length(inCrown));
        MeshBuilder::Paint paint{Shape.Leaves * brightness, 0.62f + 0.38f * height * outside, 0.45f + 0.55f * outside};
        // What the sun does not reach looks a little bluer, what it shines through warmer.
        return Illuminate(paint, normal) *
               glm::mix(glm::vec3(1.10f, 1.18f, 1.25f), glm::vec3(1.36f, 1.32f, 1.20f), height);
    }

    // Dense leaves inside, so that no sky shows through.
    void AddCore(const Cloud& cloud)
    {
        constexpr uint32_t rings = 5, sides = 8;
        // Indices are 16 bits wide, which bounds the vertices of one mesh. A core takes 6 * 9 = 54
        // of them, as the last column repeats the places of the first.
        uint16_t first = uint16_t(Mesh.Get().Positions.size());
        for (uint32_t i = 0; i < (rings + 1) * (sides + 1); ++i)
        {
            // i = 17 is row 1, column 8: down 0.2, around 1. The texture's x alternates between 0
            // and 1 by column, which mirrors the leaves from side to side; as the number of sides
            // is even, column 8 gets 0 like column 0, and the seam matches.
            float down = float(i / (sides + 1)) / rings, around = float(i % (sides + 1)) / sides;
            glm::vec2 profile = GetDirection(down * TwoPi / 2), side = GetDirection(around * TwoPi);
            glm::vec3 out(side.x * profile.y, profile.x, side.y * profile.y);
            glm::vec3 position = cloud.Middle + out * cloud.Radius * 0.80f;
            Mesh.Add({position, DenseLeaves.At(float(i % (sides + 1) % 2), down), Shade(cloud, position, 0.78f)});
        }
        Mesh.AddSheet(first, rings, sides);
    }

    void AddTwigs(const Cloud& cloud)
    {
        const int twigs = Shape.IsFar ? 7 : 20;
        for (int i = 0; i < twigs; ++i)
        {
            // For 20 twigs the heights run from 0.96 to -0.46, which leaves the underside of the
            // cloud to the core. They stay between -1 and 1, so the root is real.
            float height = 1 - 1.5f * (float(i) + 0.5f) / float(twigs), across = std::sqrt(1 - height * height);
            glm::vec2 direction = GetDirection(float(i) * 2.4f + Scatter(0.4f));
            glm::vec3 out(direction.x * across, height, direction.y * across);
            AddTwig(cloud, out, Twigs[i % 2]);
        }
    }

    // Hollow, so that it is not a mere line from any side.
    void AddTwig(const Cloud& cloud, const glm::vec3& out, const TextureArea& area)
    {
        glm::vec3 tilted = glm::normalize(out + glm::vec3(Scatter(0.5f), Scatter(0.5f), Scatter(0.5f)));
        glm::vec3 right = glm::normalize(glm::cross(tilted, glm::vec3(Scatter(1), 1, Scatter(1))));
        glm::vec3 up = glm::cross(right, tilted);
        glm::vec3 middle = cloud.Middle + out * cloud.Radius * 0.86f;
        float size = cloud.Radius * Random.Between(0.62f, 0.8f), brightness = Random.Between(0.88f, 1.05f);
        auto add = [&](float x, float y, float height)
        {
            glm::vec3 position = middle + size * (right * x + up * y + tilted * height);
            return Mesh.Add({position, area.At(0.5f + 0.5f * x, 0.5f - 0.5f * y), Shade(cloud, position, brightness)});
        };
        // The middle is set back by 0.2 and the corners forward by 0.3, a shallow pyramid open to
        // the outside. The triangles count on consecutive indices: the corners are base + 1 to
        // base + 4, and the last triangle closes with base + 1.
        uint16_t base = add(0, 0, -0.2f);
        constexpr glm::vec2 corners[] = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}};
        for (const glm::vec2& corner : corners)
        {
            add(corner.x, corner.y, 0.3f);
        }
        for (uint16_t i = 0; i < 4; ++i)
        {
            Mesh.AddTriangle(base, uint16_t(base + 1 + i), uint16_t(base + 1 + (i + 1) % 4));
        }
    }

    float Scatter(float reach) { return Random.Between(-reach, reach); }

    TreeShape Shape;
    PracticeRandom Random;
    MeshBuilder Mesh;
    std::vector<Cloud> Clouds;
};
}

PracticeMesh BuildTree(const TreeShape& shape)
{
    return TreeBuilder(shape).Build();
}

PracticeMesh BuildWood(std::span<const glm::vec3> feet, uint32_t seed)
{
    constexpr glm::vec3 green(0.56f, 0.70f, 0.34f), yellowGreen(0.66f, 0.74f, 0.36f), dark(0.44f, 0.60f, 0.34f);
    const std::array kinds = {
        BuildTree({3.6f, 0.24f, {2.3f, 1.6f, 2.3f}, 4, green, 31, true}),
        BuildTree({3.4f, 0.20f, {1.7f, 2.1f, 1.7f}, 3, yellowGreen, 32, true}),
        BuildTree({3.9f, 0.22f, {1.5f, 2.8f, 1.5f}, 4, dark, 33, true}),
        BuildTree({0.5f, 0, {0.9f, 0.8f, 0.9f}, 4, green, 34, true}),
    };
    PracticeRandom random(seed);
    // Copied for its texture and drawing settings; only the geometry is emptied.
    PracticeMesh wood = kinds[0];
    wood.Positions.clear();
    wood.TextureCoordinates.clear();
    wood.Colours.clear();
    wood.Indices.clear();
    for (const glm::vec3& foot : feet)
    {
        const PracticeMesh& tree = kinds[random.Next() % kinds.size()];
        // The indices of this copy are shifted by the vertices before it and must still fit 16
        // bits. A far tree of four clouds adds 4 * (54 + 7 * 5) = 356 vertices besides its trunk,
        // which limits how many feet one wood can take.
        const auto first = uint16_t(wood.Positions.size());
        const float size = random.Between(1.2f, 2.0f);
        std::ranges::transform(tree.Positions, std::back_inserter(wood.Positions),
                               [&](const glm::vec3& position) { return foot + size * position; });
        std::ranges::transform(tree.Indices, std::back_inserter(wood.Indices),
                               [=](uint16_t index) { return uint16_t(first + index); });
        wood.TextureCoordinates.insert(wood.TextureCoordinates.end(), tree.TextureCoordinates.begin(),
                                       tree.TextureCoordinates.end());
        wood.Colours.insert(wood.Colours.end(), tree.Colours.begin(), tree.Colours.end());
    }
    return wood;
}
