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

// Plays what a level tells to be heard: beside its LevelEnvironment, after each of its ticks.
//
// A sound that many make in one tick is heard once for every six of them, and all who loop the same clip share one
// voice. The nearer to the middle of the view, the louder. Slow time lowers the pitch; a pause pauses.
class AudioSystem final : public Component {
public:
    static constexpr size_t BatchedOneOffGroupSize = 6;

    // The middle of the camera's view.
    Vector2 listener;

    void OnCreate() override;
    void FixedUpdate() override;
    void OnDestroy() override;

    // Once for each tick.
    void SyncedUpdate();
    // A new round has begun: what was heard of the old one ends. What loops belongs to entities, which may have come
    // before the round or stayed from the last; it ends with them.
    void ResetSystem();

    // Of half the camera's view, whenever it zooms.
    void UpdateSoundDistanceLimits(Vector2 halfView);
    float VolumeAtDistance(float distance) const;
    float VolumeAtPosition(Vector2 position) const;
    float PanAtPosition(Vector2 position) const;

    // Heard from the next tick on. An entity counts once for each clip.
    void AddLoopingClip(const LevelEntity& entity, std::string_view clip);
    void RemoveLoopingClip(const LevelEntity& entity, std::string_view clip);
    // Without `randomizePitch` the clip keeps its own pitch until the next round.
    void QueueOneOffClip(const LevelEntity& entity, std::string_view clip, Vector2 position,
                         bool randomizePitch = true);

    // At once and for itself.
    SoundVoice PlayOneOffClip(std::string_view clip, Vector2 position, bool randomizePitch, float loudness = 1);

private:
    struct AudioSourceData {
        float volume = 0;
        float pan = 0;
    };

    // Those who loop a clip, and the voice that they share.
    struct EntityAudioSource {
        std::string clip;
        std::unordered_set<const LevelEntity*> entities;
        SoundVoice voice;
    };

    // Those who made a sound since the last tick. The clip stays when it was played, so that nothing is allocated the
    // next time.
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
    // Together they are louder than one, and heard from where the nearest is.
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
