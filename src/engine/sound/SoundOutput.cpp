/*
 * Plays sounds and music through OpenAL with a fixed set of voices. Play loads a clip on first
 * use, puts it on a free or replaceable voice and returns a SoundVoice, which Find later resolves
 * as long as that sound is still in play. Update must be called regularly: it starts music that
 * has finished loading, moves the fades forward and stops voices that have faded out. Without a
 * sound card, a loopback device takes its place, and Update mixes the sound itself.
 */
#include "engine/sound/SoundOutput.h"

#include "engine/Console.h"
#include "engine/PerGame.h"
#include "engine/Resources.h"
#include "engine/sound/AudioWriter.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <cassert>
#include <chrono>
#include <cmath>
#include <utility>

namespace warren {

namespace {

constexpr float StopTime = 0.05f;
constexpr float MusicFadeTime = 2;
constexpr float HushedMusic = 0.2f;
constexpr float HushFadeTime = 0.2f;

SoundOutput*& CurrentOutput() {
    static PerGame<SoundOutput*> output;
    return *output;
}

// Whether this is a sound card, and not OpenAL's silent replacement for one.
bool IsRealDevice(ALCdevice* device) {
    return std::string_view(alcGetString(device, ALC_ALL_DEVICES_SPECIFIER)) != "No Output";
}

// Places the sound on a half circle around the listener, so that panning doesn't change its volume.
void ApplyPan(ALuint source, float pan) {
    // Pan and depth lie on a circle of radius 1: a pan of 0.6 gives the position 0.6, 0, -0.8. The
    // limits also keep the root's argument from becoming negative.
    const float side = std::clamp(pan, -1.f, 1.f);
    alSource3f(source, AL_POSITION, side, 0, -std::sqrt(1 - side * side));
}

// Also runs on other threads for music, so it must not touch OpenAL or the state of the output.
Result<SoundSamples> ReadClip(const std::string& name) {
    const auto path = Resources::PathOf("sounds/" + name + ".wav");
    return path ? ReadWav(*path) : Failure{"There can't be a sound " + name};
}

} // namespace

SoundOutput* SoundOutput::Current() {
    return CurrentOutput();
}

SoundOutput::SoundOutput(Target target) {
    assert(!CurrentOutput());
    CurrentOutput() = this;
    Open(target);
    for (Voice& voice : _voices) {
        alGenSources(1, &voice.source);
        // Positions are relative to the listener, and distance doesn't make a sound quieter.
        alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(voice.source, AL_ROLLOFF_FACTOR, 0);
    }
}

SoundOutput::~SoundOutput() {
    // Sources go first, since OpenAL refuses to delete a buffer that a source still uses.
    // Likewise, the context must be released and destroyed before its device is closed.
    for (const Voice& voice : _voices)
        alDeleteSources(1, &voice.source);
    for (const auto& [name, clip] : _clips)
        alDeleteBuffers(1, &clip.buffer);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(_context);
    alcCloseDevice(_device);
    CurrentOutput() = nullptr;
}

void SoundOutput::Open(Target target) {
    if (target == Target::SoundCard) {
        _device = alcOpenDevice(nullptr);
        if (_device && !IsRealDevice(_device)) {
            alcCloseDevice(_device);
            _device = nullptr;
        }
        if (!_device)
            Console::Write(Console::Severity::Warning, "There is no sound card: nothing will be heard");
    }
    // Both a missing card and the target Loopback lead to a loopback device. The output is silent
    // unless Loopback was asked for, because then the caller fetches the samples with Read.
    _isLoopback = !_device;
    _isSilent = _isLoopback && target != Target::Loopback;
    if (_isLoopback)
        _device = alcLoopbackOpenDeviceSOFT(nullptr);

    // The limiter lowers loud passages instead of clipping them.
    std::vector<ALCint> attributes = {ALC_FREQUENCY, Rate, ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE};
    if (_isLoopback) {
        // A loopback context has to be told its format. Stereo floats match the buffers in Update
        // and Read.
        attributes.insert(attributes.end(),
                          {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT});
    }
    // OpenAL reads the attributes up to this zero.
    attributes.push_back(0);
    _context = alcCreateContext(_device, attributes.data());
    alcMakeContextCurrent(_context);
}

void SoundOutput::Update(float seconds) {
    CollectMusic();
    const bool wasHushed = _hushTime > 0;
    _hushTime = std::max(0.f, _hushTime - seconds);
    // True just in the frame in which the hush runs out, so the fade back to full volume is
    // started once.
    if (Voice* music = wasHushed && _hushTime == 0 ? Find(_music) : nullptr)
        Fade(*music, 1, MusicFadeTime);
    for (Voice& voice : _voices) {
        if (voice.fadeSpeed == 0)
            continue;
        const float step = voice.fadeSpeed * seconds;
        // Moves towards the goal by at most one step. When stopping, the speed is 1 / 0.05 = 20,
        // so a frame of 0.016 seconds takes the fade from 1 to 0.68. Once the goal is within
        // reach, the result is exactly the goal, which the comparison below relies on.
        voice.fade = std::clamp(voice.fadeGoal, voice.fade - step, voice.fade + step);
        ApplyVolume(voice);
        if (voice.fade != voice.fadeGoal)
            continue;
        voice.fadeSpeed = 0;
        // Frees the voice for other sounds. A hushed voice stops fading above 0 and keeps playing.
        if (voice.fade == 0)
            alSourceStop(voice.source);
    }

    if (!_isSilent)
        return;
    // Without a sound card, mixes the sounds anyway, so that they end when they should.
    std::array<float, 2 * 512> samples;
    // After a long frame, at most a quarter of a second is mixed, so that catching up doesn't
    // cause the next delay.
    _unmixedTime = std::min(_unmixedTime + seconds, 0.25f);
    constexpr float Step = 512.f / Rate;
    // Mixes whole blocks of 512 stereo frames. The remaining time is kept for the next call.
    for (; _unmixedTime >= Step; _unmixedTime -= Step) {
        alcRenderSamplesSOFT(_device, samples.data(), 512);
        if (recorder)
            recorder->Write(samples);
    }
}

void SoundOutput::Read(std::span<float> samples) {
    assert(_isLoopback && !_isSilent);
    // The count is in frames of two samples, left and right.
    alcRenderSamplesSOFT(_device, samples.data(), static_cast<ALCsizei>(samples.size() / 2));
}

SoundVoice SoundOutput::Play(std::string_view clipName, const SoundOptions& options) {
    const Clip& clip = FindClip(clipName);
    // A clip that couldn't be loaded has no buffer and doesn't take a voice.
    Voice* voice = clip.buffer ? FreeVoice() : nullptr;
    if (!voice)
        return {};

    // A SoundVoice of the sound that used this voice before no longer matches from here on, so its
    // owner can't change the new sound.
    ++voice->life;
    voice->startOrder = ++_startCount;
    voice->options = options;
    voice->fade = 1;
    voice->fadeGoal = 1;
    voice->fadeSpeed = 0;
    voice->isPaused = false;

    const ALuint source = voice->source;
    // OpenAL doesn't accept a new buffer on a source that is playing or paused.
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, static_cast<ALint>(clip.buffer));
    alSourcei(source, AL_LOOPING, options.isLooping);
    alSourcef(source, AL_PITCH, options.pitch);
    ApplyPan(source, options.pan);
    ApplyVolume(*voice);
    alSourcePlay(source);
    return {static_cast<uint32_t>(voice - _voices.data()), voice->life};
}

