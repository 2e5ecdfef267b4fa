#pragma once

#include "engine/Result.h"

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <optional>
#include <span>

namespace warren {

// Records samples into a WAV file of 16 bits.
class AudioWriter {
public:
    static constexpr int OutputRate = 44100;
    static constexpr int HeaderSize = 44;

    // Replaces the file, and ends the recording that was under way.
    void StartWriting(const std::filesystem::path& file, int channels = 2);

    // From -1 to 1, those of the channels in turn; what is louder is cut off there. Nothing unless a file was started.
    void Write(std::span<const float> samples);

    // Only now is the file complete. Tells when not everything could be written.
    [[nodiscard]] std::optional<Failure> EndWriting();

private:
    void WriteHeader();

    std::filesystem::path _file;
    std::ofstream _stream;
    int _channels = 2;
    uint32_t _dataSize = 0;
};

} // namespace warren
