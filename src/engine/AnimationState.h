#pragma once

#include "engine/TrackEntry.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace warren {

// What a figure plays, without any picture: animations on numbered tracks, each with a queue.
//
// Update runs the tracks in order of their numbers and tells what happened on each in order of time: the events of an
// animation, then its end, then the start of the next one. Listeners may set, add and clear on any track; what they set
// begins to move with the next Update. They must not call Update or destroy the state.
class AnimationState {
public:
    float timeScale = 1;

    // Whenever an animation begins to play, set or from the queue.
    Event<TrackEntry&> onStart;

    // The set must outlive the state and its entries.
    explicit AnimationState(const AnimationSet& animations) : _animations(animations) {}
    AnimationState(const AnimationState&) = delete;
    AnimationState& operator=(const AnimationState&) = delete;
    ~AnimationState();

    // Replaces what the track plays and its queue. Null, with nothing changed, when there is no such animation.
    std::shared_ptr<TrackEntry> SetAnimation(int track, std::string_view name, bool isLooping = false);

    // Plays it after what the track already has: when that ends (a looping one: its current round) or, with a delay
    // above 0, when that has played for so much longer. An empty track starts at once.
    std::shared_ptr<TrackEntry> AddAnimation(int track, std::string_view name, bool isLooping = false, float delay = 0);

    // What is cleared does not complete.
    void ClearTrack(int track);
    void ClearTracks();

    // Null when the track is empty. An animation stays current after its end, until it is replaced or cleared.
    std::shared_ptr<TrackEntry> Current(int track) const;

    // The current entries by track number; empty tracks are null.
    const std::vector<std::shared_ptr<TrackEntry>>& Tracks() const { return _tracks; }

    // Whether updates change nothing until something is set or added.
    bool IsAtRest() const;

    void Update(float delta);

private:
    std::shared_ptr<TrackEntry> MakeEntry(int track, std::string_view name, bool isLooping, float delay);
    void Start(const std::shared_ptr<TrackEntry>& entry);
    void Retire(std::shared_ptr<TrackEntry> entry);
    void Advance(size_t track, float delta);

    const AnimationSet& _animations;
    std::vector<std::shared_ptr<TrackEntry>> _tracks;

    // Entries that were played; one that nobody else holds is used again.
    std::vector<std::shared_ptr<TrackEntry>> _retired;

    uint64_t _updateCount = 0;
    bool _isUpdating = false;
};

} // namespace warren
