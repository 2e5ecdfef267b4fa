#pragma once

#include "engine/TextMap.h"
#include "engine/sound/WavFile.h"

#include <array>
#include <cstdint>
#include <functional>
#include <future>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct ALCcontext_struct;
struct ALCdevice_struct;

namespace warren {

class AudioWriter;

// Groups of sounds, each with its own volume setting.
enum class SoundGroup { SoundFX, Music, UI };

struct SoundOptions {
    SoundGroup group = SoundGroup::SoundFX;
    float volume = 1; // 0 to 1
    float pan = 0;    // -1 left, 1 right; has no effect on stereo clips
    float pitch = 1;
    bool isLooping = false;
};

// Refers to a sound that was started. When that sound has ended, or another one has replaced it, functions ignore this
// voice.
struct SoundVoice {
    uint32_t index = 0;
    uint32_t life = 0; // 0 if there is no sound

    explicit operator bool() const { return life != 0; }
    friend bool operator==(SoundVoice, SoundVoice) = default;
};

// Plays the sounds in the content folder `sounds`, by file name. There is only one SoundOutput at a time.
//
// Up to 32 sounds play at once. If all voices are taken, a new sound replaces the quietest one that doesn't loop; among
// equally quiet ones, the oldest.
//
// Without a sound card everything works the same, but silently.
class SoundOutput {
public:
    static constexpr size_t VoiceCount = 32;
    static constexpr int Rate = 44100;

    // Where sounds are played. With Loopback, there is no device: each Read() mixes the next samples into memory.
    enum class Target { SoundCard, Nowhere, Loopback };

    // If set while there is no sound card, receives everything that would be heard.
    AudioWriter* recorder = nullptr;

    explicit SoundOutput(Target target = Target::SoundCard);
    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;
    ~SoundOutput();

    // Null if there is none.
    static SoundOutput* Current();

    // Advances fades. Call this once per frame.
    void Update(float seconds);

    // Returns an empty voice if the clip is missing, which is logged once, or if all voices are looping.
    SoundVoice Play(std::string_view clip, const SoundOptions& options = {});
    // Fades the sound out quickly, because an abrupt end would be heard as a click.
    void Stop(SoundVoice voice);

    // Whether the sound is still playing or paused.
    bool IsAlive(SoundVoice voice) const { return Find(voice) != nullptr; }
    void SetVolume(SoundVoice voice, float volume);
    void SetPan(SoundVoice voice, float pan);
    void SetPitch(SoundVoice voice, float pitch);
    float Pitch(SoundVoice voice) const;
    void SetPaused(SoundVoice voice, bool isPaused);

    // Loops this clip and fades over from the current music. Does nothing if it is already playing. An empty name fades
    // the music out. A clip that is needed for the first time is loaded in the background.
    void PlayMusic(std::string_view clip);
    const std::string& Music() const { return _musicName; }
    // Lowers the music for this many seconds, so that a jingle can be heard.
    void HushMusic(float seconds);

    float Volume(SoundGroup group) const { return _groupVolumes[static_cast<size_t>(group)]; }
    void SetVolume(SoundGroup group, float volume);
    // Mutes everything, and keeps the volume settings.
    void SetMuted(bool isMuted);
    bool IsMuted() const { return _isMuted; }

    // Mixes the next samples, with left and right interleaved. Only for Target::Loopback.
    void Read(std::span<float> samples);

private:
    struct Clip {
        unsigned buffer = 0; // 0 if the clip is missing
    };

    struct Reading {
        std::string clip;
        std::future<Result<SoundSamples>> samples;
    };

    struct Voice {
        unsigned source = 0;
        uint32_t life = 0;
        uint64_t startOrder = 0;
        SoundOptions options;
        float fade = 1; // current volume factor from 0 to 1
        float fadeGoal = 1;
        float fadeSpeed = 0; // change of `fade` per second; the sound ends when `fade` reaches 0
        bool isPaused = false;
    };

    void Open(Target target);
    const Clip& FindClip(std::string_view name);
    const Clip& AddClip(std::string_view name, const Result<SoundSamples>& samples);
    void CollectMusic();
    void StartMusic();
    const Voice* Find(SoundVoice voice) const;
    Voice* Find(SoundVoice voice) { return const_cast<Voice*>(std::as_const(*this).Find(voice)); }
    Voice* FreeVoice();
    static void Fade(Voice& voice, float goal, float secondsOfWhole);
    void ApplyVolume(const Voice& voice) const;

    ALCdevice_struct* _device = nullptr;
    ALCcontext_struct* _context = nullptr;
    bool _isLoopback = false;
    bool _isSilent = false; // there is no sound card, so Update() mixes and drops the samples
    float _unmixedTime = 0;

    TextMap<Clip> _clips;
    std::array<Voice, VoiceCount> _voices;
    uint64_t _startCount = 0;
    std::array<float, 3> _groupVolumes = {1, 1, 1};
    bool _isMuted = false;

    std::string _musicName;
    std::vector<Reading> _musicBeingRead;
    SoundVoice _music;
    float _hushTime = 0; // seconds until the music returns to full volume
};

} // namespace warren
