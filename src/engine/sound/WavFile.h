#pragma once

#include "engine/Result.h"

#include <cstdint>
#include <filesystem>
#include <vector>

namespace warren {

// Samples of 16 bits, those of the channels in turn.
struct SoundSamples {
    int channels = 1;
    int rate = 44100;
    std::vector<int16_t> values;
};

// WAV files of 16-bit integer samples in one or two channels, which is all that our content has.
Result<SoundSamples> ReadWav(const std::filesystem::path& file);

} // namespace warren
