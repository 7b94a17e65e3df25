#pragma once

#include <cstddef>
#include <cstdint>
#include <glm/vec2.hpp>
#include <map>
#include <optional>
#include <span>
#include <vector>

// A place of a map from which another map is reached.
struct RouteLink
{
    uint32_t Map; // the other one
    glm::vec2 Place;
};

// Which maps are neighbours: "map.rtp".
class RouteTable
{
public:
    // False when the file is of another version or damaged; what could be read of it counts.
    bool Read(std::span<const std::byte> bytes);

    // The links to follow from one map to another, none for the same map. Nothing when they are not connected.
    std::optional<std::vector<RouteLink>> FindChain(uint32_t from, uint32_t to) const;

    // The links that lead out of a map.
    std::span<const RouteLink> GetLinks(uint32_t map) const;

private:
    std::map<uint32_t, std::vector<RouteLink>> Links; // by the map that they lead out of
};
