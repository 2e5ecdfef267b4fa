#pragma once

#include "engine/AnimationSet.h"
#include "engine/Event.h"

#include <cstdint>
#include <memory>

namespace warren {

// An animation that plays on a track of an AnimationState, or waits in the track's queue. It can still be read after it
// was replaced, but raises no events any more.
class TrackEntry {
public:
    float timeScale = 1;

    // How long the renderer blends from the previous pose, in seconds. Doesn't affect the timing.
    float mixDuration = 0;

    // Raised at the end of the animation; if it loops, at the end of each loop.
    Event<TrackEntry&> onComplete;
    Event<TrackEntry&, const AnimationEvent&> onEvent;

    int Track() const { return _track; }
    const std::string& Name() const { return _animation->name; }
    float Duration() const { return _animation->duration; }
    bool IsLooping() const { return _isLooping; }

    // The position in the animation, from 0 to its duration.
    float Time() const { return _time; }

    // Jumps to this time without raising the events in between. Events exactly at the new time are raised by the next
    // update.
    void SetTime(float time);

    // Whether an animation that doesn't loop has reached its end, where it stays.
    bool IsComplete() const { return _isComplete; }

private:
    friend class AnimationState;

    void Begin(int track, const Animation& animation, bool isLooping, float delay);
    void Play(float time);
    void RaiseEvents();

    const Animation* _animation = nullptr;
    int _track = 0;
    bool _isLooping = false;
    bool _isComplete = false;
    float _time = 0;
    size_t _nextEvent = 0;

    float _delay = 0;
    uint64_t _firstUpdate = 0;
    std::shared_ptr<TrackEntry> _next;
};

} // namespace warren
