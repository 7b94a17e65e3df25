/*
 * Packs page events and answers into blocks of bytes and unpacks them again. Nothing in a block
 * names its fields, so each reader has to take them in the order and width in which its writer put
 * them, and the two must change together. Texts and lists carry a 32-bit count in front. Events
 * follow one another until the block ends, and the pixels of an answer fill whatever is left of
 * it.
 */
#include "platform/window/page/PageMessages.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"

namespace
{
void Write(ByteWriter& writer, const std::string& text)
{
    // The length goes first and no zero follows: "abc" becomes the number 3 and three bytes.
    writer.Write(uint32_t(text.size()));
    writer.WriteBytes(std::as_bytes(std::span(text)));
}

std::string ReadText(ByteReader& reader)
{
    const std::span<const std::byte> bytes = reader.ReadBytes(reader.Read<uint32_t>());
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void Write(ByteWriter& writer, const std::vector<PageCall::Value>& values)
{
    writer.Write(uint32_t(values.size()));
    for (const PageCall::Value& value : values)
    {
        const auto* text = std::get_if<std::string>(&value);
        // The flag tells the reader which kind follows: true for a text, false for a 32-bit
        // number.
        writer.Write(text != nullptr);
        text ? Write(writer, *text) : writer.Write(std::get<int32_t>(value));
    }
}

std::vector<PageCall::Value> ReadValues(ByteReader& reader)
{
    std::vector<PageCall::Value> values;
    // The count comes from the block and may be damaged. Asking Ok each time ends the loop at the
    // first failed read instead of running through billions of values.
    for (auto left = reader.Read<uint32_t>(); left > 0 && reader.Ok(); --left)
    {
        if (reader.Read<bool>())
        {
            values.emplace_back(ReadText(reader));
        }
        else
        {
            values.emplace_back(reader.Read<int32_t>());
        }
    }
    return values;
}
}

std::vector<std::byte> WritePageEvents(std::span<const PageEvent> events)
{
    ByteWriter writer;
    for (const PageEvent& event : events)
    {
        writer.Write(event.What);
        writer.Write(event.X);
        writer.Write(event.Y);
        Write(writer, event.Text);
        Write(writer, event.Values);
    }
    return writer.Take();
}

std::vector<PageEvent> ReadPageEvents(std::span<const std::byte> block)
{
    std::vector<PageEvent> events;
    for (ByteReader reader(block); reader.Left() > 0;)
    {
        PageEvent& event = events.emplace_back();
        event.What = reader.Read<PageEvent::Kind>();
        event.X = reader.Read<int32_t>();
        event.Y = reader.Read<int32_t>();
        event.Text = ReadText(reader);
        event.Values = ReadValues(reader);
    }
    return events;
}

std::vector<std::byte> WritePageAnswer(const PageAnswer& answer)
{
    ByteWriter writer;
    // Without a place four zeros are written, so the block has the same layout either way and the
    // flag alone tells them from a real place at zero.
    const Window::Area place = answer.TextPlace.value_or(Window::Area{});
    writer.Write(answer.TextPlace.has_value());
    for (int32_t edge : {place.Left, place.Top, place.Right, place.Bottom})
    {
        writer.Write(edge);
    }
    Write(writer, answer.Error);
    writer.Write(uint32_t(answer.Calls.size()));
    for (const PageCall& call : answer.Calls)
    {
        Write(writer, call.Name);
        Write(writer, call.Values);
    }
    writer.WriteBytes(std::as_bytes(std::span(answer.Pixels)));
    return writer.Take();
}

std::optional<PageAnswer> ReadPageAnswer(std::span<const std::byte> block)
{
    ByteReader reader(block);
    PageAnswer answer;
    const bool hasPlace = reader.Read<bool>();
    Window::Area place{};
    // The edges are there even without a place; skipping them would shift all that follows.
    for (int32_t* edge : {&place.Left, &place.Top, &place.Right, &place.Bottom})
    {
        *edge = reader.Read<int32_t>();
    }
    if (hasPlace)
    {
        answer.TextPlace = place;
    }
    answer.Error = ReadText(reader);
    for (auto left = reader.Read<uint32_t>(); left > 0 && reader.Ok(); --left)
    {
        std::string name = ReadText(reader);
        answer.Calls.push_back({std::move(name), ReadValues(reader)});
    }
    // No count is stored for the pixels, so they must stay last: 4000 bytes left make 1000 pixels,
    // and none left means an empty picture.
    answer.Pixels.resize(reader.Left() / sizeof(uint32_t));
    reader.ReadInto(std::span(answer.Pixels));
    // One failed read anywhere discards the whole answer, also the parts read before it.
    return reader.Ok() ? std::optional(std::move(answer)) : std::nullopt;
}
