/*
 * Turns the bytes of a WAV file into samples in one pass over its chunks, and returns a Failure at
 * the first obstacle. The format chunk has to come before the data chunk, because it tells how
 * many channels a frame has. The first data chunk after it ends the search.
 */
#include "engine/sound/WavFile.h"

#include "engine/Files.h"

#include <algorithm>
#include <cstring>
#include <string_view>

namespace warren {

namespace {

// Reads a little-endian number of up to four bytes, which the caller has checked to exist. The
// bytes 44 AC 00 00 give 0xAC44, which is 44100.
uint32_t NumberAt(std::string_view bytes, size_t place, size_t size) {
    uint32_t number = 0;
    for (size_t i = 0; i < size; ++i)
        number |= uint32_t(static_cast<uint8_t>(bytes[place + i])) << (8 * i);
    return number;
}

} // namespace

Result<SoundSamples> ReadWav(const std::filesystem::path& file) {
    std::string content;
    if (const std::error_code error = Files::Read(file, content))
        return Failure{file.string() + ": " + error.message()};

    const std::string_view bytes = content;
    if (bytes.size() < 12 || bytes.substr(0, 4) != "RIFF" || bytes.substr(8, 4) != "WAVE")
        return Failure{file.string() + " is not a WAV file"};

    SoundSamples samples;
    bool hasFormat = false;
    for (size_t place = 12; place + 8 <= bytes.size();) {
        const std::string_view name = bytes.substr(place, 4);
        // A size beyond the end of the file is cut to the bytes that are left.
        const size_t size = std::min<size_t>(NumberAt(bytes, place + 4, 4), bytes.size() - place - 8);
        place += 8;
        if (name == "fmt " && size >= 16) {
            samples.channels = static_cast<int>(NumberAt(bytes, place + 2, 2));
            samples.rate = static_cast<int>(NumberAt(bytes, place + 4, 4));
            const bool isInteger16 = NumberAt(bytes, place, 2) == 1 && NumberAt(bytes, place + 14, 2) == 16;
            if (!isInteger16 || samples.channels < 1 || samples.channels > 2 || samples.rate < 1)
                return Failure{file.string() + ": 16-bit samples in one or two channels are expected"};
            hasFormat = true;
        } else if (name == "data" && hasFormat) {
            const auto frameSize = static_cast<size_t>(samples.channels) * sizeof(int16_t);
            // Drops an incomplete last frame: 10 bytes in stereo are 2 frames of 4 bytes, so 4
            // values.
            samples.values.resize(size / frameSize * static_cast<size_t>(samples.channels));
            if (!samples.values.empty())
                std::memcpy(samples.values.data(), &bytes[place], samples.values.size() * sizeof(int16_t));
            return samples;
        }
        // Chunks are padded to an even length, which their size doesn't include.
        place += size + size % 2;
    }
    return Failure{file.string() + " has no samples"};
}

} // namespace warren
