/*
 * Converts between UTF-8, UTF-16 and the system code page. The two Unicode forms are translated by
 * hand, one character at a time, with blocks of ASCII as a short cut on the way to UTF-16. The
 * code page goes through iconv, and UTF-16 is the step between it and UTF-8. Each thread keeps its
 * own iconv handles and compares their names with the shared code page name at each conversion, so
 * a new name takes effect at the next one.
 */
#include "platform/Text.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cerrno>
#include <cstdint>
#include <cstring>
#include <iconv.h>
#include <optional>

namespace
{
constexpr char32_t Broken = 0xFFFD;

std::string& SystemCodePage()
{
    static std::string name = "GBK";
    return name;
}

// Most text is ASCII, and goes by blocks. Nothing when the text does not begin with a whole one.
using Block = std::array<char, 8>;

std::optional<Block> TakeAsciiBlock(std::string_view& text)
{
    Block block;
    if (text.size() < block.size())
    {
        return std::nullopt;
    }
    std::memcpy(block.data(), text.data(), block.size());
    // Tests the top bits of all eight bytes at once. A refused text stays as it was, so the caller
    // can take one character and try again.
    if (std::bit_cast<uint64_t>(block) & 0x8080808080808080)
    {
        return std::nullopt;
    }
    text.remove_prefix(block.size());
    return block;
}

size_t SequenceLength(unsigned char first)
{
    // 0 for a byte that cannot begin a sequence: 0x80 to 0xBF only follow, 0xC0 and 0xC1 would be
    // overlong, and 0xF5 and above would pass 0x10FFFF.
    return first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
}

char32_t TakeWide(std::u16string_view& text)
{
    char32_t character = text[0];
    text.remove_prefix(1);
    if ((character & ~0x7FF) != 0xD800)
    {
        return character;
    }
    // A low half in front, or a high half without its low one. Just that unit is used up; the next
    // is read afresh.
    if (character >= 0xDC00 || text.empty() || (text[0] & ~0x3FF) != 0xDC00)
    {
        return Broken;
    }
    char32_t low = text[0];
    text.remove_prefix(1);
    // D83D DE00 gives 0x10000 + (0x3D << 10 | 0x200) = 0x1F600.
    return 0x10000 + ((character & 0x3FF) << 10 | (low & 0x3FF));
}

// One direction of iconv. Each thread opens it once, and again when the code page has changed.
class Converter
{
public:
    Converter() = default;
    ~Converter() { Close(); }
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;

    // False when one of the names is unknown.
    bool Open(std::string_view to, std::string_view from)
    {
        // The names are kept even when iconv_open fails, so the same unknown pair is not tried
        // again at each call.
        if (to != To || from != From)
        {
            Close();
            To = to;
            From = from;
            Handle = iconv_open(To.c_str(), From.c_str());
        }
        return Works();
    }

    // What cannot be converted is skipped by `unit` bytes and stands as `replacement`.
    template <typename Result>
    Result Convert(const char* source, size_t size, size_t unit, typename Result::value_type replacement)
    {
        Result result;
        if (!Works())
        {
            return result;
        }
        // Back to the initial shift state: the handle is reused, and an earlier text may have
        // stopped in the middle.
        iconv(Handle, nullptr, nullptr, nullptr, nullptr);
        auto* input = const_cast<char*>(source);
        while (size > 0)
        {
            typename Result::value_type block[512];
            char* output = reinterpret_cast<char*>(block);
            size_t room = sizeof block;
            bool done = iconv(Handle, &input, &size, &output, &room) != size_t(-1);
            // Kept at once, as append may allocate and change errno.
            int reason = errno;
            result.append(block, (sizeof block - room) / sizeof block[0]);
            // E2BIG only means that the block is full, and the next round goes on from there.
            // After other errors, input stands at the bytes that failed; skipping them keeps the
            // loop moving.
            if (!done && reason != E2BIG)
            {
                size_t skipped = std::min(unit, size);
                input += skipped;
                size -= skipped;
                result += replacement;
            }
        }
        return result;
    }

private:
    bool Works() const { return Handle != iconv_t(-1); }

    void Close()
    {
        if (Works())
        {
            iconv_close(Handle);
        }
    }

    std::string To, From;
    iconv_t Handle = iconv_t(-1);
};
}

