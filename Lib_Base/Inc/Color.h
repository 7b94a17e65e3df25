#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>

// Red, green, blue and alpha from 0 to 1.
struct ColorRecord
{
    static constexpr ColorRecord FromBytes(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
    {
        return {red / 255.0f, green / 255.0f, blue / 255.0f, alpha / 255.0f};
    }

    // 0xAARRGGBB
    static constexpr ColorRecord FromPacked(uint32_t color)
    {
        return FromBytes(uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color), uint8_t(color >> 24));
    }
    // The same, the fractions dropped.
    constexpr uint32_t Packed() const
    {
        return ToByte(Alpha) << 24 | ToByte(Red) << 16 | ToByte(Green) << 8 | ToByte(Blue);
    }

    bool operator==(const ColorRecord&) const = default;

    float Red = 1;
    float Green = 1;
    float Blue = 1;
    float Alpha = 1;

private:
    // The small addition makes up for what the division by 255 has lost.
    static constexpr uint32_t ToByte(float part) { return uint32_t(part * 255 + 0.01f); }
};

// The colours of quests, notices and tooltips, 0 to 6; white for any other index.
constexpr ColorRecord GetColorRecord(size_t index)
{
    constexpr ColorRecord colors[] = {
        ColorRecord::FromBytes(255, 255, 255), // white
        ColorRecord::FromBytes(55, 110, 245),  // blue
        ColorRecord::FromBytes(0, 255, 0),     // green
        {1, 0.5f, 0, 1},                       // orange
        ColorRecord::FromBytes(250, 230, 35),  // yellow
        ColorRecord::FromBytes(255, 0, 255),   // magenta
        ColorRecord::FromBytes(34, 218, 218),  // cyan
    };
    return index < std::size(colors) ? colors[index] : colors[0];
}

// The colours of names on dropped things as 0xAARRGGBB, 0 to 5; white for any other index.
constexpr uint32_t GetColorByIndex(size_t index)
{
    constexpr uint32_t colors[] = {0xFFFFFFFF, 0xFF376EF5, 0xFF00FF00, 0xFFFF0000, 0xFF8FE623, 0xFF00FFFF};
    return index < std::size(colors) ? colors[index] : colors[0];
}
