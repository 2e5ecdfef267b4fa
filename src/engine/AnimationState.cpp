#include "engine/AnimationState.h"

#include <algorithm>
#include <cassert>
#include <limits>
#include <utility>

namespace warren {

// Listeners often capture a shared pointer to their own entry. Clearing the tracks breaks these cycles.
AnimationState::~AnimationState() {
    assert(!_isUpdating);
    ClearTracks();
}

std::shared_ptr<TrackEntry> AnimationState::SetAnimation(int track, std::string_view name, bool isLooping) {
    auto entry = MakeEntry(track, name, isLooping, 0);
    if (entry) {
        ClearTrack(track);
        Start(entry);
    }
    return entry;
}

std::shared_ptr<TrackEntry> AnimationState::AddAnimation(int track, std::string_view name, bool isLooping,
                                                         float delay) {
    auto entry = MakeEntry(track, name, isLooping, delay);
    if (!entry)
        return nullptr;

    auto last = Current(track);
    if (!last) {
        Start(entry);
        return entry;
    }
    while (last->_next)
        last = last->_next;
    last->_next = entry;
    return entry;
}

void AnimationState::ClearTrack(int track) {
    if (!Current(track))
        return;
    for (auto entry = std::exchange(_tracks[track], nullptr); entry;) {
        auto next = std::exchange(entry->_next, nullptr);
        Retire(std::move(entry));
        entry = std::move(next);
    }
}

void AnimationState::ClearTracks() {
    for (size_t track = 0; track < _tracks.size(); ++track)
        ClearTrack(static_cast<int>(track));
}

std::shared_ptr<TrackEntry> AnimationState::Current(int track) const {
    assert(track >= 0);
    return static_cast<size_t>(track) < _tracks.size() ? _tracks[track] : nullptr;
}

bool AnimationState::IsAtRest() const {
    return std::ranges::all_of(_tracks,
                               [](const auto& entry) { return !entry || (entry->IsComplete() && !entry->_next); });
}

void AnimationState::Update(float delta) {
    assert(!_isUpdating);
    ++_updateCount;
    const float scaled = delta * timeScale;
    if (!(scaled > 0))
        return;

    _isUpdating = true;
    for (size_t track = 0; track < _tracks.size(); ++track) {
        if (_tracks[track] && _tracks[track]->_firstUpdate <= _updateCount)
            Advance(track, scaled);
    }
    _isUpdating = false;
}

void AnimationState::Advance(size_t track, float delta) {
    for (;;) {
        const std::shared_ptr<TrackEntry> entry = _tracks[track];
        const float speed = entry->timeScale;
        const float time = delta * speed;
        if (!(time > 0))
            return;

        TrackEntry* next = entry->_next.get();
        float untilNext = std::numeric_limits<float>::infinity();
        if (next)
            untilNext = next->_delay > 0 ? next->_delay : entry->Duration() - entry->_time;
        const bool isOver = untilNext <= time;
        if (next && !isOver && next->_delay > 0)
            next->_delay -= time;

        entry->Play(std::min(time, untilNext));
        if (!isOver || _tracks[track] != entry)
            return;

        const auto started = std::exchange(entry->_next, nullptr);
        Retire(entry);
        Start(started);
        if (_tracks[track] != started)
            return;
        delta = (time - untilNext) / speed;
    }
}

std::shared_ptr<TrackEntry> AnimationState::MakeEntry(int track, std::string_view name, bool isLooping, float delay) {
    const Animation* animation = _animations.Find(name);
    if (!animation)
        return nullptr;

    std::shared_ptr<TrackEntry> entry;
    const auto unused = std::ranges::find_if(_retired, [](const auto& retired) { return retired.use_count() == 1; });
    if (unused != _retired.end()) {
        entry = std::move(*unused);
        _retired.erase(unused);
    } else {
        entry = std::make_shared<TrackEntry>();
    }
    entry->Begin(track, *animation, isLooping, delay);
    return entry;
}

void AnimationState::Start(const std::shared_ptr<TrackEntry>& entry) {
    const auto track = static_cast<size_t>(entry->Track());
    if (track >= _tracks.size())
        _tracks.resize(track + 1);
    entry->_firstUpdate = _updateCount + 1;
    _tracks[track] = entry;
    onStart.Raise(*entry);
}

void AnimationState::Retire(std::shared_ptr<TrackEntry> entry) {
    entry->onComplete.Clear();
    entry->onEvent.Clear();
    _retired.push_back(std::move(entry));
}

} // namespace warren
