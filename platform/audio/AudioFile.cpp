/*
 * Chooses the decoder by the first bytes of the content and hands it out only when it has opened
 * with a playable rate, so callers see the common interface or null.
 */
#include "platform/audio/AudioFile.h"

#include "platform/audio/OggFile.h"
#include "platform/audio/WavFile.h"

#include <algorithm>
#include <cmath>
#include <cstring>

int16_t ToSample(float value)
{
    // Cut before the conversion, which could not hold more: 1.5 gives 49150.5 and becomes 32767,
    // while -1 gives -32767.
    return int16_t(std::lrint(std::clamp(value * 32767, -32768.0f, 32767.0f)));
}

template <typename File>
static std::unique_ptr<AudioFile> OpenAs(std::vector<std::byte> content)
{
    constexpr int32_t lowestRate = 4000, highestRate = 192'000;
    auto file = std::make_unique<File>(std::move(content));
    bool isPlayable = file->IsOpen() && file->GetRate() >= lowestRate && file->GetRate() <= highestRate;
    return isPlayable ? std::move(file) : nullptr;
}

std::unique_ptr<AudioFile> AudioFile::Open(std::vector<std::byte> content)
{
    bool isWav = content.size() > 4 && std::memcmp(content.data(), "RIFF", 4) == 0;
    return isWav ? OpenAs<WavFile>(std::move(content)) : OpenAs<OggFile>(std::move(content));
}
