/*
 * Sends an entity's sounds one of two ways, decided anew at each call by whether the entity is in
 * an environment: as a cue through Cues, or straight to the current SoundOutput, if there is one.
 */
#include "presentation/sound/AudioSystemExtensions.h"

#include "core/ListExtensions.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"

namespace warren::AudioSystemExtensions {

void PlayOneOffSoundEffect(const LevelEntity& entity, std::string_view clip) {
    if (entity.IsInEnvironment())
        Cues::PlaySound(entity, clip);
    else if (SoundOutput::Current())
        SoundOutput::Current()->Play(clip);
}

void PlayRandomOneOffSoundEffect(const LevelEntity& entity, std::span<const std::string> clips) {
    if (!clips.empty())
        PlayOneOffSoundEffect(entity, ListExtensions::RandomObject(clips));
}

SoundVoice PlayLoopingSoundEffect(const LevelEntity& entity, std::string_view clip) {
    if (entity.IsInEnvironment())
        Cues::Tell(Cue::Kind::LoopingSound, entity, clip);
    else if (SoundOutput::Current())
        return SoundOutput::Current()->Play(clip, {.isLooping = true});
    // Empty both for an entity in an environment and when there is no sound output.
    return {};
}

void RemoveAudioSource(const LevelEntity& entity, std::string_view clip, SoundVoice voice) {
    if (entity.IsInEnvironment())
        Cues::Tell(Cue::Kind::EndOfLoopingSound, entity, clip);
    // Not an else: a voice that was started directly is stopped even if the entity has entered an
    // environment since.
    if (SoundOutput::Current())
        SoundOutput::Current()->Stop(voice);
}

} // namespace warren::AudioSystemExtensions
