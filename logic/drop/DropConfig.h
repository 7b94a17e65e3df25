#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <string>
#include <vector>

// How drops are shown. Colours are 0xAARRGGBB.
class DropConfig final : public Singleton<DropConfig>
{
public:
    DropConfig();

    // Effects of whoever drops things, and of things that the player may pick up. Empty for none.
    const std::string& GetDropEffectFile() const { return DropEffect; }
    const std::string& GetCanPickEffectFile() const { return CanPickEffect; }

    // A thing flies up with that speed at first, in units for each step of 20 ms. Gravity changes it in each step, and
    // is below 0.
    float GetHSpeed() const { return HSpeed; }
    float GetGravity() const { return Gravity; }

    uint32_t GetQualityColor(size_t quality) const
    {
        return quality < QualityColors.size() ? QualityColors[quality] : 0xFFFFFFFF;
    }
    uint32_t GetCanNotPickColor() const { return CanNotPickColor; }

private:
    std::string DropEffect, CanPickEffect;
    float HSpeed = 0.9f, Gravity = -0.02f;
    std::vector<uint32_t> QualityColors;
    uint32_t CanNotPickColor = 0xFFC0C0C0;
};
