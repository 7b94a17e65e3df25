#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// What the parts of an avatar are, in the order of records, tables and descriptions.
enum class AvatarPart
{
    Body,
    Head,
    Gloves,
    Boots,
    Top, // hair or a hat
    Shoulder,
    Neck,
    Back,
    LeftHold,
    RightHold,
    Shield
};

// Which one of each it is. Id 0 of what can be missing: it is.
struct AvatarPartLook
{
    void Pass(auto& fields) { fields(Id, Level); }
    bool operator==(const AvatarPartLook&) const = default;

    uint16_t Id = 0, Level = 0;
};
struct AvatarParts : std::array<AvatarPartLook, 11>
{
    AvatarPartLook& operator[](AvatarPart part) { return (*this)[size_t(part)]; }
    const AvatarPartLook& operator[](AvatarPart part) const { return (*this)[size_t(part)]; }
    using std::array<AvatarPartLook, 11>::operator[];
};
