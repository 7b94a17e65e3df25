#pragma once

#include "platform/audio/AudioFile.h"

#include <vorbis/codec.h>

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

// A Vorbis stream. What follows the first one, or the first damage, is not there.
class OggFile final : public AudioFile
{
public:
    explicit OggFile(std::vector<std::byte> content);
    ~OggFile() override { ov_clear(&Decoder); }

    // False for a file of another kind, and for one that is damaged at its beginning.
    bool IsOpen() const { return Channels != 0; }

    int32_t GetRate() const override { return Rate; }
    size_t Read(std::span<AudioFrame> frames) override;
    void Rewind() override;

private:
    static size_t ReadContent(void* target, size_t size, size_t count, void* file);

    std::vector<std::byte> Content;
    size_t Position = 0; // of the decoder, in the content
    OggVorbis_File Decoder{};
    int32_t Rate = 0;
    int32_t Channels = 0; // none once the decoder has failed: it may crash when it is asked again
};
