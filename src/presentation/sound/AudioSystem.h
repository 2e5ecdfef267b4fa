#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector.h"
#include "engine/sound/SoundOutput.h"
#include "simulation/entities/Cues.h"

#include <span>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace warren {

class LevelEntity;
class LevelEnvironment;

// Plays the sounds of a level after each tick. Belongs to the same object as the LevelEnvironment.
//
// If many entities make the same sound in one tick, it is played once for every six of them. All entities that loop the
// same clip share one voice. Sounds are louder near the centre of the view, and lower in slow motion.
class AudioSystem final : public Component {
public:
    static constexpr size_t BatchedOneOffGroupSize = 6;

    // The centre of the camera's view.
    Vector2 listener;

    void OnCreate() override;
    void FixedUpdate() override;
    void OnDestroy() override;

    // Call this once per tick.
    void SyncedUpdate();
    // Stops the sounds of the last round. Looping sounds go on until their entities are removed.
    void ResetSystem();

    // Call this when the camera zooms, with half the size of its view, in tiles.
    void UpdateSoundDistanceLimits(Vector2 halfView);
    float VolumeAtDistance(float distance) const;
    float VolumeAtPosition(Vector2 position) const;
    float PanAtPosition(Vector2 position) const;

    // The loop starts with the next tick. Adding the same clip of an entity twice has no effect.
    void AddLoopingClip(const LevelEntity& entity, std::string_view clip);
    void RemoveLoopingClip(const LevelEntity& entity, std::string_view clip);
    // If `randomizePitch` is false, this clip has its original pitch for the rest of the round.
    void QueueOneOffClip(const LevelEntity& entity, std::string_view clip, Vector2 position,
                         bool randomizePitch = true);

    // Plays the clip immediately, without combining it with the same clip of other entities.
    SoundVoice PlayOneOffClip(std::string_view clip, Vector2 position, bool randomizePitch, float loudness = 1);

private:
    struct AudioSourceData {
        float volume = 0;
        float pan = 0;
    };

    // A looping clip, the entities that play it, and the voice that they share.
    struct EntityAudioSource {
        std::string clip;
        std::unordered_set<const LevelEntity*> entities;
        SoundVoice voice;
    };

    // A clip, and the entities that have played it since the last tick. Kept afterwards, so that its memory is reused.
    struct QueuedClip {
        std::string clip;
        std::vector<const LevelEntity*> entities;
        std::vector<Vector2> positions;
        bool hasRandomPitch = true;
    };

    void OnCue(const Cue& cue);
    void UpdateTimeScale(float timeScale, float priorTimeScale);
    void UpdateLoopingClip(EntityAudioSource& source);
    void PlayQueuedClip(const QueuedClip& queued);
    // The volume is the sum for all positions. The direction is that of the nearest position.
    AudioSourceData AudioSourceDataAt(std::span<const Vector2> positions) const;

    LevelEnvironment* _environment = nullptr;
    std::vector<Subscription> _subscriptions;

    float _maxDistanceForVolume = 1;
    float _maxXDiffForPan = 1;

    int _lastTick = 0;
    std::vector<EntityAudioSource> _loopingClips;
    std::vector<QueuedClip> _queuedClips;
    std::vector<SoundVoice> _oneOffs;
    std::vector<Vector2> _positions;
};

} // namespace warren
