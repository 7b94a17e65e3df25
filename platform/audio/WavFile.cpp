#include "platform/audio/WavFile.h"

#include <algorithm>
#include <cstring>
#include <SDL2/SDL_audio.h>

namespace
{
// Makes the sizes in the file those of its bytes. A recorder that streams writes the largest numbers there, and the
// decoder would make room for all that they promise.
void CutSizes(std::span<std::byte> content)
{
    constexpr size_t riffHead = 12, chunkHead = 8, sizePlace = 4;
    if (content.size() < riffHead)
    {
        return;
    }
    std::memset(&content[sizePlace], 0, sizeof(uint32_t)); // then it looks for the end itself
    for (size_t chunk = riffHead; chunk + chunkHead <= content.size();)
    {
        uint32_t size;
        std::memcpy(&size, &content[chunk + sizePlace], sizeof(size));
        size = uint32_t(std::min<size_t>(size, content.size() - chunk - chunkHead));
        std::memcpy(&content[chunk + sizePlace], &size, sizeof(size));
        chunk += chunkHead + size + size % 2;
    }
}

int16_t ReadSample(const Uint8* sample, SDL_AudioFormat format)
{
    if (format == AUDIO_U8)
    {
        return int16_t((int(*sample) - 128) * 256);
    }
    if (SDL_AUDIO_ISFLOAT(format))
    {
        float value;
        std::memcpy(&value, sample, sizeof(value));
        return ToSample(value);
    }
    int16_t highest; // what a finer sample has below it is lost
    std::memcpy(&highest, sample + SDL_AUDIO_BITSIZE(format) / 8 - sizeof(highest), sizeof(highest));
    return highest;
}
}

WavFile::WavFile(std::vector<std::byte> content)
{
    CutSizes(content);
    SDL_AudioSpec format{};
    Uint8* samples = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(content.data(), int(content.size())), 1, &format, &samples, &size))
    {
        return;
    }
    if (format.channels == 1 || format.channels == 2)
    {
        const size_t sampleSize = SDL_AUDIO_BITSIZE(format.format) / 8, frameSize = sampleSize * format.channels;
        Rate = format.freq;
        Frames.resize(size / frameSize);
        for (size_t i = 0; i < Frames.size(); ++i)
        {
            const Uint8* left = samples + i * frameSize;
            Frames[i] = {ReadSample(left, format.format), ReadSample(left + frameSize - sampleSize, format.format)};
        }
    }
    SDL_FreeWAV(samples);
}

size_t WavFile::Read(std::span<AudioFrame> frames)
{
    const size_t count = std::min(frames.size(), Frames.size() - Next);
    std::copy_n(Frames.begin() + ptrdiff_t(Next), count, frames.begin());
    Next += count;
    return count;
}
