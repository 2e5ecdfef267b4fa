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

// What is turned up and down together.
enum class SoundGroup { SoundFX, Music, UI };

struct SoundOptions {
    SoundGroup group = SoundGroup::SoundFX;
    float volume = 1; // 0 to 1
    float pan = 0;    // -1 left, 1 right; only clips with one channel can be moved
    float pitch = 1;
    bool isLooping = false;
};

// A sound that was started. It may have ended or given way since: then whatever is asked of it does nothing.
struct SoundVoice {
    uint32_t index = 0;
    uint32_t life = 0; // 0: none

    explicit operator bool() const { return life != 0; }
    friend bool operator==(SoundVoice, SoundVoice) = default;
};

// Plays the clips of the content's `sounds` folder, by name. There is one at a time.
//
// Up to 32 sounds are heard at once. When all voices are taken, a new sound takes that of the quietest, or among equals
// the oldest, which does not loop.
//
// Without a sound card everything goes on just the same, unheard.
class SoundOutput {
public:
    static constexpr size_t VoiceCount = 32;
    static constexpr int Rate = 44100;

    // A loopback plays into memory, as fast as it is read.
    enum class Target { SoundCard, Nowhere, Loopback };

    // What is played without a sound card is written there too, as long as it is set.
    AudioWriter* recorder = nullptr;

    explicit SoundOutput(Target target = Target::SoundCard);
    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;
    ~SoundOutput();

    // Null while there is none.
    static SoundOutput* Current();

    // Once a frame: time for what fades.
    void Update(float seconds);

    // None for a clip that is missing, which is reported once, or when every voice loops.
    SoundVoice Play(std::string_view clip, const SoundOptions& options = {});
    // Fades out quickly, so that nothing clicks.
    void Stop(SoundVoice voice);

    // Also while it is paused.
    bool IsAlive(SoundVoice voice) const { return Find(voice) != nullptr; }
    void SetVolume(SoundVoice voice, float volume);
    void SetPan(SoundVoice voice, float pan);
    void SetPitch(SoundVoice voice, float pitch);
    float Pitch(SoundVoice voice) const;
    void SetPaused(SoundVoice voice, bool isPaused);

    // Over and over, until another music takes its place; the one fades into the other. What plays already goes on
    // without a break. An empty name lets the music fade out. What was never heard is read first, while the game goes
    // on.
    void PlayMusic(std::string_view clip);
    const std::string& Music() const { return _musicName; }
    // The music makes way for a jingle, and comes back after so many seconds.
    void HushMusic(float seconds);

    float Volume(SoundGroup group) const { return _groupVolumes[static_cast<size_t>(group)]; }
    void SetVolume(SoundGroup group, float volume);
    // Of everything, whatever the volumes are.
    void SetMuted(bool isMuted);
    bool IsMuted() const { return _isMuted; }

    // The next moments of the mix, left and right in turn. Only a loopback can be read.
    void Read(std::span<float> samples);

private:
    struct Clip {
        unsigned buffer = 0; // 0: it is missing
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
        float fade = 1; // 0 to 1, a factor of the volume
        float fadeGoal = 1;
        float fadeSpeed = 0; // a second; a voice that has faded to 0 ends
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
    bool _isUnheard = false; // a loopback that nobody reads
    float _unheardTime = 0;

    TextMap<Clip> _clips;
    std::array<Voice, VoiceCount> _voices;
    uint64_t _startCount = 0;
    std::array<float, 3> _groupVolumes = {1, 1, 1};
    bool _isMuted = false;

    std::string _musicName;
    std::vector<Reading> _musicBeingRead;
    SoundVoice _music;
    float _hushTime = 0; // until the music comes back
};

} // namespace warren
