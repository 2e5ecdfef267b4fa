#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct AnimationEvent {
    float time = 0;
    std::string name;
};

// Times are in the same unit as the argument of AnimationState::Update. The simulation uses ticks.
struct Animation {
    std::string name;
    float duration = 0;
    std::vector<AnimationEvent> events;
};

// The animations of one kind of character. A TrackEntry points to its animation in this set.
class AnimationSet {
public:
    explicit AnimationSet(std::vector<Animation> animations);
    AnimationSet(const AnimationSet&) = delete;
    AnimationSet& operator=(const AnimationSet&) = delete;

    const std::vector<Animation>& All() const { return _animations; }

    // Null if there is no animation of that name.
    const Animation* Find(std::string_view name) const;

private:
    std::vector<Animation> _animations;
};

} // namespace warren
