#pragma once

#include <cstdint>
#include <string>
#include <vector>

class GameObject;

struct HeadLine
{
    std::u16string Text;
    uint32_t Color; // with alpha
};

// What stands over one head.
struct HeadInfo
{
    bool HasBar = false;         // of its life
    std::vector<HeadLine> Lines; // from below
};

// Of what stands under a name: whose work an NPC does, how strong a monster is. It can be read on grass and on plates.
constexpr uint32_t HeadTitleColor = 0xFFEBB4FF;

// As much as the player wants to see (HeadTextCfg), and all for the one that he has selected or points to.
HeadInfo DescribeHead(const GameObject& object);
