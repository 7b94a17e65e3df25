#pragma once

#include "platform/audio/AudioFile.h"

// Samples of any size, or those that a common compression has left. They are decoded at once.
class WavFile final : public AudioFile
{
public:
    explicit WavFile(std::vector<std::byte> content);

    // False for a file of another kind, and for one without samples.
    bool IsOpen() const { return !Frames.empty(); }

    int32_t GetRate() const override { return Rate; }
    size_t Read(std::span<AudioFrame> frames) override;
    void Rewind() override { Next = 0; }

private:
    std::vector<AudioFrame> Frames;
    size_t Next = 0;
    int32_t Rate = 0;
};
