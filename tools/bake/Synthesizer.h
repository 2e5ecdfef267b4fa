#pragma once

#include "engine/Reproducible.h"

#include <span>
#include <string>
#include <vector>

namespace warren {

// How a sound is made: from layers of tones and noise, each with its own volume curve and filters, and from notes that
// are played by instruments, which consist of layers, too. The result is the same on each machine.
//
// Times are in seconds, pitches and filters in Hertz, and volumes are factors.
struct SoundLayer {
    enum class Wave { Sine, Triangle, Noise };

    // A value that moves from one end to the other while the layer plays.
    struct Range {
        double from = 0; // for the cutoff of a filter, 0 means that the filter is off
        double to = 0;
    };

    // An overtone of the main tone.
    struct Partial {
        double ratio;
        double volume;
        double decay; // factor for the layer's decay
    };

    struct Swing {
        double rate = 0;
        double depth = 0;
    };

    Wave wave = Wave::Sine;
    Range pitch = {1, 1}; // in an instrument, a factor for the pitch of the note
    std::vector<Partial> partials = {{1, 1, 1}};
    double volume = 1;
    double at = 0;
    double attack = 0.002;
    double hold = 0;
    double decay = 0.2;     // seconds until the layer is inaudible
    bool isDrone = false;   // lasts for the whole loop, without a gap where it repeats
    bool isHeld = false;    // plays as long as the note
    Swing vibrato;          // depth in semitones
    Swing tremolo;          // depth as a share of the volume
    Range low, band, high;  // low-pass, band-pass and high-pass filter
    double resonance = 0.7; // resonance of the band-pass filter
};

struct SoundNote {
    const std::vector<SoundLayer>* instrument;
    double pitch;
    double at = 0;
    double length = 0;
    double volume = 1;
    double pan = 0; // from -1 (left) to 1 (right)
};

struct SoundRecipe {
    std::string name;
    std::vector<SoundLayer> layers;
    std::vector<SoundNote> notes;
    double loopLength = 0; // 0 if the sound isn't a loop
    double room = 0;       // strength of the echo
    double loudness = 0;   // in decibels, relative to the other sounds
    int channels = 1;
};

// Returns the samples, in which the channels alternate. Adjusts the volume to that of the other sounds, and avoids
// clicks at the beginning and at the end.
std::vector<float> Render(const SoundRecipe& recipe);

// Reads the name of a note, such as "C4", "F#3" or "Bb5". Returns its frequency in Hertz, or 0 if the name is invalid.
double PitchOfNote(const std::string& name);

} // namespace warren
