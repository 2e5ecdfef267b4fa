#include "Synthesizer.h"

#include "engine/StableMath.h"
#include "engine/sound/AudioWriter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

constexpr double Rate = AudioWriter::OutputRate;
constexpr size_t Block = 32; // samples between two looks at what moves slowly
constexpr double Pi = std::numbers::pi;

size_t SampleAt(double seconds) {
    return static_cast<size_t>(std::lround(std::max(0., seconds) * Rate));
}

// The C library's differs from machine to machine.
double Exp2(double power) {
    const double whole = std::floor(power);
    const double rest = (power - whole) * std::numbers::ln2;
    double term = 1;
    double sum = 1;
    for (int i = 1; i < 14; ++i)
        sum += term *= rest / i;
    return std::ldexp(sum, static_cast<int>(whole));
}

double Log2(double value) {
    int exponent = 0;
    const double fraction = std::frexp(value, &exponent);
    const double x = (fraction - 1) / (fraction + 1);
    double power = x;
    double sum = 0;
    for (int i = 1; i < 40; i += 2, power *= x * x)
        sum += power / i;
    return exponent + 2 * sum / std::numbers::ln2;
}

// From 0 to 1 through a whole swing, by a table.
double Sine(double phase) {
    constexpr size_t Size = 4096;
    static const std::vector<double> Table = [] {
        std::vector<double> table(Size + 1);
        for (size_t i = 0; i <= Size; ++i)
            table[i] = StableMath::Sin(2 * Pi * static_cast<double>(i) / Size);
        return table;
    }();
    const double place = phase * Size;
    const auto index = static_cast<size_t>(place);
    return Table[index] + (Table[index + 1] - Table[index]) * (place - static_cast<double>(index));
}

class Filter {
public:
    enum class Kind { Low, Band, High };

    Filter(Kind kind, SoundLayer::Range range, double resonance) : _kind(kind), _range(range), _damping(1 / resonance) {
        if (IsOn())
            _octaves = Log2(range.to / range.from);
    }

    bool IsOn() const { return _range.from > 0; }

    void MoveTo(double progress) {
        const double cutoff = std::min(_range.from * Exp2(_octaves * progress), 0.45 * Rate);
        const double angle = Pi * cutoff / Rate;
        _g = StableMath::Sin(angle) / StableMath::Cos(angle);
        _scale = 1 / (1 + _g * (_g + _damping));
    }

    // A state-variable filter: it stays calm when the cutoff moves.
    double Apply(double input) {
        const double high = (input - (_g + _damping) * _first - _second) * _scale;
        const double band = _g * high + _first;
        const double low = _g * band + _second;
        _first = _g * high + band;
        _second = _g * band + low;
        return _kind == Kind::Low ? low : _kind == Kind::High ? high : band * _damping;
    }

private:
    Kind _kind;
    SoundLayer::Range _range;
    double _damping;
    double _octaves = 0;
    double _g = 0;
    double _scale = 1;
    double _first = 0;
    double _second = 0;
};

// In a loop everything that swings must fit in a whole number of times.
double Fitting(double rate, double loopLength) {
    return loopLength > 0 ? std::max(1., std::round(rate * loopLength)) / loopLength : rate;
}

struct Envelope {
    size_t attack;
    size_t hold;
    size_t decay;
    double fall; // a factor for each sample of the decay

    Envelope(const SoundLayer& layer, double decayFactor, double held)
        : attack(SampleAt(layer.attack)), hold(SampleAt(layer.hold + held)), decay(SampleAt(layer.decay * decayFactor)),
          fall(Exp2(-10 / std::max(1., static_cast<double>(decay)))) {}

    size_t Length() const { return attack + hold + decay; }

    // What moves must have arrived while one still hears it.
    double Progress(size_t sample) const {
        const double arrival = static_cast<double>(attack + hold) + 0.35 * static_cast<double>(decay);
        return std::min(1., static_cast<double>(sample) / arrival);
    }
};

void ApplyFilters(std::vector<double>& samples, const SoundLayer& layer, const Envelope& envelope) {
    std::array<Filter, 3> filters = {Filter(Filter::Kind::Low, layer.low, 0.7),
                                     Filter(Filter::Kind::Band, layer.band, layer.resonance),
                                     Filter(Filter::Kind::High, layer.high, 0.7)};
    for (Filter& filter : filters) {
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
        const double swing = Sine(std::fmod(static_cast<double>(i) / Rate * rate, 1));
        samples[i] *= 1 - tremolo.depth * (0.5 + 0.5 * swing);
    }
}

