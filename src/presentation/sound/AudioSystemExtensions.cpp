#include "presentation/sound/AudioSystemExtensions.h"

#include "engine/sound/SoundOutput.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"

namespace warren::AudioSystemExtensions {

void PlayOneOffSoundEffect(const LevelEntity& entity, std::string_view clip) {
    if (entity.IsInEnvironment())
        Cues::PlaySound(entity, clip);
    else if (SoundOutput::Current())
        SoundOutput::Current()->Play(clip);
}

} // namespace warren::AudioSystemExtensions
