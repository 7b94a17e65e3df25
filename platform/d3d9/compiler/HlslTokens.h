#pragma once

#include <string>
#include <string_view>
#include <vector>

// Words, numbers, texts in quotes and single signs, in their order, each a part of the source. Comments are left out.
class HlslTokens
{
public:
    // Takes the brackets of each kind as pairs.
    explicit HlslTokens(std::vector<std::string_view> tokens);

    size_t GetCount() const { return Tokens.size(); }
    // Empty behind the last one.
    std::string_view operator[](size_t token) const { return token < Tokens.size() ? Tokens[token] : ""; }

    bool IsWord(size_t token) const;
    // Whatever the case of its letters.
    bool IsOneOf(size_t token, std::initializer_list<std::string_view> words) const;
    // Behind the token; behind its partner when it is an open bracket, or behind everything when it has none.
    size_t Skip(size_t token) const { return token < Ends.size() ? Ends[token] : token + 1; }
    // The first of the signs from there on that stands in no bracket, or the end.
    size_t Find(size_t token, std::string_view signs) const;
    // The same, but not in the notes for editors that stand in declarations between '<' and '>'.
    size_t FindInDeclaration(size_t token, const std::string& signs) const;
    // With blanks in between.
    std::string Join(size_t from, size_t to) const;

private:
    std::vector<std::string_view> Tokens;
    std::vector<size_t> Ends;
};

struct HlslSource
{
    HlslTokens Code;
    std::vector<std::vector<std::string_view>> Directives; // each with its '#'

    static HlslSource Read(std::string_view text);
};