// One layer, or one note of an instrument's layer, from its beginning until it can't be heard.
std::vector<double> RenderLayer(const SoundLayer& layer, const SoundNote* note, double loopLength, int32_t seed) {
    const double notePitch = note ? note->pitch : 1;
    // High notes of anything struck are short.
    const double ringing = note && !layer.isHeld ? std::clamp(Exp2(0.45 * Log2(440 / note->pitch)), 0.4, 2.) : 1;
    const double held = note && layer.isHeld ? note->length : 0;
    const size_t loopSize = layer.isDrone ? SampleAt(loopLength) : 0;
    const Envelope whole(layer, ringing, held);
    const size_t size = loopSize ? 2 * loopSize : whole.Length();

    std::vector<double> samples(size);
    const double bend = Log2(layer.pitch.to / layer.pitch.from);
    Random random(seed);
    for (const SoundLayer::Partial& partial : layer.partials) {
        const Envelope envelope(layer, ringing * partial.decay, held);
        const size_t end = loopSize ? size : std::min(size, envelope.Length());
        double pitch = layer.pitch.from * notePitch * partial.ratio;
        if (loopSize)
            pitch = Fitting(pitch, loopLength);
        if (layer.wave != SoundLayer::Wave::Noise && pitch > 0.4 * Rate)
            continue;
        double phase = 0;
        double step = 0;
        double fall = 1;
        for (size_t i = 0; i < end; ++i) {
            if (i % Block == 0) {
                const double time = static_cast<double>(i) / Rate;
                const double swing = layer.vibrato.depth * Sine(std::fmod(time * layer.vibrato.rate, 1)) / 12;
                step = pitch * Exp2(bend * whole.Progress(i) + swing) / Rate;
            }
            double value = 0;
            if (layer.wave == SoundLayer::Wave::Noise) {
                if (loopSize && i == loopSize)
                    random = Random(seed);
                value = random.Next() / 2147483648. - 1;
            } else {
                value = layer.wave == SoundLayer::Wave::Sine ? Sine(phase)
                                                             : 1 - 4 * std::abs(std::fmod(phase + 0.25, 1) - 0.5);
                phase += step;
                phase -= std::floor(phase);
            }
            double gain = partial.volume * layer.volume;
            if (!loopSize) {
                if (i < envelope.attack) {
                    const double rise = static_cast<double>(i) / static_cast<double>(envelope.attack);
                    gain *= rise * rise * (3 - 2 * rise);
                } else if (i >= envelope.attack + envelope.hold) {
                    fall *= envelope.fall;
                    const double left = static_cast<double>(end - i) / static_cast<double>(envelope.decay);
                    gain *= fall * std::min(1., 8 * left);
                }
            }
            samples[i] += value * gain;
        }
    }

    ApplyFilters(samples, layer, whole);
    ApplyTremolo(samples, layer.tremolo, loopSize ? loopLength : 0);
    // By its second time round a filter has forgotten that there was a beginning.
    samples.erase(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(loopSize));
    return samples;
}

using Channel = std::vector<double>;

// In a loop, what goes on after the end is heard at the beginning.
void Mix(Channel& channel, const std::vector<double>& samples, double at, double volume, bool isLoop) {
    const size_t start = SampleAt(at);
    if (!isLoop)
        channel.resize(std::max(channel.size(), start + samples.size()));
    size_t place = isLoop ? start % channel.size() : start;
    for (const double sample : samples) {
        channel[place] += sample * volume;
        if (++place == channel.size())
            place = 0;
    }
}

// Four echoes that feed themselves, made dense by two all-pass filters.
void AddRoom(Channel& channel, double room, bool isLoop, size_t spread) {
    struct Line {
        std::vector<double> samples;
        size_t place = 0;
        double dull = 0;

        void Advance() { place = place + 1 == samples.size() ? 0 : place + 1; }
    };
    std::array<Line, 4> echoes;
    std::array<Line, 2> diffusers;
    constexpr std::array<size_t, 4> EchoTimes = {1116, 1277, 1422, 1557};
    constexpr std::array<size_t, 2> DiffuserTimes = {556, 225};
    for (size_t i = 0; i < echoes.size(); ++i)
        echoes[i].samples.resize(EchoTimes[i] + spread);
    for (size_t i = 0; i < diffusers.size(); ++i)
        diffusers[i].samples.resize(DiffuserTimes[i] + spread);

    if (!isLoop)
        channel.resize(channel.size() + SampleAt(0.35));
    const Channel dry = channel;
    const double feedback = isLoop ? 0.8 : 0.66;
    // What still echoes of the end of a loop is heard at its beginning.
    const size_t before = isLoop ? std::min(dry.size(), SampleAt(3)) : 0;
    for (const size_t start : {dry.size() - before, size_t(0)}) {
        for (size_t i = start; i < dry.size(); ++i) {
            double wet = 0;
            for (Line& echo : echoes) {
                double& sample = echo.samples[echo.place];
                wet += sample;
                echo.dull += 0.55 * (sample - echo.dull);
                sample = dry[i] + feedback * echo.dull;
                echo.Advance();
            }
            for (Line& diffuser : diffusers) {
                double& sample = diffuser.samples[diffuser.place];
                const double late = sample;
                sample = wet + 0.5 * late;
                wet = late - 0.5 * sample;
                diffuser.Advance();
            }
            channel[i] = dry[i] + 0.25 * room * wet;
        }
    }
}