// The sound fades out over a few frames in Update, while its SoundVoice is invalid at once.
// Without the looping flag, FreeVoice may take the voice even before the fade ends. A paused sound
// can't be heard fading, so it is stopped immediately.
void SoundOutput::Stop(SoundVoice stopped) {
    if (Voice* voice = Find(stopped)) {
        Fade(*voice, 0, StopTime);
        ++voice->life; // invalidates the caller's SoundVoice
        voice->options.isLooping = false;
        if (voice->isPaused)
            alSourceStop(voice->source);
    }
}

// The first use reads the file on the calling thread. A failed clip is kept as well, so it is
// neither read nor reported again by later calls.
const SoundOutput::Clip& SoundOutput::FindClip(std::string_view name) {
    const auto known = _clips.find(name);
    if (known != _clips.end())
        return known->second;

    return AddClip(name, ReadClip(std::string(name)));
}

const SoundOutput::Clip& SoundOutput::AddClip(std::string_view name, const Result<SoundSamples>& samples) {
    Clip& clip = _clips[std::string(name)];
    if (!samples) {
        Console::Write(Console::Severity::Warning, samples.Error());
        return clip;
    }
    alGenBuffers(1, &clip.buffer);
    alBufferData(clip.buffer, samples->channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples->values.data(),
                 static_cast<ALsizei>(samples->values.size() * sizeof(int16_t)), samples->rate);
    return clip;
}

