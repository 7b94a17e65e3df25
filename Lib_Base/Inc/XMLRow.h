#pragma once

#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"

#include <array>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace pugi
{
struct xml_node_struct;
}

// An element of an XML file, valid as long as the file stays loaded. Its values are attributes, or elements in it that
// hold a text.
class XMLRow
{
public:
    // False, and the value stays, without an attribute of that name, or without a number where one is meant. Texts are
    // UTF-8 or UTF-16, and a string_view lasts as long as the row. A bool is a number other than 0, and a field that is
    // too narrow keeps the low bits. Lists stand between commas: a vector takes all of it, an array what it has room
    // for.
    template <typename Value>
    bool Read(const char* name, Value& value) const
    {
        const char* text = Find(name);
        return text && Convert(text, value);
    }

    // The elements in this one, all or those of one name.
    std::vector<XMLRow> GetRows(std::string_view name = {}) const;

    std::string_view GetName() const;
    // The names of all elements around it and its own, as in "/Bag/Cells/Coin", for reports.
    std::string GetPath() const;

    // Names and values, for content that counts on their order.
    std::vector<std::pair<std::string_view, std::string_view>> GetAttributes() const;

private:
    friend class XMLBase;
    explicit XMLRow(pugi::xml_node_struct* element) : Element(element) {}

    const char* Find(const char* name) const;

    static bool Convert(std::string_view text, std::string& value);
    static bool Convert(std::string_view text, std::string_view& value);
    static bool Convert(std::string_view text, std::u16string& value);
    static bool Convert(std::string_view text, std::vector<int32_t>& values);
    static bool Convert(std::string_view text, std::vector<float>& values);

    template <typename Number, size_t Size>
    static bool Convert(std::string_view text, std::array<Number, Size>& values)
    {
        for (Number& value : values)
        {
            std::string_view piece = text.substr(0, text.find(','));
            Convert(piece, value);
            text.remove_prefix(std::min(piece.size() + 1, text.size()));
        }
        return true;
    }

    template <typename Number>
    static bool Convert(std::string_view text, Number& value)
    {
        static_assert(std::is_arithmetic_v<Number> || std::is_enum_v<Number>);
        auto number = ParseNumber<std::conditional_t<std::is_floating_point_v<Number>, Number, int64_t>>(text);
        value = number ? Number(*number) : value;
        return number.has_value();
    }

    pugi::xml_node_struct* Element;
};