char32_t TakeUtf8(std::string_view& text)
{
    auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80)
    {
        text.remove_prefix(1);
        return first;
    }
    size_t length = SequenceLength(first);
    // Keeps the payload of the first byte, four bits for a length of 3. E4 B8 AD grows from 4 to
    // 0x138 to 0x4E2D.
    char32_t character = first & (0x7F >> length);
    bool whole = length != 0 && length <= text.size();
    for (size_t i = 1; whole && i < length; ++i)
    {
        auto next = static_cast<unsigned char>(text[i]);
        whole = (next & 0xC0) == 0x80;
        character = character << 6 | (next & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    // Refuses overlong forms such as E0 80 80, surrogate halves and all above 0x10FFFF.
    whole = whole && character >= smallest[length] && character <= 0x10FFFF && (character & ~0x7FF) != 0xD800;
    // A broken start costs one byte, so that what follows is not lost: E4 41 gives U+FFFD and then
    // 'A'.
    text.remove_prefix(whole ? length : 1);
    return whole ? character : Broken;
}

std::u16string Utf8ToWide(std::string_view utf8)
{
    std::u16string wide(utf8.size(), 0); // it never gets longer
    char16_t* end = wide.data();
    while (!utf8.empty())
    {
        if (auto block = TakeAsciiBlock(utf8))
        {
            end = std::ranges::copy(*block, end).out;
            continue;
        }
        char32_t character = TakeUtf8(utf8);
        // 0xD7C0 is 0xD800 less 0x10000 >> 10, so 0x1F600 becomes D83D and DE00.
        if (character >= 0x10000)
        {
            *end++ = char16_t(0xD7C0 + (character >> 10));
            character = 0xDC00 | (character & 0x3FF);
        }
        *end++ = char16_t(character);
    }
    wide.resize(end - wide.data());
    return wide;
}

std::string WideToUtf8(std::u16string_view wide)
{
    // The buffer is written without checks, so this must hold: U+FFFD for a lone half takes three
    // bytes, a pair four for its two units.
    constexpr size_t most = 3; // bytes for each unit
    std::string utf8(most * wide.size(), '\0');
    char* end = utf8.data();
    while (!wide.empty())
    {
        if (wide[0] < 0x80)
        {
            *end++ = char(wide[0]);
            wide.remove_prefix(1);
            continue;
        }
        const char32_t character = TakeWide(wide);
        // Shifting 0xFF00 leaves as many leading ones in the low byte as the sequence has bytes:
        // 0xE0 when two follow.
        int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
        *end++ = char(0xFF00 >> (following + 1) | character >> 6 * following);
        while (following-- > 0)
        {
            *end++ = char(0x80 | (character >> 6 * following & 0x3F));
        }
    }
    utf8.resize(size_t(end - utf8.data()));
    return utf8;
}

std::u16string AnsiToWide(std::string_view text)
{
    thread_local Converter converter;
    // The byte order is named so that iconv puts no mark in front.
    converter.Open("UTF-16LE", SystemCodePage());
    return converter.Convert<std::u16string>(text.data(), text.size(), 1, char16_t(Broken));
}

std::string WideToAnsi(std::u16string_view wide)
{
    // A surrogate pair that the code page lacks is one character, so it must be skipped as one.
    thread_local Converter converter;
    converter.Open(SystemCodePage(), "UTF-16LE");
    std::string text;
    while (!wide.empty())
    {
        // Units outside the surrogates go in one run, where two bytes are always one character.
        size_t run = 0;
        while (run < wide.size() && (wide[run] & ~0x7FF) != 0xD800)
        {
            ++run;
        }
        text += converter.Convert<std::string>(reinterpret_cast<const char*>(wide.data()), run * 2, 2, '?');
        wide.remove_prefix(run);
        if (!wide.empty())
        {
            // Cut down to what TakeWide() takes: a pair or a lone half. Its whole size is the unit
            // to skip, so a pair gives one '?' and not two.
            std::u16string_view character = wide;
            TakeWide(wide);
            character.remove_suffix(wide.size());
            text += converter.Convert<std::string>(reinterpret_cast<const char*>(character.data()),
                                                   character.size() * 2, character.size() * 2, '?');
        }
    }
    return text;
}

std::string AnsiToUtf8(std::string_view text)
{
    return WideToUtf8(AnsiToWide(text));
}

std::string ContentToUtf8(std::string text)
{
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    if (text.starts_with(mark))
    {
        text.erase(0, mark.size());
    }
    // ASCII is not counted, as it speaks for neither side.
    size_t whole = 0;
    size_t broken = 0;
    for (std::string_view rest = text; !rest.empty();)
    {
        if (!TakeAsciiBlock(rest))
        {
            char32_t character = TakeUtf8(rest);
            whole += character >= 0x80 && character != Broken;
            broken += character == Broken;
        }
    }
    // A tie keeps UTF-8. The GBK bytes D6 D0 count as two broken and none whole, so they are
    // converted.
    return broken > whole ? AnsiToUtf8(text) : std::move(text);
}

std::string Utf8ToAnsi(std::string_view utf8)
{
    return WideToAnsi(Utf8ToWide(utf8));
}

bool SetSystemCodePage(const std::string& name)
{
    // A converter of its own tries the name, so a failure leaves the shared one untouched.
    bool known = Converter().Open("UTF-16LE", name);
    if (known)
    {
        SystemCodePage() = name;
    }
    return known;
}

std::string ToLower(std::string text)
{
    // Other bytes stay, so UTF-8 remains whole. In GBK, a second byte can lie between 'A' and 'Z'
    // and would change.
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c; });
    return text;
}

std::string_view WithoutCutSequence(std::string_view utf8)
{
    // Looks for the last byte that begins a sequence. After "a" E4 B8, E4 is found at 2 but needs
    // 3, so both bytes go. Three following bytes in a row end the search, and the text stays.
    for (size_t back = 1; back <= 3 && back <= utf8.size(); ++back)
    {
        auto byte = static_cast<unsigned char>(utf8[utf8.size() - back]);
        if ((byte & 0xC0) != 0x80)
        {
            return SequenceLength(byte) > back ? utf8.substr(0, utf8.size() - back) : utf8;
        }
    }
    return utf8;
}
