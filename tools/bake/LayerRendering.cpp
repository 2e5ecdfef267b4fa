#include "LayerRendering.h"

#include "SoundFilter.h"
#include "SoundMath.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

namespace {

constexpr size_t Block = 32; // number of samples between two updates of values that change slowly

// Adjusts a rate to a whole number of cycles in the loop, so that it repeats without a click.
double Fitting(double rate, double loopLength) {
    return loopLength > 0 ? std::max(1., std::round(rate * loopLength)) / loopLength : rate;
}

// The volume of a tone over time: it rises, stays constant and fades.
class Envelope {
public:
    Envelope(const SoundLayer& layer, double decayFactor, double held)
        : _attack(SampleAt(layer.attack)), _hold(SampleAt(layer.hold + held)),
          _decay(SampleAt(layer.decay * decayFactor)), _fall(Exp2(-10 / std::max(1., static_cast<double>(_decay)))) {}

    size_t Length() const { return _attack + _hold + _decay; }

    // How far pitch and filters have moved from the beginning of their range (0) to its end (1). They reach the end
    // while the tone can still be heard.
    double Progress(size_t sample) const {
        const double arrival = static_cast<double>(_attack + _hold) + 0.35 * static_cast<double>(_decay);
        return std::min(1., static_cast<double>(sample) / arrival);
    }

    // The volume at this sample. Must be called for each sample in turn. Falls to 0 at `end`.
    double TakeGain(size_t sample, size_t end) {
        if (sample < _attack) {
            const double rise = static_cast<double>(sample) / static_cast<double>(_attack);
            return rise * rise * (3 - 2 * rise);
        }
        if (sample < _attack + _hold)
            return 1;
        _fallen *= _fall;
        const double left = static_cast<double>(end - sample) / static_cast<double>(_decay);
        return _fallen * std::min(1., 8 * left);
    }

private:
    size_t _attack;
    size_t _hold;
    size_t _decay;
    double _fall; // factor by which the volume falls in each sample of the decay
    double _fallen = 1;
};

void ApplyFilters(std::vector<double>& samples, const SoundLayer& layer, const Envelope& envelope) {
    std::array<SoundFilter, 3> filters = {SoundFilter(SoundFilter::Kind::Low, layer.low, 0.7),
                                          SoundFilter(SoundFilter::Kind::Band, layer.band, layer.resonance),
                                          SoundFilter(SoundFilter::Kind::High, layer.high, 0.7)};
    for (SoundFilter& filter : filters) {
        if (!filter.IsOn())
            continue;
        for (size_t i = 0; i < samples.size(); ++i) {
            if (i % Block == 0)
                filter.MoveTo(envelope.Progress(i));
            samples[i] = filter.Apply(samples[i]);
        }
    }
}

void ApplyTremolo(std::vector<double>& samples, SoundLayer::Swing tremolo, double loopLength) {
    const double rate = Fitting(tremolo.rate, loopLength);
    for (size_t i = 0; i < samples.size() && tremolo.depth > 0; ++i) {
        const double swing = Sine(std::fmod(static_cast<double>(i) / SampleRate * rate, 1));
        samples[i] *= 1 - tremolo.depth * (0.5 + 0.5 * swing);
    }
}

class LayerRendering {
public:
    LayerRendering(const SoundLayer& layer, const SoundNote* note, double loopLength, int32_t seed)
        : _layer(layer), _loopLength(loopLength), _loopSize(layer.isDrone ? SampleAt(loopLength) : 0), _seed(seed),
          _random(seed), _pitch(note ? note->pitch : 1), _held(note && layer.isHeld ? note->length : 0),
          _ringing(note && !layer.isHeld ? RingingOf(note->pitch) : 1), _whole(layer, _ringing, _held) {}

    std::vector<double> Render() {
        std::vector<double> samples(_loopSize ? 2 * _loopSize : _whole.Length());
        for (const SoundLayer::Partial& partial : _layer.partials)
            AddPartial(partial, samples);
        ApplyFilters(samples, _layer, _whole);
        ApplyTremolo(samples, _layer.tremolo, _loopSize ? _loopLength : 0);
        // A loop is rendered twice, because the filters need the first pass to settle. Keeps only the second pass,
        // which repeats without a click.
        samples.erase(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(_loopSize));
        return samples;
    }

private:
    // The factor for the decay of a struck note: high notes are shorter.
    static double RingingOf(double pitch) { return std::clamp(Exp2(0.45 * Log2(440 / pitch)), 0.4, 2.); }

    bool IsNoise() const { return _layer.wave == SoundLayer::Wave::Noise; }

    void AddPartial(const SoundLayer::Partial& partial, std::vector<double>& samples) {
        double pitch = _layer.pitch.from * _pitch * partial.ratio;
        if (_loopSize)
            pitch = Fitting(pitch, _loopLength);
        if (!IsNoise() && pitch > 0.4 * SampleRate)
            return;
        const double volume = partial.volume * _layer.volume;
        Envelope envelope(_layer, _ringing * partial.decay, _held);
        const size_t end = _loopSize ? samples.size() : std::min(samples.size(), envelope.Length());
        double phase = 0;
        double step = 0;
        for (size_t i = 0; i < end; ++i) {
            if (i % Block == 0)
                step = pitch * BendAt(i) / SampleRate;
            const double value = IsNoise() ? NoiseAt(i) : ToneAt(phase);
            samples[i] += value * (_loopSize ? volume : volume * envelope.TakeGain(i, end));
            phase += step;
            phase -= std::floor(phase);
        }
    }

    // The factor by which the pitch differs at this sample.
    double BendAt(size_t sample) const {
        const double time = static_cast<double>(sample) / SampleRate;
        const double swing = _layer.vibrato.depth * Sine(std::fmod(time * _layer.vibrato.rate, 1)) / 12;
        return Exp2(_bend * _whole.Progress(sample) + swing);
    }

    double ToneAt(double phase) const {
        return _layer.wave == SoundLayer::Wave::Sine ? Sine(phase) : 1 - 4 * std::abs(std::fmod(phase + 0.25, 1) - 0.5);
    }

    double NoiseAt(size_t sample) {
        if (_loopSize && sample == _loopSize)
            _random = Random(_seed);
        return _random.Next() / 2147483648. - 1;
    }

    const SoundLayer& _layer;
    double _loopLength;
    size_t _loopSize; // samples in one pass of a drone, which is rendered twice
    int32_t _seed;
    Random _random;
    double _pitch;
    double _held;    // how long the note is held, in seconds
    double _ringing; // factor for the decay
    double _bend = Log2(_layer.pitch.to / _layer.pitch.from);
    Envelope _whole;
};

} // namespace

std::vector<double> RenderLayer(const SoundLayer& layer, const SoundNote* note, double loopLength, int32_t seed) {
    return LayerRendering(layer, note, loopLength, seed).Render();
}

} // namespace warren
