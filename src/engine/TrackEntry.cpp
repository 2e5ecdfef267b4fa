#include "engine/TrackEntry.h"

#include <algorithm>
#include <cmath>

namespace warren {

void TrackEntry::Begin(int track, const Animation& animation, bool isLooping, float delay) {
    timeScale = 1;
    mixDuration = 0;
    onComplete.Clear();
    onEvent.Clear();
    _animation = &animation;
    _track = track;
    _isLooping = isLooping;
    _delay = delay;
    SetTime(0);
}

void TrackEntry::SetTime(float time) {
    _time = std::max(0.0f, std::min(time, Duration()));
    _isComplete = false;
    const auto& events = _animation->events;
    _nextEvent = std::ranges::lower_bound(events, _time, {}, &AnimationEvent::time) - events.begin();
}

// Advances the time and raises events. Their listeners may call SetTime, replace this entry or clear the track. A
// replaced entry has no listeners any more, so continuing is harmless.
void TrackEntry::Play(float time) {
    if (_isComplete)
        return;

    const float untilEnd = Duration() - _time;
    if (time < untilEnd) {
        _time += time;
        RaiseEvents();
        return;
    }

    _time = Duration();
    RaiseEvents();
    if (_time < Duration())
        return;

    // If a long frame spans several loops, onComplete is raised only once.
    if (_isLooping) {
        _time = Duration() > 0 ? std::fmod(time - untilEnd, Duration()) : 0;
        _nextEvent = 0;
    } else {
        _isComplete = true;
    }
    onComplete.Raise(*this);
    if (_isLooping && _time > 0)
        RaiseEvents();
}

void TrackEntry::RaiseEvents() {
    const auto& events = _animation->events;
    size_t raised = _nextEvent;
    while (_nextEvent < events.size() && events[_nextEvent].time <= _time)
        ++_nextEvent;

    // If a listener calls SetTime, _nextEvent changes, and the remaining events are skipped.
    for (const size_t end = _nextEvent; raised < end && _nextEvent == end; ++raised)
        onEvent.Raise(*this, events[raised]);
}

} // namespace warren
