#pragma once

// The value that stands under the key; null when there is none.
template <typename Map, typename Key>
auto* FindMapValue(Map& map, const Key& key)
{
    auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}
