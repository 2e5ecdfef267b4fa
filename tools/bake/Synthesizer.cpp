/*
 * Renders a recipe into samples. Each layer of the sound, and each layer of the instrument of each
 * note, is rendered on its own and mixed into the channels at its time. The echo, the loudness and
 * the trimming of the end then apply to the whole mix, in this order, before the channels are
 * interleaved. Each rendered layer gets the next seed, so inserting a layer changes the seeds of
 * those after it.
 */
#include "Synthesizer.h"

#include "LayerRendering.h"
#include "SoundFinish.h"
#include "SoundMath.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// Adds samples to a channel. In a loop, samples after the end continue at the beginning.
void Mix(Channel& channel, const std::vector<double>& samples, double at, double volume, bool isLoop) {
    // A loop has its final length from the start, while other sounds grow as needed. In a loop of
    // 100 samples, 30 samples at 90 fill the last 10 places and then the first 20.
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
            // The squares of both factors add up to 1, so panning doesn't change the overall
            // power. In the middle both are about 0.71; a pan of 0.6 gives 0.45 on the left and
            // 0.89 on the right.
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
    MatchLoudness(channels, recipe.loudness, recipe.channels == 2);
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
    // The position of a letter is its distance from C in semitones, and the spaces are the altered
    // notes between them. A space would therefore be found as well, and is rejected separately
    // below.
    constexpr std::string_view Letters = "C D EF G A B";
    const size_t semitone = name.empty() ? std::string::npos : Letters.find(name[0]);
    const bool isAltered = name.size() == 3 && (name[1] == '#' || name[1] == 'b');
    if (semitone == std::string::npos || name[0] == ' ' || name.size() != (isAltered ? 3 : 2) || name.back() < '0' ||
        name.back() > '9')
        return 0;
    const int shift = !isAltered ? 0 : name[1] == '#' ? 1 : -1;
    // Counts semitones from A4, which is 9 above C4. Bb5 is 11 - 1 + 12 - 9 = 13, about 932 Hertz.
    const int fromA4 = static_cast<int>(semitone) + shift + 12 * (name.back() - '4') - 9;
    return 440 * Exp2(fromA4 / 12.);
}

} // namespace warren
