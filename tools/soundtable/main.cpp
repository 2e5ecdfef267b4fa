// Prints measurements of sounds, to compare many of them, or to work on them without listening:
//
//     soundtable build/release/content/sounds/*.wav
//
// `level` is the volume of the loudest twentieth of a second, and `attack` is the time until it begins. `edge` is the
// highest sample at either end, which is heard as a click; for a loop, it is the jump from its end to its beginning.
// `bright` is the centre of the spectrum, and `tone` its strongest frequency.

#include "engine/sound/WavFile.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdio>
#include <numbers>

using namespace warren;

namespace {

constexpr size_t SpectrumSize = 8192;

using Complex = std::complex<double>;

// A fast Fourier transform. The size must be a power of two.
void Transform(std::vector<Complex>& values) {
    const size_t size = values.size();
    for (size_t i = 1, j = 0; i < size; ++i) {
        size_t bit = size >> 1;
        for (; j & bit; bit >>= 1)
            j ^= bit;
        j ^= bit;
        if (i < j)
            std::swap(values[i], values[j]);
    }
    for (size_t length = 2; length <= size; length *= 2) {
        const Complex turn = std::polar(1., -2 * std::numbers::pi / static_cast<double>(length));
        for (size_t start = 0; start < size; start += length) {
            Complex factor = 1;
            for (size_t i = start; i < start + length / 2; ++i, factor *= turn) {
                const Complex odd = values[i + length / 2] * factor;
                values[i + length / 2] = values[i] - odd;
                values[i] += odd;
            }
        }
    }
}

struct Spectrum {
    double center = 0;
    double strongest = 0;
};

Spectrum SpectrumOf(const std::vector<double>& samples, double rate) {
    std::vector<double> powers(SpectrumSize / 2);
    for (size_t start = 0; start < samples.size(); start += SpectrumSize / 2) {
        std::vector<Complex> window(SpectrumSize);
        for (size_t i = 0; i < SpectrumSize && start + i < samples.size(); ++i) {
            const double angle = 2 * std::numbers::pi * static_cast<double>(i) / SpectrumSize;
            window[i] = samples[start + i] * (0.5 - 0.5 * std::cos(angle));
        }
        Transform(window);
        for (size_t i = 0; i < powers.size(); ++i)
            powers[i] += std::norm(window[i]);
    }
    const double width = rate / SpectrumSize;
    double sum = 0;
    double weighted = 0;
    for (size_t i = 1; i < powers.size(); ++i) {
        sum += powers[i];
        weighted += powers[i] * static_cast<double>(i) * width;
    }
    const auto highest = std::max_element(powers.begin() + 1, powers.end()) - powers.begin();
    return {sum > 0 ? weighted / sum : 0, static_cast<double>(highest) * width};
}

double Decibels(double value) {
    return 20 * std::log10(std::max(value, 1e-6));
}

void Measure(const std::filesystem::path& file) {
    const Result<SoundSamples> wav = ReadWav(file);
    if (!wav) {
        std::printf("%s\n", wav.Error().c_str());
        return;
    }
    const auto channels = static_cast<size_t>(wav->channels);
    double peak = 0;
    std::vector<double> samples;
    for (size_t i = 0; i + channels <= wav->values.size(); i += channels) {
        double sum = 0;
        for (size_t channel = 0; channel < channels; ++channel) {
            const double value = wav->values[i + channel] / 32768.;
            peak = std::max(peak, std::abs(value));
            sum += value;
        }
        samples.push_back(sum / wav->channels);
    }
    if (samples.empty())
        return;

    const auto window = static_cast<size_t>(wav->rate / 20);
    double loudest = 0;
    size_t loudestStart = 0;
    for (size_t start = 0; start < samples.size(); start += window / 10) {
        double sum = 0;
        for (size_t i = start; i < std::min(samples.size(), start + window); ++i)
            sum += samples[i] * samples[i];
        if (sum > loudest * 1.02) {
            loudest = sum;
            loudestStart = start;
        }
    }
    const bool isLoop = std::abs(samples.back()) > 0.001;
    const double edge = isLoop ? std::abs(samples.back() - samples.front())
                               : std::max(std::abs(samples.front()), std::abs(samples.back()));
    const Spectrum spectrum = SpectrumOf(samples, wav->rate);
    std::printf("%-24s %7.2f s %6.1f dB peak %6.1f dB level %5.0f ms attack %7.4f edge %6.0f Hz bright %6.0f Hz tone\n",
                file.stem().c_str(), static_cast<double>(samples.size()) / wav->rate, Decibels(peak),
                Decibels(std::sqrt(loudest / static_cast<double>(window))),
                1000. * static_cast<double>(loudestStart) / wav->rate, edge, spectrum.center, spectrum.strongest);
}

} // namespace

int main(int count, char** files) {
    if (count < 2)
        std::fprintf(stderr, "usage: soundtable FILE.wav...\n");
    for (int i = 1; i < count; ++i)
        Measure(files[i]);
    return count < 2;
}
