#pragma once

#include "records/Fields.h"

enum class ShortcutKind : uint8_t
{
    None = 0,
    Thing = 1, // any of that id in the bags
    Skill = 2
};

// Something that the player has put where he reaches it quickly.
struct Shortcut
{
    void Pass(auto& fields)
    {
        fields(As::Between(Kind, 0, 2), Unused{3}, Id);
        if (Kind != ShortcutKind::Thing && Kind != ShortcutKind::Skill)
        {
            *this = {}; // there are other kinds, which nothing shows
        }
    }
    bool operator==(const Shortcut&) const = default;

    ShortcutKind Kind = ShortcutKind::None;
    uint32_t Id = 0;
};

// The two groups of the bar. Only the second one is shown.
using ShortcutGroups = std::array<std::array<Shortcut, 12>, 2>;

// What lies on the bar. The server keeps it: both send it as a whole.
struct ShortcutNotice
{
    static constexpr uint16_t Identifier = 29500;
    void Pass(auto& fields) { fields(Groups); }

    ShortcutGroups Groups{};
};
