#include "engine/AnimationSet.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Sorts the events. Those at the same time keep their order. This is an insertion sort, because there are only a few.
void SortByTime(std::vector<AnimationEvent>& events) {
    for (auto event = events.begin(); event != events.end(); ++event) {
        const auto place = std::upper_bound(events.begin(), event, event->time,
                                            [](float time, const AnimationEvent& other) { return time < other.time; });
        std::rotate(place, event, event + 1);
    }
}

} // namespace

AnimationSet::AnimationSet(std::vector<Animation> animations) : _animations(std::move(animations)) {
    for (Animation& animation : _animations)
        SortByTime(animation.events);
}

const Animation* AnimationSet::Find(std::string_view name) const {
    const auto found = std::ranges::find(_animations, name, &Animation::name);
    return found == _animations.end() ? nullptr : &*found;
}

} // namespace warren
