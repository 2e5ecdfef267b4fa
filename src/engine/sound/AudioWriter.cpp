/*
 * Writes float samples as a WAV file of 16-bit integers. StartWriting puts a header without a data
 * size at the front, Write appends samples and counts their bytes, and EndWriting overwrites the
 * header with the final size. Without that last step the header would announce no sound.
 */
#include "engine/sound/AudioWriter.h"

#include <algorithm>
#include <array>
#include <string>

namespace warren {

namespace {

// Lowest byte first, as WAV requires: 44100 is 0xAC44 and becomes 44 AC.
void AppendNumber(std::string& bytes, uint32_t number, int size) {
    for (int i = 0; i < size; ++i)
        bytes += static_cast<char>(number >> (8 * i) & 0xff);
}

} // namespace

void AudioWriter::StartWriting(const std::filesystem::path& file, int channels) {
    _stream = std::ofstream(file, std::ios::binary | std::ios::trunc);
    _file = file;
    _channels = channels;
    _dataSize = 0;
    WriteHeader();
}

void AudioWriter::Write(std::span<const float> samples) {
    if (!_stream.is_open())
        return;
    std::array<char, 8192> bytes;
    while (!samples.empty()) {
        // Converts at most 4096 samples at a time, two bytes for each.
        const size_t count = std::min(samples.size(), bytes.size() / 2);
        for (size_t i = 0; i < count; ++i) {
            // Clamped first, because a louder sample wouldn't fit into 16 bits. 1 becomes 32767
            // and -1 becomes -32767.
            const auto value = static_cast<int16_t>(std::clamp(samples[i], -1.f, 1.f) * 32767);
            bytes[2 * i] = static_cast<char>(value & 0xff);
            bytes[2 * i + 1] = static_cast<char>(value >> 8);
        }
        _stream.write(bytes.data(), static_cast<std::streamsize>(2 * count));
        _dataSize += static_cast<uint32_t>(2 * count);
        samples = samples.subspan(count);
    }
}

std::optional<Failure> AudioWriter::EndWriting() {
    _stream.seekp(0);
    WriteHeader(); // again, now that the size is known
    _stream.close();
    // Checked after closing, because buffered data may fail to be written as late as that.
    if (!_stream)
        return Failure{_file.string() + " could not be written"};
    return std::nullopt;
}

void AudioWriter::WriteHeader() {
    const auto channels = static_cast<uint32_t>(_channels);
    std::string header = "RIFF";
    // The size leaves out the first 8 bytes: 100 bytes of samples give 136.
    AppendNumber(header, HeaderSize - 8 + _dataSize, 4);
    header += "WAVEfmt ";
    AppendNumber(header, 16, 4);
    AppendNumber(header, 1, 2); // format: integer samples
    AppendNumber(header, channels, 2);
    AppendNumber(header, OutputRate, 4);
    AppendNumber(header, OutputRate * channels * 2, 4);
    AppendNumber(header, channels * 2, 2);
    AppendNumber(header, 16, 2);
    header += "data";
    AppendNumber(header, _dataSize, 4);
    _stream.write(header.data(), HeaderSize);
}

} // namespace warren
