#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The consequences of a player's PK value, and the maps on which nobody uses skills and things.
class PKSysCfg
{
public:
    struct Row
    {
        int32_t PK = 0; // from this value on, up to that of the next row
        int32_t Color = 0;
        bool AutoRelive = false; // he may revive where he is
        int32_t MapID = 0;
    };

    // False when the file cannot be read. Without it, all are like newcomers.
    bool Load(const std::string& path);

    // Of the names of those who have that value, from 0 on.
    static constexpr uint32_t WorstColor = 2;
    uint32_t GetColorByPK(uint32_t value) const;
    // Null without a row; below the least value the first one.
    const Row* FindRowByPK(uint32_t value) const;
    bool IsPKMap(int32_t map) const;

private:
    const Row* FindReached(uint32_t value) const;

    std::vector<Row> Rows;
};
