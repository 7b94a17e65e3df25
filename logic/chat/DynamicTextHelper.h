#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <algorithm>
#include <cstdint>
#include <vector>

// Texts whose words have changed since they were shown, by their numbers.
class DynamicTextHelper final : public Singleton<DynamicTextHelper>
{
public:
    struct Entry
    {
        bool IsShown = false;
        uint32_t Text = 0;
    };

    void Mark(uint32_t text)
    {
        const auto known = std::ranges::find(Entries, text, &Entry::Text);
        (known == Entries.end() ? Entries.emplace_back() : *known) = {false, text};
    }
    std::vector<Entry>& GetEntries() { return Entries; }

private:
    std::vector<Entry> Entries;
};
