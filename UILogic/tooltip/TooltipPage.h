#pragma once

#include "gui/draw/GUIRect.h"

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

// The rows of a tooltip. All texts may hold colour codes and break where they are too long.

struct TooltipTitle
{
    std::u16string Text;
    bool operator==(const TooltipTitle&) const = default;
};

// A picture, and what stands beside it.
struct TooltipIcon
{
    std::string Texture;
    UI::GUIRect Source; // in texels
    std::vector<std::u16string> Texts;
    bool operator==(const TooltipIcon&) const = default;
};

struct TooltipLine
{
    std::u16string Left, Right = {};
    bool operator==(const TooltipLine&) const = default;
};

struct TooltipSeparator
{
    bool operator==(const TooltipSeparator&) const = default;
};

struct TooltipPrice
{
    uint32_t Amount = 0;
    bool IsBound = false;      // has coins of its own
    std::u16string Label = {}; // empty: "Sells for"
    bool operator==(const TooltipPrice&) const = default;
};

// A hole and the gem in it, by the numbers of their templates.
struct TooltipInlay
{
    int32_t Hole = 0, Gem = 0;
    std::u16string Text;
    bool operator==(const TooltipInlay&) const = default;
};

struct TooltipStars
{
    int32_t Count = 0;
    bool operator==(const TooltipStars&) const = default;
};

using TooltipRow =
    std::variant<TooltipTitle, TooltipIcon, TooltipLine, TooltipSeparator, TooltipPrice, TooltipInlay, TooltipStars>;

// What one window of a tooltip says, from top to bottom. One without rows is not shown.
struct TooltipPage
{
    // A line without a text is left out.
    void Add(TooltipRow row)
    {
        if (row != TooltipRow(TooltipLine()))
        {
            Rows.push_back(std::move(row));
        }
    }

    std::vector<TooltipRow> Rows;
};

// The thing itself, and what the player wears in its place.
using TooltipPages = std::array<TooltipPage, 3>;
