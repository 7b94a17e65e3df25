#pragma once

#include <cstdint>
#include <span>
#include <string>

// The bytes of a WAV file with 16 bits for each sample. Those of one moment, from left to right, stand together.
std::string MakeWavFile(std::span<const int16_t> samples, uint32_t rate, uint16_t channels);
