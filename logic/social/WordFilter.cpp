/*
 * Finds forbidden words in a text and covers them with asterisks. The search runs over UTF-8
 * bytes, in a copy where Mask has blanked the links without changing the length, so the places
 * found there also fit the unmasked text. FindWords walks through the characters, and FindWord
 * looks up the pieces that begin at one of them, by the sizes that occur.
 */
#include "logic/social/WordFilter.h"

#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Files.h"
#include "platform/Text.h"
#include "records/ChatRecord.h"

#include <algorithm>

namespace
{
constexpr size_t LongestWord = 31; // bytes; what is longer is found by its beginning

constexpr bool IsInsideCharacter(char byte)
{
    // In UTF-8 each byte after the first of a character has the form 10xxxxxx.
    return (uint8_t(byte) & 0xC0) == 0x80;
}
}

WordFilter::WordFilter()
{
    constexpr char file[] = "./Settings/Sys/Filter.dat";
    std::optional<std::string> text = Files::ReadText(file);
    if (!text)
    {
        PrintLine("The file '%s' was not opened", file);
        return;
    }
    const std::string words = ContentToUtf8(*std::move(text));
    for (std::string_view word : SplitString(words, " \t\r\n\v\f"))
    {
        // The cut can split a character: of eleven with three bytes each, 31 bytes hold ten and
        // one stray byte.
        AddWord(WithoutCutSequence(word.substr(0, LongestWord)));
    }
}

// "a%b" forbids both in one text.
void WordFilter::AddWord(std::string_view word)
{
    // "a%b" is stored as "a" with "b"; "ab" has no sign and is stored whole with an empty second
    // part. What begins with the sign is left out.
    const size_t first = std::min(word.find('%'), word.size());
    if (first != 0)
    {
        Words[std::string(word.substr(0, first))].emplace_back(word.substr(std::min(first + 1, word.size())));
        Sizes.insert(first);
        FirstBytes.set(uint8_t(word[0]));
    }
}

std::u16string WordFilter::Replace(std::u16string_view text) const
{
    std::u16string line(text);
    // Line breaks go first, so that a word split by one is found.
    std::erase_if(line, [](char16_t unit) { return unit == u'\r' || unit == u'\n'; });
    const std::vector<Place> places = FindWords(Mask(line), SIZE_MAX);
    if (places.empty())
    {
        return line;
    }
    std::string bytes = WideToUtf8(line);
    for (const Place& place : places)
    {
        // As many bytes go in as come out, so the other places stay right. A character of three
        // bytes becomes three asterisks.
        bytes.replace(place.Begin, place.Size, place.Size, '*');
    }
    return Utf8ToWide(bytes);
}

// In place of each link stand zeros, which no word has. Other braces hold words as any.
std::string WordFilter::Mask(std::u16string_view text)
{
    std::string bytes = WideToUtf8(text);
    for (size_t begin = 0; (begin = bytes.find('{', begin)) != bytes.npos; ++begin)
    {
        const size_t words = std::min(bytes.find_first_of("{|}", begin + 1), bytes.size());
        const size_t end = std::min(bytes.find_first_of("{}", words + 1), bytes.size());
        // In {[Sword]|c25ffffff|cffffffff} the words end at 8 and the link at 28, so 29 bytes
        // become zeros. Without a closing brace, end is the size, where a string reads as zero.
        if (BeginsLinkData(std::string_view(bytes).substr(words)) && bytes[end] == '}')
        {
            bytes.replace(begin, end + 1 - begin, end + 1 - begin, '\0');
        }
    }
    return bytes;
}

std::vector<WordFilter::Place> WordFilter::FindWords(std::string_view text, size_t most) const
{
    std::vector<Place> places;
    for (size_t at = 0; at < text.size() && places.size() < most;)
    {
        if (FirstBytes[uint8_t(text[at])] && !IsInsideCharacter(text[at]) && FindWord(text, at, places))
        {
            // FindWord puts the first part last, so back() is the word that begins here, and the
            // search goes on behind it.
            at = places.back().Begin + places.back().Size;
            continue;
        }
        ++at;
    }
    return places;
}

// The shortest that begins there; its second part may stand anywhere else.
bool WordFilter::FindWord(std::string_view text, size_t begin, std::vector<Place>& places) const
{
    // The set is in ascending order, so shorter words are tried first.
    for (size_t size : Sizes)
    {
        auto word = begin + size <= text.size() ? Words.find(text.substr(begin, size)) : Words.end();
        if (word == Words.end())
        {
            continue;
        }
        for (const std::string& other : word->second)
        {
            // A failed search gives npos, the largest value, so the minimum is whichever was
            // found. Neither search overlaps the first part. An empty second part is found at
            // once, and its place of size 0 covers nothing.
            size_t place = std::min(text.find(other, begin + size), text.substr(0, begin).find(other));
            if (place != text.npos)
            {
                places.insert(places.end(), {{place, other.size()}, {begin, size}});
                return true;
            }
        }
    }
    return false;
}
