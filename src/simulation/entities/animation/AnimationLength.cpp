/*
 * Describes the fields of AnimationLength for records and turns named lengths into the engine's
 * Animation objects.
 */
#include "simulation/entities/animation/AnimationLength.h"

#include "engine/Record.h"

namespace warren {

template<> Record<AnimationLength> Describe() {
    return {
        {"ticks", &AnimationLength::ticks, Field::Required},
        {"events", &AnimationLength::events},
    };
}

std::vector<Animation> ToAnimations(const OrderedMap<AnimationLength>& lengths) {
    std::vector<Animation> animations;
    for (const auto& [name, length] : lengths) {
        Animation& animation = animations.emplace_back();
        animation.name = name;
        // Times stay in ticks, not seconds: an animation of 90 ticks gets the duration 90.
        animation.duration = static_cast<float>(length.ticks);
        for (const auto& [event, tick] : length.events)
            animation.events.push_back({static_cast<float>(tick), event});
    }
    return animations;
}

} // namespace warren
