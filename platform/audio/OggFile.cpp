#include "platform/audio/OggFile.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

static int16_t ToSample(float value)
{
    return int16_t(std::lrint(std::clamp(value * 32767, -32768.0f, 32767.0f)));
}

OggFile::OggFile(std::vector<std::byte> content) : Content(std::move(content))
{
    if (ov_open_callbacks(this, &Decoder, nullptr, 0, {ReadContent, SeekContent, nullptr, TellContent}) != 0)
    {
        return;
    }
    const vorbis_info& info = *ov_info(&Decoder, 0);
    if (ov_streams(&Decoder) == 1 && (info.channels == 1 || info.channels == 2))
    {
        Rate = int32_t(info.rate);
        Channels = info.channels;
    }
}

size_t OggFile::Read(std::span<AudioFrame> frames)
{
    size_t count = 0;
    while (count < frames.size())
    {
        float** sides = nullptr;
        int stream = 0;
        long more = ov_read_float(&Decoder, &sides, int(frames.size() - count), &stream);
        if (more == OV_HOLE) // goes on behind what is damaged
        {
            continue;
        }
        if (more <= 0)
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

int OggFile::SeekContent(void* file, ogg_int64_t offset, int origin)
{
    auto& self = *static_cast<OggFile*>(file);
    ogg_int64_t size = ogg_int64_t(self.Content.size());
    ogg_int64_t start = origin == SEEK_SET ? 0 : origin == SEEK_END ? size : ogg_int64_t(self.Position);
    if (offset < -start || offset > size - start)
    {
        return -1;
    }
    self.Position = size_t(start + offset);
    return 0;
}

long OggFile::TellContent(void* file)
{
    return long(static_cast<OggFile*>(file)->Position);
}
