#pragma once

#include "practice/server/KeptFields.h"

#include <functional>
#include <map>
#include <memory>
#include <set>

// What the practice world knows for longer than its server runs. Whoever knows something lasting names it once, when he
// begins. KeptFields.h says how.
class PracticeMemory
{
public:
    template <typename Kind>
    void Keep(const char* name, Kind& value)
    {
        Pages[name] = {[&value](KeptWriter& fields) { fields(value); },
                       [&value](KeptReader& fields) { fields(value); }};
    }

    template <typename Kind>
    void KeepShared(const char* name, const std::shared_ptr<Kind>& value)
    {
        Keep(name, *value);
        Shared.push_back(value);
    }

    // What belongs to roles, by their ids.
    template <typename Kind>
    void KeepOfRoles(const char* name, std::map<uint32_t, Kind>& values)
    {
        Keep(name, values);
        Pages[name].Write = [this, &values](KeptWriter& fields)
        {
            const auto isGone = [this](const auto& each) { return Gone.contains(each.first); };
            auto count = uint32_t(values.size() - size_t(std::ranges::count_if(values, isGone)));
            fields(count);
            for (auto& each : values)
            {
                isGone(each) ? void() : fields(each);
            }
        };
    }
    // The role has been deleted.
    void Forget(uint32_t role) { Gone.insert(role); }

    std::vector<std::byte> Write() const;
    // What has no page there stays as it is. False for bytes that make no sense: then, some of it is lost.
    bool Read(std::span<const std::byte> bytes);

private:
    struct Page
    {
        std::function<void(KeptWriter&)> Write;
        std::function<void(KeptReader&)> Read;
    };
    std::map<std::string, Page, std::less<>> Pages;
    std::vector<std::shared_ptr<void>> Shared;
    std::set<uint32_t> Gone{0}; // nobody has that one
};
