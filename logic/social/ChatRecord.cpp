/*
 * Turns the bytes of chat records into lines, answers and links, and packs texts and links into
 * the same form. What has any length lies in one area, as fields that each follow their 16-bit
 * size. FindFields cuts such an area, once for the parts of a line and again for the links inside
 * its last part. A damaged area keeps the fields that came whole, and a missing text comes out
 * empty.
 */
#include "logic/social/ChatRecord.h"

#include "Lib_Base/Inc/ByteWriter.h"
#include "records/ReadName.h"

#include <algorithm>

namespace
{
constexpr size_t MostLinks = 255;

using Area = std::span<const std::byte>;

// The fields where they lie.
std::vector<Area> FindFields(Area area, size_t most)
{
    // These are views into the record's bytes, so whoever keeps a field has to copy it, as
    // ReadLinks does.
    std::vector<Area> fields;
    fields.reserve(std::min<size_t>(most, 4));
    ByteReader reader(area);
    while (fields.size() < most)
    {
        const Area bytes = reader.ReadBytes(reader.Read<uint16_t>());
        if (!reader.Ok())
        {
            break;
        }
        fields.push_back(bytes);
    }
    return fields;
}

// Empty when it is missing or longer than it may be. Others write it: it is one line, and nothing in it is invisible.
std::u16string ReadText(const std::vector<Area>& fields, size_t index, size_t most)
{
    // One unit beyond the limit passes, as ToChatField writes one more than the text has: for 159
    // units that is 320 bytes. The resize below then holds the text to 159.
    if (index >= fields.size() || fields[index].size() > (most + 1) * sizeof(char16_t))
    {
        return {};
    }
    std::u16string text = ByteReader(fields[index]).ReadText16(fields[index].size() / sizeof(char16_t));
    text.resize(std::min(text.size(), most));
    std::erase_if(text, IsControl);
    return text;
}

// The same name as in all other records.
std::u16string ReadName(const std::vector<Area>& fields, size_t index)
{
    std::u16string name = ReadText(fields, index, ChatMessage::MostName);
    std::erase(name, u'|');
    return name;
}

// A damaged area ends with its last whole piece.
std::vector<ChatField> ReadLinks(Area area)
{
    std::vector<ChatField> links;
    for (const Area& link : FindFields(area, MostLinks))
    {
        links.emplace_back(link.begin(), link.end());
    }
    return links;
}
}

std::vector<std::byte> WriteChatFields(std::span<const ChatField> fields)
{
    ByteWriter writer;
    for (const ChatField& field : fields)
    {
        // The size goes out in 16 bits, so a field has to stay below 65536 bytes.
        writer.Write(uint16_t(field.size()));
        writer.WriteBytes(field);
    }
    return writer.Take();
}

ChatField ToChatField(std::u16string_view text)
{
    ByteWriter writer;
    writer.WriteText16(text, text.size() + 1);
    return writer.Take();
}

ChatMessage::ChatMessage(ByteReader& reader)
{
    reader.Skip(4);
    Line.Id = reader.Read<int32_t>();
    reader.Skip(12); // who says it, by numbers
    Line.Channel = reader.Read<ChatChannel>();
    reader.Skip(1);
    Line.Time = reader.Read<int64_t>();
    const size_t size = reader.Read<uint16_t>();
    // The stated size is held to what has arrived. The order is target, speaker, text, links.
    const std::vector<Area> fields = FindFields(reader.ReadBytes(std::min(size, reader.Left())), 4);
    Line.Target = ReadName(fields, 0);
    Line.Speaker = ReadName(fields, 1);
    Line.Text = ReadText(fields, 2, MostText);
    if (fields.size() == 4)
    {
        Line.Links = ReadLinks(fields[3]);
    }
}

ChatAnswer::ChatAnswer(ByteReader& reader)
{
    reader.Skip(4);
    Request = reader.Read<uint16_t>();
    reader.Skip(2);
    Result.Given = reader.Read<uint32_t>();
    // The value may be absent: with fewer than four bytes left it is 0.
    Result.Value = reader.Left() >= sizeof(uint32_t) ? reader.Read<uint32_t>() : 0;
}

ChatLinkData::ChatLinkData(ByteReader& reader)
{
    reader.Skip(4);
    Line = reader.Read<int32_t>();
    reader.Skip(8);
    const bool isKnown = reader.Read<bool>();
    reader.Skip(1);
    const size_t size = reader.Read<uint16_t>();
    const std::span<const std::byte> area = reader.ReadBytes(std::min(size, reader.Left()));
    if (isKnown)
    {
        Links = ReadLinks(area);
    }
}