const SoundOutput::Voice* SoundOutput::Find(SoundVoice voice) const {
    const Voice& found = _voices[voice.index];
    if (!voice || found.life != voice.life)
        return nullptr;
    // A sound that has ended counts as gone, so changes to it are ignored. A paused one is still
    // there.
    ALint state = AL_STOPPED;
    alGetSourcei(found.source, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING || state == AL_PAUSED ? &found : nullptr;
}

// Prefers a voice that isn't in use. Otherwise it gives up the quietest sound, and the oldest
// among equally quiet ones: volume 1 faded to 0.2 goes before volume 0.5 without a fade. Looping
// sounds are spared, so the result is null if they occupy every voice.
SoundOutput::Voice* SoundOutput::FreeVoice() {
    Voice* replaceable = nullptr;
    const auto rank = [](const Voice& voice) { return std::pair(voice.options.volume * voice.fade, voice.startOrder); };
    for (Voice& voice : _voices) {
        ALint state = AL_STOPPED;
        alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        if (state != AL_PLAYING && state != AL_PAUSED)
            return &voice;
        if (!voice.options.isLooping && (!replaceable || rank(voice) < rank(*replaceable)))
            replaceable = &voice;
    }
    return replaceable;
}

// The time is for the whole way from 0 to 1. Hushing covers 0.8 of it, so it takes 0.16 seconds
// and not 0.2.
void SoundOutput::Fade(Voice& voice, float goal, float secondsOfWhole) {
    voice.fadeGoal = goal;
    voice.fadeSpeed = 1 / secondsOfWhole;
}

void SoundOutput::ApplyVolume(const Voice& voice) const {
    alSourcef(voice.source, AL_GAIN, voice.options.volume * voice.fade * Volume(voice.options.group));
}

void SoundOutput::SetVolume(SoundVoice changed, float volume) {
    if (Voice* voice = Find(changed)) {
        voice->options.volume = volume;
        ApplyVolume(*voice);
    }
}

void SoundOutput::SetPan(SoundVoice changed, float pan) {
    if (Voice* voice = Find(changed))
        ApplyPan(voice->source, voice->options.pan = pan);
}

void SoundOutput::SetPitch(SoundVoice changed, float pitch) {
    if (Voice* voice = Find(changed))
        alSourcef(voice->source, AL_PITCH, voice->options.pitch = pitch);
}

float SoundOutput::Pitch(SoundVoice asked) const {
    const Voice* voice = Find(asked);
    return voice ? voice->options.pitch : 1;
}

void SoundOutput::SetPaused(SoundVoice changed, bool isPaused) {
    Voice* voice = Find(changed);
    // Without this check, resuming a sound that is already playing would start it again from the
    // beginning.
    if (!voice || voice->isPaused == isPaused)
        return;
    voice->isPaused = isPaused;
    if (isPaused)
        alSourcePause(voice->source);
    else
        alSourcePlay(voice->source);
}

// An empty name fades the music out without starting another. The name is stored first, because
// CollectMusic uses it to see whether a clip is still wanted once it has loaded.
void SoundOutput::PlayMusic(std::string_view clip) {
    if (clip == _musicName)
        return;
    _musicName = clip;
    if (Voice* old = Find(_music)) {
        Fade(*old, 0, MusicFadeTime);
        // The old voice fades out on its own. Forgetting it keeps HushMusic from bringing it back.
        _music = {};
    }
    if (_clips.contains(clip))
        StartMusic();
    else if (!clip.empty() && std::ranges::count(_musicBeingRead, clip, &Reading::clip) == 0)
        _musicBeingRead.push_back({_musicName, std::async(std::launch::async, ReadClip, _musicName)});
}

void SoundOutput::CollectMusic() {
    std::erase_if(_musicBeingRead, [this](Reading& reading) {
        // If the clip is still being loaded, tries again in the next frame. In loopback mode, waits for the clip
        // instead, because the game may run faster than real time.
        if (!_isLoopback && reading.samples.wait_for(std::chrono::seconds(0)) == std::future_status::timeout)
            return false;
        // The buffer is created here and not on the reading thread. The clip is kept even if other
        // music was chosen meanwhile, but then it doesn't start.
        AddClip(reading.clip, reading.samples.get());
        if (reading.clip == _musicName)
            StartMusic();
        return true;
    });
}

void SoundOutput::StartMusic() {
    _music = Play(_musicName, {.group = SoundGroup::Music, .isLooping = true});
    if (Voice* music = Find(_music)) {
        music->fade = 0;
        Fade(*music, 1, MusicFadeTime);
        // Play has set the gain for a full fade, so it must be lowered now and not in the next
        // Update.
        ApplyVolume(*music);
    }
}

// Update brings the music back when the time is over. Another call sets the time anew instead of
// adding to it.
void SoundOutput::HushMusic(float seconds) {
    if (Voice* music = Find(_music)) {
        Fade(*music, HushedMusic, HushFadeTime);
        _hushTime = seconds;
    }
}

void SoundOutput::SetMuted(bool isMuted) {
    _isMuted = isMuted;
    // Mutes at the listener, so sounds run on and keep their own volumes.
    alListenerf(AL_GAIN, isMuted ? 0 : 1);
}

void SoundOutput::SetVolume(SoundGroup group, float volume) {
    _groupVolumes[static_cast<size_t>(group)] = volume;
    // Applied to the voices of the other groups too, which doesn't change their gain.
    for (const Voice& voice : _voices)
        ApplyVolume(voice);
}

} // namespace warren
