#include "logic/route/RouteTable.h"

#include "Lib_Base/Inc/ByteReader.h"

#include <algorithm>
#include <set>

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
        if (reader.Ok())
        {
            Links.try_emplace(map, std::move(links)); // the first entry of a map counts
        }
    }
    return reader.Ok();
}

std::optional<std::vector<RouteLink>> RouteTable::FindChain(uint32_t from, uint32_t to) const
{
    struct Reached
    {
        uint32_t Map;
        size_t Before; // its place in the list
        const RouteLink* By;
    };
    std::vector<Reached> reached{{from, 0, nullptr}};
    std::set<uint32_t> seen{from};
    for (size_t at = 0; at < reached.size(); ++at)
    {
        if (reached[at].Map == to)
        {
            std::vector<RouteLink> chain;
            for (; reached[at].By; at = reached[at].Before)
            {
                chain.push_back(*reached[at].By);
            }
            std::reverse(chain.begin(), chain.end());
            return chain;
        }
        auto links = Links.find(reached[at].Map);
        if (links == Links.end())
        {
            continue; // a dead end
        }
        for (const RouteLink& link : links->second)
        {
            if (seen.insert(link.Map).second)
            {
                reached.push_back({link.Map, at, &link});
            }
        }
    }
    return std::nullopt;
}
