#include "platform/audio/OggFile.h"

#include <algorithm>
#include <cstring>

namespace
{
// How many bytes belong to whole pages with the right checksum. The decoder would search damaged ones for their end,
// and a forged file could keep it busy for hours.
size_t MeasurePages(std::span<std::byte> content)
{
    constexpr size_t headSize = 27, checksumPlace = 22;
    size_t page = 0;
    while (content.size() - page >= headSize && std::memcmp(&content[page], "OggS", 4) == 0)
    {
        auto* head = reinterpret_cast<unsigned char*>(&content[page]);
        size_t parts = head[headSize - 1], bodySize = 0;
        for (size_t i = 0; i < parts && page + headSize + i < content.size(); ++i)
        {
            bodySize += head[headSize + i];
        }
        size_t size = headSize + parts + bodySize;
        if (size > content.size() - page)
        {
            break;
        }
        uint32_t given, right;
        std::memcpy(&given, head + checksumPlace, sizeof(given));
        ogg_page whole{head, long(headSize + parts), head + headSize + parts, long(bodySize)};
        ogg_page_checksum_set(&whole);
        std::memcpy(&right, head + checksumPlace, sizeof(right));
        if (given != right)
        {
            break;
        }
        page += size;
    }
    return page;
}
}

OggFile::OggFile(std::vector<std::byte> content) : Content(std::move(content))
{
    Content.resize(MeasurePages(Content));
    Rewind();
}

// The decoder begins anew. Its own way back would first look for the end of the file, and for the streams on the way.
void OggFile::Rewind()
{
    ov_clear(&Decoder);
    Position = 0;
    Channels = 0;
    if (ov_open_callbacks(this, &Decoder, nullptr, 0, {ReadContent, nullptr, nullptr, nullptr}) == 0)
    {
        const vorbis_info& info = *ov_info(&Decoder, -1);
        Rate = int32_t(info.rate);
        Channels = info.channels <= 2 ? info.channels : 0;
    }
}

size_t OggFile::Read(std::span<AudioFrame> frames)
{
    size_t count = 0;
    while (Channels != 0 && count < frames.size())
    {
        float** sides = nullptr;
        int stream = 0;
        long more = ov_read_float(&Decoder, &sides, int(frames.size() - count), &stream);
        if (more == OV_HOLE) // whoever cut the file left out something
        {
            continue;
        }
        if (more < 0 || stream != 0)
        {
            Channels = 0;
            break;
        }
        if (more == 0)
        {
            break;
        }
        for (long i = 0; i < more; ++i)
        {
            frames[count++] = {ToSample(sides[0][i]), ToSample(sides[Channels - 1][i])};
        }
    }
    return count;
}

size_t OggFile::ReadContent(void* target, size_t size, size_t count, void* file)
{
    auto& self = *static_cast<OggFile*>(file);
    size_t bytes = std::min(size * count, self.Content.size() - self.Position);
    std::copy_n(self.Content.data() + self.Position, bytes, static_cast<std::byte*>(target));
    self.Position += bytes;
    return bytes / size;
}
