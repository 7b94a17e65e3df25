#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <bitset>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// The words that nobody may use in names or say to others: "Settings/Sys/Filter.dat". Without that file each text
// passes. Links are never touched.
class WordFilter final : public Singleton<WordFilter>
{
public:
    WordFilter();

    bool HasForbiddenWord(std::u16string_view text) const { return !FindWords(Mask(text), 1).empty(); }
    // With an asterisk for each byte of such a word, and without line breaks.
    std::u16string Replace(std::u16string_view text) const;

private:
    struct Place
    {
        size_t Begin, Size;
    };

    static std::string Mask(std::u16string_view text);
    void AddWord(std::string_view word);
    std::vector<Place> FindWords(std::string_view text, size_t most) const;
    bool FindWord(std::string_view text, size_t begin, std::vector<Place>& places) const;

    // By its first part, with what else the text has to hold; nothing for a word that is forbidden by itself.
    std::map<std::string, std::vector<std::string>, std::less<>> Words;
    std::set<size_t> Sizes;      // of the first parts
    std::bitset<256> FirstBytes; // of the same: most letters begin none
};
