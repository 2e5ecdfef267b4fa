#pragma once

#include "engine/TrackEntry.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace warren {

// Plays animations on numbered tracks, each with a queue. Keeps only the timing; drawing is done elsewhere.
//
// Update runs the tracks by number and raises the events of each in order of time: the events of an animation, then its
// end, then the start of the next one. Listeners may set, add and clear animations on any track; these begin to advance
// with the next Update. Listeners must not call Update or destroy the state.
class AnimationState {
public:
    float timeScale = 1;

    // Raised whenever an animation begins to play, whether it was set or came from the queue.
    Event<TrackEntry&> onStart;

    // `animations` must outlive this object and its entries.
    explicit AnimationState(const AnimationSet& animations) : _animations(animations) {}
    AnimationState(const AnimationState&) = delete;
    AnimationState& operator=(const AnimationState&) = delete;
    ~AnimationState();

    // Replaces the track's current animation and its queue. If there is no such animation, returns null and changes
    // nothing.
    std::shared_ptr<TrackEntry> SetAnimation(int track, std::string_view name, bool isLooping = false);

    // Queues an animation. It starts when the previous one ends (a looping one: at the end of its current loop), or
    // with a delay above 0, when the previous one has played for that long. On an empty track it starts immediately.
    std::shared_ptr<TrackEntry> AddAnimation(int track, std::string_view name, bool isLooping = false, float delay = 0);

    // Cleared animations don't raise onComplete.
    void ClearTrack(int track);
    void ClearTracks();

    // Null if the track is empty. An animation stays current after its end, until it is replaced or cleared.
    std::shared_ptr<TrackEntry> Current(int track) const;

    // The current entries by track number; empty tracks are null.
    const std::vector<std::shared_ptr<TrackEntry>>& Tracks() const { return _tracks; }

    // Whether Update would change nothing, because all animations have ended and none is queued.
    bool IsAtRest() const;

    void Update(float delta);

private:
    std::shared_ptr<TrackEntry> MakeEntry(int track, std::string_view name, bool isLooping, float delay);
    void Start(const std::shared_ptr<TrackEntry>& entry);
    void Retire(std::shared_ptr<TrackEntry> entry);
    void Advance(size_t track, float delta);

    const AnimationSet& _animations;
    std::vector<std::shared_ptr<TrackEntry>> _tracks;

    // Entries that no track uses any more. MakeEntry reuses those that have no other owner.
    std::vector<std::shared_ptr<TrackEntry>> _retired;

    uint64_t _updateCount = 0;
    bool _isUpdating = false;
};

} // namespace warren
