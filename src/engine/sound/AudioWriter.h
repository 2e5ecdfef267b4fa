#pragma once

#include "engine/Result.h"

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <optional>
#include <span>

namespace warren {

// Records sound into a 16-bit WAV file.
class AudioWriter {
public:
    static constexpr int OutputRate = 44100;
    static constexpr int HeaderSize = 44;

    // Creates or replaces the file. If another recording is running, call EndWriting first.
    void StartWriting(const std::filesystem::path& file, int channels = 2);

    // Samples are from -1 to 1, with interleaved channels. Louder ones are clipped. Does nothing if no recording is
    // running.
    void Write(std::span<const float> samples);

    // Completes the file. Returns an error if not everything could be written.
    [[nodiscard]] std::optional<Failure> EndWriting();

private:
    void WriteHeader();

    std::filesystem::path _file;
    std::ofstream _stream;
    int _channels = 2;
    uint32_t _dataSize = 0;
};

} // namespace warren
