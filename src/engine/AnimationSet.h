#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct AnimationEvent {
    float time = 0;
    std::string name;
};

// Times count in whatever unit the owner advances its AnimationState by: ticks in the simulation.
struct Animation {
    std::string name;
    float duration = 0;
    std::vector<AnimationEvent> events;
};

// The animations of one kind of figure, in the order of its data. What plays them points into the set.
class AnimationSet {
public:
    explicit AnimationSet(std::vector<Animation> animations);
    AnimationSet(const AnimationSet&) = delete;
    AnimationSet& operator=(const AnimationSet&) = delete;

    const std::vector<Animation>& All() const { return _animations; }

    // Null when there is none of that name.
    const Animation* Find(std::string_view name) const;

private:
    std::vector<Animation> _animations;
};

} // namespace warren
