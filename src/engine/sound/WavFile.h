#pragma once

#include "engine/Result.h"

#include <cstdint>
#include <filesystem>
#include <vector>

namespace warren {

// 16-bit samples, with interleaved channels.
struct SoundSamples {
    int channels = 1;
    int rate = 44100;
    std::vector<int16_t> values;
};

// Reads a WAV file with 16-bit integer samples in one or two channels.
Result<SoundSamples> ReadWav(const std::filesystem::path& file);

} // namespace warren
