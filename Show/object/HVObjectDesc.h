#pragma once

#include "records/AvatarParts.h"

#include <cstring>
#include <string_view>

// A text of fixed length, filled up with zeros.
template <size_t Size>
struct FixedText
{
    std::array<char, Size> Characters{};

    // A longer one is cut so that a zero always ends it.
    FixedText& operator=(std::string_view text)
    {
        Characters = {};
        text.copy(Characters.data(), Size - 1);
        return *this;
    }
    std::string_view Get() const { return {Characters.data(), strnlen(Characters.data(), Size)}; }
};

// What a display object looks like. Two with the same bytes look alike, so all that is not used stays zero.
struct HVObjectDesc
{
    static constexpr uint32_t NormalModel = 6, MountModel = 7;

    // 1 to 4: an avatar of parts, with a sub-kind from 1 to 4. Otherwise one of the models above, from ModelFile. A
    // normal model without a file is made of the parts alone: clothes that nobody wears.
    uint32_t Kind = 0;
    uint32_t SubKind = 0;
    uint32_t ObjectClass = 0; // as whoever made it counts
    FixedText<64> ModelFile;

    AvatarParts Parts;
    AvatarPartLook& operator[](AvatarPart part) { return Parts[part]; }
    const AvatarPartLook& operator[](AvatarPart part) const { return Parts[part]; }

    FixedText<64> MountFile; // empty: on foot
    uint32_t Unused = 0;
    uint32_t SeatBone = 0; // of the mount
    uint32_t MountConfigValue = 0;
    std::array<float, 3> SeatOffset{};

    float NameHeight = 0;   // of the texts above it
    float BodyHeight = 0;   // where effects meet it
    float HeightOffset = 0; // above the ground

    bool IsClothes() const { return Kind == NormalModel && ModelFile.Get().empty() && Parts != AvatarParts(); }

    bool operator==(const HVObjectDesc& other) const { return std::memcmp(this, &other, sizeof(*this)) == 0; }
};
static_assert(sizeof(HVObjectDesc) == 220);