// The loudest twentieth of a second, as the ear weighs it: low tones count less.
double LoudestMoment(const std::vector<Channel>& channels) {
    const size_t window = SampleAt(0.05);
    double loudest = 0;
    for (const Channel& channel : channels) {
        Filter ear(Filter::Kind::High, {180, 180}, 0.5);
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

double Decibels(double value) {
    return Exp2(value * Log2(10) / 20);
}

void MatchLoudness(std::vector<Channel>& channels, double loudness) {
    constexpr double Common = -17;
    constexpr double HighestPeak = 0.7;
    double peak = 0;
    for (const Channel& channel : channels) {
        for (const double sample : channel)
            peak = std::max(peak, std::abs(sample));
    }
    if (peak == 0)
        return;
    const double volume = std::min(Decibels(Common + loudness) / LoudestMoment(channels), HighestPeak / peak);
    for (Channel& channel : channels) {
        for (double& sample : channel)
            sample *= volume;
    }
}

// Drops the end that nobody hears, and lets what is left end in silence.
void TrimEnd(std::vector<Channel>& channels) {
    constexpr double Inaudible = 0.0007;
    size_t size = 0;
    for (const Channel& channel : channels) {
        const auto last =
            std::find_if(channel.rbegin(), channel.rend(), [](double sample) { return std::abs(sample) > Inaudible; });
        size = std::max(size, static_cast<size_t>(channel.rend() - last));
    }
    for (Channel& channel : channels) {
        channel.resize(size);
        const size_t fade = std::min(size, SampleAt(0.01));
        for (size_t i = 0; i < fade; ++i)
            channel[size - 1 - i] *= static_cast<double>(i) / static_cast<double>(fade);
    }
}

} // namespace

std::vector<float> Render(const SoundRecipe& recipe) {
    const bool isLoop = recipe.loopLength > 0;
    std::vector<Channel> channels(static_cast<size_t>(recipe.channels), Channel(SampleAt(recipe.loopLength)));
    int32_t seed = 0;
    const auto add = [&](const SoundLayer& layer, const SoundNote* note) {
        const std::vector<double> samples = RenderLayer(layer, note, recipe.loopLength, ++seed);
        const double at = layer.at + (note ? note->at : 0);
        const double volume = note ? note->volume : 1;
        const double pan = note ? note->pan : 0;
        for (size_t i = 0; i < channels.size(); ++i) {
            const double side = channels.size() == 1 ? 1 : std::sqrt(0.5 + (i == 0 ? -0.5 : 0.5) * pan);
            Mix(channels[i], samples, at, volume * side, isLoop);
        }
    };
    for (const SoundLayer& layer : recipe.layers)
        add(layer, nullptr);
    for (const SoundNote& note : recipe.notes) {
        for (const SoundLayer& layer : *note.instrument)
            add(layer, &note);
    }

    for (size_t i = 0; i < channels.size() && recipe.room > 0; ++i)
        AddRoom(channels[i], recipe.room, isLoop, 23 * i);
    MatchLoudness(channels, recipe.loudness);
    if (!isLoop)
        TrimEnd(channels);

    std::vector<float> samples;
    samples.reserve(channels.size() * channels[0].size());
    for (size_t i = 0; i < channels[0].size(); ++i) {
        for (const Channel& channel : channels)
            samples.push_back(static_cast<float>(channel[i]));
    }
    return samples;
}

double PitchOfNote(const std::string& name) {
    constexpr std::string_view Letters = "C D EF G A B";
    const size_t semitone = name.empty() ? std::string::npos : Letters.find(name[0]);
    const bool isAltered = name.size() == 3 && (name[1] == '#' || name[1] == 'b');
    if (semitone == std::string::npos || name[0] == ' ' || name.size() != (isAltered ? 3 : 2) || name.back() < '0' ||
        name.back() > '9')
        return 0;
    const int shift = !isAltered ? 0 : name[1] == '#' ? 1 : -1;
    const int fromA4 = static_cast<int>(semitone) + shift + 12 * (name.back() - '4') - 9;
    return 440 * Exp2(fromA4 / 12.);
}

} // namespace warren
