#pragma once

#include <array>
#include <cstdint>

// As records number them. There are others, which nothing shows.
enum class ShortcutKind : uint8_t
{
    None = 0,
    Thing = 1, // any of that id in the bags
    Skill = 2
};

// Something that the player has put where he reaches it quickly. It only names it: what there is of it now, the bags
// and skills say each time.
struct Shortcut
{
    // 0 when he has none, or no longer; 1 for a skill.
    uint32_t GetCount() const;
    // How much is left until he can use it again: from 1, which is all, to 0.
    float GetCoolDown() const;
    // Whoever refuses it says why. Without a target, a skill for an area meets the ground below the pointer, or the
    // player himself while that is on a window: also when he has clicked the shortcut.
    void Use() const;

    bool operator==(const Shortcut&) const = default;

    ShortcutKind Kind = ShortcutKind::None;
    uint32_t Id = 0;
};

// The two groups of the bar. Only the second one is shown.
using ShortcutGroups = std::array<std::array<Shortcut, 12>, 2>;
