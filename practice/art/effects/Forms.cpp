/*
 * Builds the small meshes that effects put their pictures on, each in its own coordinates of about
 * unit size, and finds them by name. Nearly every form comes from one grid builder, to which it
 * gives a function that turns a share of the sheet into a point. The shard writes its corners and
 * indices itself, because its sides are shaded one by one. MakeForm looks for the name in the
 * table and builds a new form on each call.
 */
#include "practice/art/effects/Forms.h"

#include "practice/land/Angles.h"

#include <stdexcept>
#include <string>

namespace
{
// Adds a sheet of rows and columns, whose points `place` gives: how far to the right and down, from 0 to 1.
template <typename Place>
void AddSheet(EffectForm& form, int columns, int rows, Place place)
{
    // Indices count from the corners that are already there, so that MakeTail can add a second
    // sheet to the same form.
    const size_t first = form.Corners.size();
    for (int i = 0; i < (columns + 1) * (rows + 1); ++i)
    {
        const glm::vec2 share(float(i % (columns + 1)) / float(columns), float(i / (columns + 1)) / float(rows));
        form.Corners.push_back({place(share.x, share.y), share});
    }
    for (int i = 0; i < columns * rows; ++i)
    {
        // A row has one corner more than it has cells. On a sheet of 2 by 5, cell 3 has its upper
        // left corner at 3 / 2 * 3 + 3 % 2 = 4 and the one below at 4 + 2 + 1 = 7.
        const size_t upper = first + size_t(i / columns * (columns + 1) + i % columns),
                     lower = upper + size_t(columns) + 1;
        // Two triangles that share a diagonal and run the same way round.
        for (size_t index : {upper, upper + 1, lower, upper + 1, lower + 1, lower})
        {
            form.Indices.push_back(uint16_t(index));
        }
    }
}

template <typename Place>
EffectForm MakeSheet(int columns, int rows, Place place, EffectForm::Facing faces = EffectForm::Fixed)
{
    EffectForm form{faces, {}, {}};
    AddSheet(form, columns, rows, place);
    return form;
}

EffectForm MakeCard()
{
    return MakeSheet(
        1, 1, [](float right, float down) { return glm::vec3(right - 0.5f, 0.5f - down, 0); }, EffectForm::Viewer);
}

EffectForm MakePost()
{
    return MakeSheet(
        1, 1, [](float right, float down) { return glm::vec3(right - 0.5f, 1 - down, 0); }, EffectForm::ViewerUpright);
}

EffectForm MakeDisc()
{
    return MakeSheet(1, 1, [](float right, float down) { return glm::vec3(right - 0.5f, 0, 0.5f - down); });
}

EffectForm MakeBand()
{
    return MakeSheet(24, 1,
                     [](float right, float down)
                     {
                         // The last of the 25 columns of corners closes the circle on the first,
                         // but has its own texture coordinate of 1 instead of 0.
                         const glm::vec2 out = GetDirection(right * TwoPi) * 0.5f;
                         return glm::vec3(out.x, 1 - down, out.y);
                     });
}

EffectForm MakeLeaf()
{
    return MakeSheet(2, 5,
                     [](float right, float down)
                     {
                         // The middle of the top edge ends 0.55 forward, its sides 0.25 * 0.8 =
                         // 0.2 less, so the leaf bends along and across.
                         const float height = 1 - down, side = right - 0.5f;
                         return glm::vec3(side, std::sin(height * 1.3f) * 0.9f,
                                          height * height * 0.55f - side * side * 0.8f);
                     });
}

EffectForm MakeTail()
{
    // Two sheets cross along the Z axis, one upright and one level, so that the tail shows from
    // the side and from above. Both run from -0.15 to 0.85.
    EffectForm tail =
        MakeSheet(1, 1, [](float right, float down) { return glm::vec3(0, (0.5f - down) * 0.4f, right - 0.15f); });
    AddSheet(tail, 1, 1, [](float right, float down) { return glm::vec3((0.5f - down) * 0.4f, 0, right - 0.15f); });
    return tail;
}

EffectForm MakeShard()
{
    constexpr int sides = 5;
    constexpr float girdle = 0.62f, radius = 0.20f;
    EffectForm form;
    for (int side = 0; side < sides; ++side)
    {
        const glm::vec2 from = GetDirection(float(side) * TwoPi / sides) * radius,
                        to = GetDirection(float(side + 1) * TwoPi / sides) * radius;
        const float shade = 0.80f + 0.10f * (from + to).x / radius;
        const size_t first = form.Corners.size();
        // Neighbouring sides repeat their common corners, since each side has its own shade.
        form.Corners.insert(form.Corners.end(), {{{from.x * 0.7f, 0, from.y * 0.7f}, {0, 1}, shade},
                                                 {{to.x * 0.7f, 0, to.y * 0.7f}, {1, 1}, shade},
                                                 {{from.x, girdle, from.y}, {0, 0.4f}, shade},
                                                 {{to.x, girdle, to.y}, {1, 0.4f}, shade},
                                                 {{0, 1, 0}, {0.5f, 0}, shade}});
        // Two triangles from the foot to the girdle and one from there to the tip.
        for (size_t index : {0, 1, 2, 1, 3, 2, 2, 3, 4})
        {
            form.Indices.push_back(uint16_t(first + index));
        }
    }
    return form;
}

constexpr struct
{
    std::string_view Name;
    EffectForm (*Make)();
} Forms[] = {{"Card", MakeCard}, {"Post", MakePost}, {"Disc", MakeDisc},  {"Band", MakeBand},
             {"Leaf", MakeLeaf}, {"Tail", MakeTail}, {"Shard", MakeShard}};
}

EffectForm MakeForm(std::string_view name)
{
    for (const auto& form : Forms)
    {
        if (form.Name == name)
        {
            return form.Make();
        }
    }
    throw std::runtime_error("no form " + std::string(name));
}
