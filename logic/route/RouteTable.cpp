/*
 * Reads the links between maps from a byte stream and finds the chain with the fewest links from
 * one map to another. Read() fills the table by map, GetLinks() hands out a view into it, and
 * FindChain() searches breadth first over these views. The views and the pointers kept during a
 * search point into the table, so they last only as long as its entries do.
 */
#include "logic/route/RouteTable.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/FindMapValue.h"

#include <algorithm>

namespace
{
constexpr uint32_t Version = 100;

std::vector<RouteLink> ReadLinks(ByteReader& reader)
{
    std::vector<RouteLink> links(reader.Read<uint8_t>());
    for (RouteLink& link : links)
    {
        link.Map = reader.Read<uint32_t>();
        link.Place.x = reader.Read<int16_t>();
        link.Place.y = reader.Read<int16_t>();
    }
    return links;
}
}

bool RouteTable::Read(std::span<const std::byte> bytes)
{
    ByteReader reader(bytes);
    if (reader.Read<uint32_t>() != Version)
    {
        return false;
    }
    for (uint32_t left = reader.Read<uint32_t>(); left != 0 && reader.Ok(); --left)
    {
        const uint32_t map = reader.Read<uint32_t>();
        std::vector<RouteLink> links = ReadLinks(reader);
        // An entry that the end of the data cuts short is dropped whole; those before it stay in
        // the table.
        if (reader.Ok())
        {
            Links.try_emplace(map, std::move(links)); // the first entry of a map counts
        }
    }
    return reader.Ok();
}

std::span<const RouteLink> RouteTable::GetLinks(uint32_t map) const
{
    const std::vector<RouteLink>* links = FindMapValue(Links, map);
    return links ? std::span(*links) : std::span<const RouteLink>();
}

std::optional<std::vector<RouteLink>> RouteTable::FindChain(uint32_t from, uint32_t to) const
{
    struct Arrival
    {
        uint32_t From;
        const RouteLink* By;
    };
    std::map<uint32_t, Arrival> reached{{from, {}}};
    std::vector<uint32_t> open{from};
    // The list is the queue and grows while it is worked through, hence an index and no iterator.
    // When both maps are the same, the loop does not start and the chain stays empty.
    for (size_t at = 0; at < open.size() && !reached.contains(to); ++at)
    {
        const uint32_t here = open[at];
        for (const RouteLink& link : GetLinks(here))
        {
            // The first arrival stays, and it is one over the fewest links. With links 1 to 2, 1
            // to 3, 2 to 4 and 3 to 4, map 4 is reached from 2, and the chain is the link to 2,
            // then the link to 4.
            if (reached.insert({link.Map, {here, &link}}).second)
            {
                open.push_back(link.Map);
            }
        }
    }
    if (!reached.contains(to))
    {
        return std::nullopt;
    }
    std::vector<RouteLink> chain;
    // Back from the goal. The start has no link of its own, so the loop must end before it is
    // looked up.
    for (uint32_t map = to; map != from; map = reached[map].From)
    {
        chain.push_back(*reached[map].By);
    }
    std::ranges::reverse(chain);
    return chain;
}
