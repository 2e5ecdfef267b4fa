#pragma once

#include "engine/Reproducible.h"

#include <span>
#include <string>
#include <vector>

namespace warren {

// How a sound is made: layers of tones and noise, each with its envelope and filters; instruments, which are layers
// too; and notes for them. The same recipe gives the same samples everywhere.
//
// Times are seconds, pitches and filters Hertz, volumes factors.
struct SoundLayer {
    enum class Wave { Sine, Triangle, Noise };

    // What moves from one value to another while the layer lasts, in equal ratios.
    struct Range {
        double from = 0; // 0: there is no such filter
        double to = 0;
    };

    // A tone above the main one.
    struct Partial {
        double ratio;
        double volume;
        double decay; // a factor
    };

    struct Swing {
        double rate = 0;
        double depth = 0;
    };

    Wave wave = Wave::Sine;
    Range pitch = {1, 1}; // of an instrument, a factor of the note's
    std::vector<Partial> partials = {{1, 1, 1}};
    double volume = 1;
    double at = 0;
    double attack = 0.002;
    double hold = 0;
    double decay = 0.2;     // until it can't be heard
    bool isDrone = false;   // sounds all through a loop, without a seam
    bool isHeld = false;    // lasts as long as the note
    Swing vibrato;          // in semitones
    Swing tremolo;          // as a share of the volume
    Range low, band, high;  // what each lets through
    double resonance = 0.7; // of the band
};

struct SoundNote {
    const std::vector<SoundLayer>* instrument;
    double pitch;
    double at = 0;
    double length = 0;
    double volume = 1;
    double pan = 0; // -1 to 1
};

struct SoundRecipe {
    std::string name;
    std::vector<SoundLayer> layers;
    std::vector<SoundNote> notes;
    double loopLength = 0; // 0: it ends when nothing is heard any more
    double room = 0;       // how much of it echoes from near walls
    double loudness = 0;   // in decibels, against the other sounds
    int channels = 1;
};

// Samples of the channels in turn, as loud as all others and without a click at either end.
std::vector<float> Render(const SoundRecipe& recipe);

// Of "C4", "F#3" or "Bb5"; 0 for anything else.
double PitchOfNote(const std::string& name);

} // namespace warren
