/*
 * Puts a RIFF head of 44 bytes before the samples, which follow as they lie in memory.
 */
#include "practice/formats/WavFile.h"

#include "practice/formats/FileWriter.h"

std::string MakeWavFile(std::span<const int16_t> samples, uint32_t rate, uint16_t channels)
{
    uint16_t frameBytes = uint16_t(channels * sizeof(int16_t));
    PracticeFileWriter file(0);
    auto writeName = [&](const char* name) { file.WriteBytes(std::as_bytes(std::span(name, 4))); };
    writeName("RIFF");
    // The size leaves out the first 8 bytes: 4 for WAVE, 24 for the format and 8 for the head of
    // the data make 36.
    file.Write(uint32_t(36 + samples.size_bytes()));
    writeName("WAVE");
    writeName("fmt ");
    file.Write(uint32_t(16));
    file.Write(uint16_t(1)); // not compressed
    file.Write(channels);
    file.Write(rate);
    file.Write(rate * frameBytes);
    file.Write(frameBytes);
    file.Write(uint16_t(16));
    writeName("data");
    file.Write(uint32_t(samples.size_bytes()));
    file.WriteBytes(std::as_bytes(samples));
    return file.Finish();
}
