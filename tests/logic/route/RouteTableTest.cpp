/*
 * Checks the search for the shortest chain of maps, and how much of a table survives when its file
 * is cut off. MakeTable writes the bytes of a table; RouteTable reads them and is then asked for
 * chains, whose links name the next map and a place.
 */
#include "Lib_Base/Inc/ByteWriter.h"
#include "logic/route/RouteTable.h"

#include <gtest/gtest.h>

namespace
{
struct Entry
{
    uint32_t Map;
    std::vector<RouteLink> Links;
};

// A link takes 8 bytes, an entry 5 and its links, whose number must fit into a single byte.
std::vector<std::byte> MakeTable(uint32_t version, const std::vector<Entry>& entries)
{
    ByteWriter file;
    file.Write(version);
    file.Write(uint32_t(entries.size()));
    for (const Entry& entry : entries)
    {
        file.Write(entry.Map);
        file.Write(uint8_t(entry.Links.size()));
        for (const RouteLink& link : entry.Links)
        {
            file.Write(link.Map);
            file.Write(int16_t(link.Place.x));
            file.Write(int16_t(link.Place.y));
        }
    }
    return file.Take();
}

const std::vector<Entry> Maps = {
    {1, {{9, {0, 0}}, {2, {10, -20}}, {3, {30, 40}}}}, // 9 leads nowhere
    {1, {{4, {0, 0}}}},                                // an entry too many
    {2, {{1, {0, 0}}, {4, {-50, 60}}}},
    {3, {{5, {70, 80}}}},
    {4, {{5, {-256, 255}}}},
    {5, {}},
};

TEST(RouteTable, FindsTheFewestMapsBetweenTwo)
{
    RouteTable table;
    ASSERT_TRUE(table.Read(MakeTable(100, Maps)));
    struct Case
    {
        uint32_t From, To;
        std::vector<uint32_t> Chain;
    };
    // From 1 to 5 the way by 3 wins with two maps over three by 2 and 4. From 1 to 4 it must pass
    // 2, as the second entry for map 1 does not count. Map 7 is unknown, but nobody has to leave
    // it.
    for (const Case& c : {Case{1, 5, {3, 5}}, {1, 4, {2, 4}}, {1, 9, {9}}, {3, 3, {}}, {7, 7, {}}})
    {
        const auto chain = table.FindChain(c.From, c.To);
        ASSERT_TRUE(chain) << c.From << ' ' << c.To;
        std::vector<uint32_t> maps;
        for (const RouteLink& link : *chain)
        {
            maps.push_back(link.Map);
        }
        EXPECT_EQ(maps, c.Chain);
    }
    EXPECT_EQ(table.FindChain(2, 4)->front().Place, glm::vec2(-50, 60));
    EXPECT_FALSE(table.FindChain(5, 1));
    EXPECT_FALSE(table.FindChain(7, 1));
}

TEST(RouteTable, KeepsWhatStandsBeforeTheDamage)
{
    const std::vector<std::byte> file = MakeTable(100, Maps);
    // The head and the first entry with its three links: 37 bytes. From then on the link from 1 to
    // 3 is known although Read fails.
    const size_t firstEntry = 8 + 5 + 3 * 8;
    for (size_t size = 0; size < file.size(); ++size)
    {
        RouteTable table;
        EXPECT_FALSE(table.Read(std::vector(file.begin(), file.begin() + ptrdiff_t(size))));
        EXPECT_EQ(table.FindChain(1, 3).has_value(), size >= firstEntry) << size;
    }
    RouteTable table;
    EXPECT_FALSE(table.Read(MakeTable(101, Maps)));
    EXPECT_FALSE(table.FindChain(1, 3));
}
}
