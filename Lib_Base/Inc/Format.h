#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

struct FormatInteger
{
    FormatInteger(std::integral auto value) : Signed(value), Unsigned(std::make_unsigned_t<decltype(value)>(value)) {}

    long long Signed;
    unsigned long long Unsigned; // no wider than the argument was
};

template <typename Unit>
using FormatArgument = std::variant<FormatInteger, double, std::basic_string_view<Unit>>;

template <typename Unit>
std::basic_string<Unit> FormatAll(std::basic_string_view<Unit> format, std::span<const FormatArgument<Unit>> arguments);

// printf rules, fit for formats that come from content files: an argument is written as what it is, whatever its field
// says, and a field without an argument stays as it stands.
template <typename... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments)
{
    return FormatAll<char>(format, std::array<FormatArgument<char>, sizeof...(arguments)>{arguments...});
}

template <typename... Arguments>
std::u16string Format(std::u16string_view format, const Arguments&... arguments)
{
    return FormatAll<char16_t>(format, std::array<FormatArgument<char16_t>, sizeof...(arguments)>{arguments...});
}
