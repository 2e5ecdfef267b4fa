/*
 * Adds echo to finished channels, sets their volume and cuts their silent end. `AddRoom` works on
 * one channel, while the other two treat all channels of a sound together, so that their balance
 * and common length are kept. `TrimEnd` compares samples with a fixed level, so where it cuts
 * depends on the volume that `MatchLoudness` has set before.
 */
#include "SoundFinish.h"

#include "SoundFilter.h"
#include "SoundMath.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

namespace {

// Simulates the echo of a room: four delay lines with feedback, followed by two all-pass filters that make it dense.
class Room {
public:
    Room(double feedback, size_t spread) : _feedback(feedback) {
        // These are samples, not seconds, so another sample rate would change the size of the
        // room.
        constexpr std::array<size_t, 4> EchoTimes = {1116, 1277, 1422, 1557};
        constexpr std::array<size_t, 2> DiffuserTimes = {556, 225};
        for (size_t i = 0; i < _echoes.size(); ++i)
            _echoes[i].samples.resize(EchoTimes[i] + spread);
        for (size_t i = 0; i < _diffusers.size(); ++i)
            _diffusers[i].samples.resize(DiffuserTimes[i] + spread);
    }

    // Returns only the echo, without the input. It is silent at first, until the shortest delay
    // line has gone round once.
    double Echo(double input) {
        double wet = 0;
        for (Line& echo : _echoes) {
            double& sample = echo.samples[echo.place];
            wet += sample;
            // Smooths what is fed back, so the echo loses more of its high tones on each round.
            echo.dull += 0.55 * (sample - echo.dull);
            sample = input + _feedback * echo.dull;
            echo.Advance();
        }
        for (Line& diffuser : _diffusers) {
            double& sample = diffuser.samples[diffuser.place];
            // `sample` is a reference that is overwritten next, but the output needs the old value
            // too.
            const double late = sample;
            sample = wet + 0.5 * late;
            wet = late - 0.5 * sample;
            diffuser.Advance();
        }
        return wet;
    }

private:
    struct Line {
        std::vector<double> samples;
        size_t place = 0;
        double dull = 0;

        void Advance() { place = place + 1 == samples.size() ? 0 : place + 1; }
    };

    double _feedback;
    std::array<Line, 4> _echoes;
    std::array<Line, 2> _diffusers;
};

// The volume of the loudest section with `window` samples. Frequencies below `lowest`, in Hertz, count
// less, as for the human ear.
double Loudness(const std::vector<Channel>& channels, size_t window, double lowest) {
    double loudest = 0;
    for (const Channel& channel : channels) {
        // Both ends of the range are equal, so the cutoff stays fixed, but `MoveTo` is still
        // needed to compute the coefficients.
        SoundFilter ear(SoundFilter::Kind::High, {lowest, lowest}, 0.5);
        ear.MoveTo(0);
        double sum = 0;
        for (size_t i = 0; i < channel.size(); ++i) {
            const double sample = ear.Apply(channel[i]);
            sum += sample * sample;
            if ((i + 1) % window == 0 || i + 1 == channel.size()) {
                loudest = std::max(loudest, sum / static_cast<double>(window));
                sum = 0;
            }
        }
    }
    return std::sqrt(loudest);
}

// Converts decibels to a factor: -20 becomes 0.1.
double Decibels(double value) {
    return Exp2(value * Log2(10) / 20);
}

} // namespace

void AddRoom(Channel& channel, double share, bool isLoop, size_t spread) {
    Room room(isLoop ? 0.8 : 0.66, spread);
    if (isLoop) {
        // Starts with the echo of the loop's end, because that can still be heard at its beginning.
        for (size_t i = channel.size() - std::min(channel.size(), SampleAt(3)); i < channel.size(); ++i)
            room.Echo(channel[i]);
    } else {
        // Makes space for the echo to fade away. A loop must keep its length instead.
        channel.resize(channel.size() + SampleAt(0.35));
    }
    for (double& sample : channel)
        sample += 0.25 * share * room.Echo(sample);
}

void MatchLoudness(std::vector<Channel>& channels, double difference, bool isMusic) {
    constexpr double LoudestMoment = -15;
    constexpr double WholeMusic = -26;
    constexpr double HighestPeak = 0.8;
    double peak = 0;
    for (const Channel& channel : channels) {
        for (const double sample : channel)
            peak = std::max(peak, std::abs(sample));
    }
    // Silence can't be made louder, and would lead to a division by zero below.
    if (peak == 0)
        return;
    // For music, the window is the whole channel, which makes the result an average.
    const double loudness =
        isMusic ? Loudness(channels, channels[0].size(), 40) : Loudness(channels, SampleAt(0.05), 180);
    const double common = isMusic ? WholeMusic : LoudestMoment;
    // The peak limit takes precedence over the loudness. With loudness 0.1, peak 0.5 and no
    // difference, -15 decibels would need a factor of 1.78, but the limit allows only 1.6.
    const double volume = std::min(Decibels(common + difference) / loudness, HighestPeak / peak);
    for (Channel& channel : channels) {
        for (double& sample : channel)
            sample *= volume;
    }
}

void TrimEnd(std::vector<Channel>& channels) {
    constexpr double Inaudible = 0.0007;
    size_t size = 0;
    for (const Channel& channel : channels) {
        const auto last =
            std::find_if(channel.rbegin(), channel.rend(), [](double sample) { return std::abs(sample) > Inaudible; });
        // Counts the samples up to the last audible one, or 0 if there is none. The longest
        // channel decides for all.
        size = std::max(size, static_cast<size_t>(channel.rend() - last));
    }
    for (Channel& channel : channels) {
        channel.resize(size);
        const size_t fade = std::min(size, SampleAt(0.01));
        // Runs backwards from the end, so the very last sample becomes 0.
        for (size_t i = 0; i < fade; ++i)
            channel[size - 1 - i] *= static_cast<double>(i) / static_cast<double>(fade);
    }
}

} // namespace warren
