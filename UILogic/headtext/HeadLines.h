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

// As much as the player wants to see (HeadTextCfg), and all for the one that he has selected or points to.
HeadInfo DescribeHead(const GameObject& object);
