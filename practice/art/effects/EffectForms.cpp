/*
 * Makes the small meshes on which effects are drawn, chosen by name. Most are a flat sheet from
 * MakeSheet, bent by a function that turns a share of the picture into a point. The shard is built
 * by hand, because its sides need shades of their own. Card and Post also set how they turn to the
 * viewer, and an unknown name throws.
 */
#include "practice/art/effects/EffectForms.h"

#include "practice/art/Angles.h"

#include <functional>
#include <stdexcept>
#include <string>

namespace
{
// A sheet of rows and columns; `place` gives the point for texture coordinates.
EffectForm MakeSheet(int columns, int rows, const std::function<glm::vec3(float right, float down)>& place)
{
    EffectForm form;
    for (int i = 0; i < (columns + 1) * (rows + 1); ++i)
    {
        // Both shares go from 0 to 1, and down counts from the top. Columns and rows have to be at
        // least 1.
        glm::vec2 share(float(i % (columns + 1)) / float(columns), float(i / (columns + 1)) / float(rows));
        form.Corners.push_back({place(share.x, share.y), share});
    }
    for (int i = 0; i < columns * rows; ++i)
    {
        // A row has one corner more than it has columns. With 2 columns, cell 3 is the second of
        // the second row: its upper left corner is 1 * 3 + 1 = 4, and the one below is 7.
        int upper = i / columns * (columns + 1) + i % columns, lower = upper + columns + 1;
        for (int index : {upper, upper + 1, lower, upper + 1, lower + 1, lower})
        {
            // Indices have 16 bits, so a sheet can't have more than 65536 corners.
            form.Indices.push_back(uint16_t(index));
        }
    }
    return form;
}

EffectForm MakeShard()
{
    constexpr int sides = 5;
    constexpr float girdle = 0.62f, radius = 0.20f;
    EffectForm form;
    for (int side = 0; side < sides; ++side)
    {
        glm::vec2 from = GetDirection(float(side) * TwoPi / sides), to = GetDirection(float(side + 1) * TwoPi / sides);
        float shade = 0.80f + 0.20f * (from + to).x / 2;
        // Taken before the corners are added, since the indices below count from it. The sides
        // share no corners, as shade and coordinates differ from side to side: 25 corners in all.
        auto first = uint16_t(form.Corners.size());
        auto add = [&](const glm::vec2& out, float height, const glm::vec2& coordinates) {
            form.Corners.push_back({{out.x, height, out.y}, coordinates, shade});
        };
        add(from * radius * 0.7f, 0, {0, 1});
        add(to * radius * 0.7f, 0, {1, 1});
        add(from * radius, girdle, {0, 0.4f});
        add(to * radius, girdle, {1, 0.4f});
        add({0, 0}, 1, {0.5f, 0});
        // Two triangles from foot to girdle and one up to the tip. The numbers follow the order of
        // the calls above. The foot stays open.
        for (int index : {0, 1, 2, 1, 3, 2, 2, 3, 4})
        {
            form.Indices.push_back(uint16_t(first + index));
        }
    }
    return form;
}
}

EffectForm MakeEffectForm(std::string_view name)
{
    if (name == "Card")
    {
        EffectForm card =
            MakeSheet(1, 1, [](float right, float down) { return glm::vec3(right - 0.5f, 0.5f - down, 0); });
        card.Faces = EffectForm::Viewer;
        return card;
    }
    if (name == "Post")
    {
        EffectForm post = MakeSheet(1, 1, [](float right, float down) { return glm::vec3(right - 0.5f, 1 - down, 0); });
        post.Faces = EffectForm::ViewerUpright;
        return post;
    }
    if (name == "Disc")
    {
        return MakeSheet(1, 1, [](float right, float down) { return glm::vec3(right - 0.5f, 0, 0.5f - down); });
    }
    if (name == "Band")
    {
        // The first and last columns meet in the same place, but with 0 and 1 as coordinates, so
        // the picture goes around exactly once.
        return MakeSheet(24, 1,
                         [](float right, float down)
                         {
                             glm::vec2 out = GetDirection(right * TwoPi) * 0.5f;
                             return glm::vec3(out.x, 1 - down, out.y);
                         });
    }
    if (name == "Leaf")
    {
        return MakeSheet(2, 5,
                         [](float right, float down)
                         {
                             // Height bends the leaf forwards, up to 0.55 at the tip, and its
                             // sides fall back by 0.2.
                             float height = 1 - down, side = right - 0.5f;
                             return glm::vec3(side, std::sin(height * 1.3f) * 0.9f,
                                              height * height * 0.55f - side * side * 0.8f);
                         });
    }
    if (name == "Tail")
    {
        EffectForm tail =
            MakeSheet(1, 1, [](float right, float down) { return glm::vec3(0, (0.5f - down) * 0.4f, right - 0.15f); });
        const EffectForm level =
            MakeSheet(1, 1, [](float right, float down) { return glm::vec3((0.5f - down) * 0.4f, 0, right - 0.15f); });
        tail.Corners.insert(tail.Corners.end(), level.Corners.begin(), level.Corners.end());
        for (uint16_t index : level.Indices)
        {
            // The upright sheet has 4 corners, so those of the level one start at 4. The two
            // cross, and the tail can be seen from the side and from above.
            tail.Indices.push_back(uint16_t(index + 4));
        }
        return tail;
    }
    if (name == "Shard")
    {
        return MakeShard();
    }
    throw std::runtime_error("no form " + std::string(name));
}
