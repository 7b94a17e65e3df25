#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

// One moment of sound, for both ears.
struct AudioFrame
{
    int16_t Left, Right;
};

// From -1 to 1; what is louder is cut off.
int16_t ToSample(float value);

// Music or a sound, decoded as it is asked for.
class AudioFile
{
public:
    // By its content, an OGG or WAV file in mono or stereo; null for anything else.
    static std::unique_ptr<AudioFile> Open(std::vector<std::byte> content);

    virtual ~AudioFile() = default;

    // Frames a second.
    virtual int32_t GetRate() const = 0;

    // Answers how many frames it has filled: fewer than there is room for only at the end, or where the damage begins.
    virtual size_t Read(std::span<AudioFrame> frames) = 0;

    // The next frame is the first one again.
    virtual void Rewind() = 0;
};
