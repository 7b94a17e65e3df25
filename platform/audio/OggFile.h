#pragma once

#include "platform/audio/AudioFile.h"

#include <vorbis/codec.h>

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

// A single Vorbis stream.
class OggFile final : public AudioFile
{
public:
    explicit OggFile(std::vector<std::byte> content);
    ~OggFile() override { ov_clear(&Decoder); }

    // False for a file of another kind, and for one that is damaged at its beginning.
    bool IsOpen() const { return Channels != 0; }

    int32_t GetRate() const override { return Rate; }
    size_t Read(std::span<AudioFrame> frames) override;
    void Rewind() override { ov_pcm_seek(&Decoder, 0); }

private:
    static size_t ReadContent(void* target, size_t size, size_t count, void* file);
    static int SeekContent(void* file, ogg_int64_t offset, int origin);
    static long TellContent(void* file);

    std::vector<std::byte> Content;
    size_t Position = 0; // of the decoder, in the content
    OggVorbis_File Decoder{};
    int32_t Rate = 0;
    int32_t Channels = 0;
};
