#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

class GameObject;

// Those of a friend, of an enemy and of what is neither.
enum class HeadFont : uint8_t
{
    FriendlyName,
    EnemyName,
    NeutralName,
    FriendlyTitle,
    EnemyTitle
};
constexpr size_t HeadFontCount = 5;

struct HeadLine
{
    std::u16string Text;
    uint32_t Color; // with alpha
    HeadFont Font;
};

// What stands over one head. It is written anew in each frame, and its texts keep their room.
struct HeadInfo
{
    std::span<const HeadLine> GetLines() const { return std::span(Lines).first(LineCount); } // from below

    bool IsMeant = false; // the player has selected it or points to it
    bool HasBar = false;  // of its life
    bool IsOfDrop = false;
    std::array<HeadLine, 2> Lines;
    size_t LineCount = 0;
};

// Of what stands under a name: whose work an NPC does, how strong a monster is. It can be read on grass and on plates.
constexpr uint32_t HeadTitleColor = 0xFFEBB4FF;

// As much as the player wants to see (HeadTextCfg), and all for the one that he has selected or points to.
void DescribeHead(const GameObject& object, HeadInfo& info);
