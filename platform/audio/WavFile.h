#pragma once

#include "platform/audio/AudioFile.h"

class ByteReader;

// Uncompressed samples of 8 to 32 bits.
class WavFile final : public AudioFile
{
public:
    explicit WavFile(std::vector<std::byte> content);

    // False for a file of another kind, and for one without samples.
    bool IsOpen() const { return !Samples.empty(); }

    int32_t GetRate() const override { return Rate; }
    size_t Read(std::span<AudioFrame> frames) override;
    void Rewind() override { Next = 0; }

private:
    bool ReadFormat(ByteReader& reader);
    int16_t GetSample(size_t position) const;

    std::vector<std::byte> Content;
    std::span<const std::byte> Samples; // whole frames
    size_t Next = 0;
    int32_t Rate = 0;
    size_t Channels = 0;
    size_t SampleBytes = 0;
};
