#pragma once

#include <string>
#include <string_view>

// Conversions between UTF-16, UTF-8 and the system code page, in which the narrow texts of the content are written.
// Broken sequences become U+FFFD, and characters that the code page lacks become '?'.
std::u16string Utf8ToWide(std::string_view utf8);
std::string WideToUtf8(std::u16string_view wide);
std::u16string AnsiToWide(std::string_view text);
std::string WideToAnsi(std::u16string_view wide);
std::string AnsiToUtf8(std::string_view text);
std::string Utf8ToAnsi(std::string_view utf8);

// Takes the first character off a text that is not empty; of a broken one, a byte.
char32_t TakeUtf8(std::string_view& text);

// Text in UTF-8 or the system code page, as its characters show, in UTF-8 without a mark in front. A broken one here or
// there changes nothing.
std::string ContentToUtf8(std::string text);

// "GBK" at the start. For the start of the process, before other threads convert. False for a name that iconv does not
// know; nothing changes then.
bool SetSystemCodePage(const std::string& name);

// With small Latin letters in place of capitals: names of files are compared so.
std::string ToLower(std::string text);

// The text without a sequence that was cut off at its end.
std::string_view WithoutCutSequence(std::string_view utf8);
