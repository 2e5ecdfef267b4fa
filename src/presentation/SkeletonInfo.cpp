#include "presentation/SkeletonInfo.h"

#include <cctype>
#include <string>
#include <utility>

namespace warren {

namespace {

bool IsVariation(std::string_view animation, std::string_view name) {
    return animation.size() > name.size() + 1 && animation.starts_with(name) && animation[name.size()] == '_' &&
           std::isdigit(static_cast<unsigned char>(animation[name.size() + 1]));
}

// The one of that number among the variations, from 0; counts them when there is none of it.
const RigAnimation* FindVariation(const RigData& rig, std::string_view name, int number, int& count) {
    count = 0;
    for (const RigAnimation& animation : rig.animations) {
        if (IsVariation(animation.name, name) && count++ == number)
            return &animation;
    }
    return nullptr;
}

const RigAnimation* RandomVariation(const RigData& rig, std::string_view name, Random& random) {
    constexpr int None = -1;
    int count = 0;
    FindVariation(rig, name, None, count);
    return count == 0 ? rig.FindAnimation(name) : FindVariation(rig, name, random.Next(count), count);
}

} // namespace

const RigAnimation* SkeletonInfo::RandomAnimationVariation(const RigData& rig, std::string_view name,
                                                           Direction direction, Random& random) {
    const RigAnimation* animation = nullptr;
    if (direction != Direction::None) {
        std::string directed(name);
        directed += '_';
        directed += DirectionExtensions::ToStringLower(direction == Direction::West ? Direction::East : direction);
        animation = RandomVariation(rig, directed, random);
    }
    return animation ? animation : RandomVariation(rig, name, random);
}

std::shared_ptr<TrackEntry> PlayIdleAnimation(AnimationState& state, const RigData& rig, Direction direction,
                                              Random& random, std::function<void()> onComplete) {
    constexpr int LongIdlePercent = 5;
    constexpr float MixSeconds = 0.2f;
    const RigAnimation* idle = nullptr;
    if (random.Next(100) < LongIdlePercent)
        idle = SkeletonInfo::RandomAnimationVariation(rig, "idle_long", direction, random);
    if (!idle)
        idle = SkeletonInfo::RandomAnimationVariation(rig, "idle", direction, random);
    std::shared_ptr<TrackEntry> entry = idle ? state.SetAnimation(0, idle->name) : nullptr;
    if (!entry)
        return nullptr;
    entry->mixDuration = MixSeconds;
    if (onComplete)
        entry->onComplete.AddForever([complete = std::move(onComplete)](TrackEntry&) { complete(); });
    return entry;
}

} // namespace warren
