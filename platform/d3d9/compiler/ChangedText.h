#pragma once

#include <map>
#include <string>
#include <string_view>

// A text whose tokens may be written anew.
class ChangedText
{
public:
    explicit ChangedText(std::string_view text) : Text(text) {}

    // What stands in place of the token, at first the token itself. Behind the last one stands nothing.
    std::string& operator[](std::string_view token)
    {
        return token.empty() ? Nothing : Changes.try_emplace(token.data(), token.size(), token).first->second.second;
    }

    std::string Get() const
    {
        std::string result;
        const char* at = Text.data();
        for (const auto& [place, change] : Changes)
        {
            result.append(at, place).append(change.second);
            at = place + change.first;
        }
        return result.append(at, Text.data() + Text.size());
    }

private:
    std::string_view Text;
    std::map<const char*, std::pair<size_t, std::string>> Changes; // with the length of the token
    std::string Nothing;
};
