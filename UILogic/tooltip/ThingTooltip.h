#pragma once

#include "logic/thing/Thing.h"
#include "UILogic/tooltip/TooltipPage.h"

// The tooltips of things. Each kind has rows of its own between those that all have in common.

namespace TooltipColour
{
constexpr const char16_t* Plain = u"|cffffffff";
constexpr const char16_t* Met = u"|cff00ff00";     // what the player needs and has
constexpr const char16_t* Lacking = u"|cffff0000"; // and what he does not have
constexpr const char16_t* Kind = u"|cffff8800";
constexpr const char16_t* Gain = u"|cff0088ff";
constexpr const char16_t* Soul = u"|cffff00ff";
constexpr const char16_t* Asleep = u"|cff888888";
}

// The colour code of a quality; empty when there is none.
std::u16string_view GetQualityColour(uint8_t quality);

TooltipPage DescribeItem(const Item& item);
// And what the player wears in its place.
TooltipPages DescribeEquipment(const Equipment& piece);

// The first rows of both tooltips: the name with what stands behind it, the picture, and beside it the texts and what
// the thing asks of the player.
void AddThingHead(TooltipPage& page, const Thing& thing, const std::u16string& afterName = {},
                  std::vector<std::u16string> texts = {});
void AddBinding(TooltipPage& page, const Thing& thing);
// The last rows of both: how long it lasts, and its price.
void AddThingFoot(TooltipPage& page, const Thing& thing);

const std::u16string& GetAttributeName(AttributeKind kind);
// All that a gem adds, each with the number in the form that its kind has.
std::u16string DescribeAdditions(const AppendAttribute& gem, std::u16string_view number, std::u16string_view percent);
// A hole of the piece: the gem in it and what that gives, or which gems fit best.
std::u16string DescribeSlot(const Equipment& piece, size_t slot);
