#include "presentation/SkeletonInfo.h"

#include <algorithm>
#include <cctype>
#include <string>

namespace warren::SkeletonInfo {

namespace {

bool IsVariation(std::string_view animation, std::string_view name) {
    return animation.size() > name.size() + 1 && animation.starts_with(name) && animation[name.size()] == '_' &&
           std::isdigit(static_cast<unsigned char>(animation[name.size() + 1]));
}

std::vector<const RigAnimation*> VariationsOf(const RigData& rig, std::string_view name) {
    std::vector<const RigAnimation*> variations;
    for (const RigAnimation& animation : rig.animations) {
        if (IsVariation(animation.name, name))
            variations.push_back(&animation);
    }
    const RigAnimation* plain = rig.FindAnimation(name);
    if (variations.empty() && plain)
        variations.push_back(plain);
    return variations;
}

} // namespace

std::vector<const RigAnimation*> AnimationVariations(const RigData& rig, std::string_view name, Direction direction) {
    const Direction drawn = direction == Direction::West ? Direction::East : direction;
    std::vector<const RigAnimation*> variations;
    if (drawn != Direction::None)
        variations =
            VariationsOf(rig, std::string(name) + "_" + std::string(DirectionExtensions::ToStringLower(drawn)));
    return variations.empty() ? VariationsOf(rig, name) : variations;
}

const RigAnimation* RandomAnimationVariation(const RigData& rig, std::string_view name, Direction direction,
                                             Random& random) {
    const auto variations = AnimationVariations(rig, name, direction);
    return variations.empty() ? nullptr
                              : variations[static_cast<size_t>(random.Next(static_cast<int32_t>(variations.size())))];
}

} // namespace warren::SkeletonInfo
