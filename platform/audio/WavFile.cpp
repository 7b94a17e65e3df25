#include "platform/audio/WavFile.h"

#include "Lib_Base/Inc/ByteReader.h"

namespace
{
constexpr uint32_t FormatChunk = 0x20746D66; // "fmt "
constexpr uint32_t DataChunk = 0x61746164;   // "data"
}

WavFile::WavFile(std::vector<std::byte> content) : Content(std::move(content))
{
    ByteReader reader(Content);
    reader.Skip(12); // "RIFF", the size, "WAVE"
    while (reader.Left() > 0)
    {
        auto chunk = reader.Read<uint32_t>();
        size_t size = reader.Read<uint32_t>();
        size = std::min(size, reader.Left()); // whoever recorded it may not have known the end
        size_t end = reader.GetPosition() + size + size % 2;
        if (chunk == FormatChunk && !ReadFormat(reader))
        {
            return;
        }
        if (chunk == DataChunk && Channels != 0)
        {
            Samples = reader.ReadBytes(size - size % (Channels * SampleBytes));
            return;
        }
        reader.Seek(end);
    }
}

bool WavFile::ReadFormat(ByteReader& reader)
{
    constexpr uint16_t plain = 1, extensible = 0xFFFE;
    auto kind = reader.Read<uint16_t>();
    auto channels = reader.Read<uint16_t>();
    Rate = reader.Read<int32_t>();
    reader.Skip(6); // follows from the rest
    auto bits = reader.Read<uint16_t>();
    if (kind == extensible)
    {
        reader.Skip(8);
        kind = reader.Read<uint16_t>();
    }
    bool isKnown = kind == plain && (channels == 1 || channels == 2) && bits % 8 == 0 && bits >= 8 && bits <= 32;
    Channels = isKnown ? channels : 0;
    SampleBytes = bits / 8;
    return isKnown;
}

size_t WavFile::Read(std::span<AudioFrame> frames)
{
    size_t frameBytes = Channels * SampleBytes;
    size_t count = std::min(frames.size(), (Samples.size() - Next) / frameBytes);
    for (AudioFrame& frame : frames.first(count))
    {
        frame = {GetSample(Next), GetSample(Next + (Channels - 1) * SampleBytes)};
        Next += frameBytes;
    }
    return count;
}

int16_t WavFile::GetSample(size_t position) const
{
    if (SampleBytes == 1)
    {
        return int16_t((int(Samples[position]) - 128) * 256);
    }
    int16_t highest; // what a finer sample has below it is lost
    std::memcpy(&highest, &Samples[position + SampleBytes - sizeof(highest)], sizeof(highest));
    return highest;
}
