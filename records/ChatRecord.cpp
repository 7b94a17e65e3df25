/*
 * Turns chat lines and their links into bytes and back. What has any length lies in fields, each
 * behind a 16-bit size: FindFields splits such an area into views of the bytes, and the readers
 * copy out of them. The links are an area of their own inside the fourth field, so the same
 * splitting serves both levels.
 */
#include "records/ChatRecord.h"

#include "Lib_Base/Inc/Strings.h"

#include <algorithm>

namespace
{
constexpr size_t MostLinks = 255;

using Area = std::span<const std::byte>;

// The fields where they lie.
std::vector<Area> FindFields(Area area, size_t most)
{
    std::vector<Area> fields;
    fields.reserve(std::min<size_t>(most, 4));
    ByteReader reader(area);
    while (fields.size() < most)
    {
        const Area bytes = reader.ReadBytes(reader.Read<uint16_t>());
        if (!reader.Ok())
        {
            // A sound area ends here too: no size is left to read, so the reader fails. A piece
            // that reaches past the end is dropped.
            break;
        }
        fields.push_back(bytes);
    }
    return fields;
}

// Empty when it is missing or longer than it may be. Others write it: it is one line, and nothing in it is invisible.
std::u16string ReadText(const std::vector<Area>& fields, size_t index, size_t most)
{
    // The ending zero may take one unit more: 159 units of text fit in 320 bytes.
    if (index >= fields.size() || fields[index].size() > (most + 1) * sizeof(char16_t))
    {
        return {};
    }
    std::u16string text = ByteReader(fields[index]).ReadText16(fields[index].size() / sizeof(char16_t));
    // Without that zero the field could give one unit too many.
    text.resize(std::min(text.size(), most));
    std::erase_if(text, IsControl);
    return text;
}

// The same name as in all other records.
std::u16string ReadName(const std::vector<Area>& fields, size_t index)
{
    std::u16string name = ReadText(fields, index, ChatContent::MostName);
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
        writer.Write(uint16_t(field.size()));
        writer.WriteBytes(field);
    }
    return writer.Take();
}

// The ending zero counts: three letters take 8 bytes, and an empty text still takes 2.
ChatField ToChatField(std::u16string_view text)
{
    ByteWriter writer;
    writer.WriteText16(text, text.size() + 1);
    return writer.Take();
}

void ChatContent::Read(ByteReader& bytes) const
{
    const size_t size = bytes.Read<uint16_t>();
    // A size beyond the rest of the record is cut to it, so that the whole pieces before the end
    // still count.
    const std::vector<Area> fields = FindFields(bytes.ReadBytes(std::min(size, bytes.Left())), 4);
    Line.Target = ReadName(fields, 0);
    Line.Speaker = ReadName(fields, 1);
    Line.Text = ReadText(fields, 2, MostText);
    Line.Links = fields.size() == 4 ? ReadLinks(fields[3]) : std::vector<ChatField>();
}

void ChatContent::Write(ByteWriter& bytes) const
{
    const auto content = WriteChatFields(std::array{ToChatField(Line.Target), ToChatField(Line.Speaker),
                                                    ToChatField(Line.Text), WriteChatFields(Line.Links)});
    bytes.Write(uint16_t(content.size()));
    bytes.WriteBytes(content);
}

void ChatLinkList::Read(ByteReader& bytes) const
{
    const size_t size = bytes.Read<uint16_t>();
    Links = ReadLinks(bytes.ReadBytes(std::min(size, bytes.Left())));
}

void ChatLinkList::Write(ByteWriter& bytes) const
{
    const auto area = WriteChatFields(Links);
    bytes.Write(uint16_t(area.size()));
    bytes.WriteBytes(area);
}
