#pragma once

#include "engine/AnimationSet.h"
#include "engine/Event.h"

#include <cstdint>
#include <memory>

namespace warren {

// One animation being played on a track of an AnimationState, or waiting there for its turn. Whoever holds it may still
// read it after it was replaced; it tells nothing any more then.
class TrackEntry {
public:
    float timeScale = 1;

    // How long whoever draws should blend from the pose before. It does not change the timing.
    float mixDuration = 0;

    // At the end of the animation; when it loops, at the end of each round.
    Event<TrackEntry&> onComplete;
    Event<TrackEntry&, const AnimationEvent&> onEvent;

    int Track() const { return _track; }
    const std::string& Name() const { return _animation->name; }
    float Duration() const { return _animation->duration; }
    bool IsLooping() const { return _isLooping; }

    // From 0 to the duration.
    float Time() const { return _time; }

    // Jumps. What lies between is not told, what lies exactly at the new time is told when time moves on.
    void SetTime(float time);

    // The animation does not loop and has reached its end; it stays there.
    bool IsComplete() const { return _isComplete; }

private:
    friend class AnimationState;

    void Begin(int track, const Animation& animation, bool isLooping, float delay);
    void Play(float time);
    void TellEvents();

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
