/*
 * Finds animations of a rig by the words in their names. Directed() adds the direction to a name,
 * IsVariation() recognises its numbered variations, and RandomVariation() picks one of these or
 * the plain animation. PlayIdleAnimation() builds on this to start an idle animation. BaseName()
 * goes the opposite way and strips directions and numbers.
 */
#include "presentation/SkeletonInfo.h"

#include "core/SkeletonAnimationExtensions.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <ranges>
#include <utility>

namespace warren {

namespace {

// The character after the underscore must be a digit: "idle" matches "idle_2", but not
// "idle_long_2". The check of the size comes first, so that the digit's index is valid.
bool IsVariation(std::string_view animation, std::string_view name) {
    return animation.size() > name.size() + 1 && animation.starts_with(name) && animation[name.size()] == '_' &&
           std::isdigit(static_cast<unsigned char>(animation[name.size() + 1]));
}

// Returns the variation with this index, starting at 0. If there is none, returns null, and `count` is
// the number of variations.
const RigAnimation* FindVariation(const RigData& rig, std::string_view name, int number, int& count) {
    count = 0;
    for (const RigAnimation& animation : rig.animations) {
        // The count only rises for variations, so `number` is an index among them and not among
        // all animations.
        if (IsVariation(animation.name, name) && count++ == number)
            return &animation;
    }
    return nullptr;
}

const RigAnimation* RandomVariation(const RigData& rig, std::string_view name, Random& random) {
    constexpr int None = -1;
    int count = 0;
    // No index equals -1, so this call runs through all animations and just counts the variations.
    FindVariation(rig, name, None, count);
    return count == 0 ? rig.FindAnimation(name) : FindVariation(rig, name, random.Next(count), count);
}

std::string Directed(std::string_view name, Direction direction) {
    std::string directed(name);
    // There are no separate names for West: "run" becomes "run_east" for both East and West, and
    // stays "run" without a direction.
    if (direction != Direction::None)
        directed.append("_").append(
            DirectionExtensions::ToStringLower(direction == Direction::West ? Direction::East : direction));
    return directed;
}

bool IsDirectionOrNumber(std::string_view word) {
    constexpr std::string_view Directions[] = {"north", "east", "south", "west", "center"};
    // One digit anywhere makes a word count as a number.
    return std::ranges::find(Directions, word) != std::end(Directions) ||
           std::ranges::any_of(word, [](unsigned char letter) { return std::isdigit(letter); });
}

std::string BaseName(std::string_view animation) {
    std::string base;
    for (const auto part : std::views::split(animation, '_')) {
        const std::string_view word(part.begin(), part.end());
        // Drops such words wherever they stand: "idle_long_east_2" becomes "idle_long".
        if (!IsDirectionOrNumber(word))
            base.append(base.empty() ? "" : "_").append(word);
    }
    return base;
}

} // namespace

std::set<std::string> SkeletonInfo::BaseAnimationNames(const RigData& rig) {
    std::set<std::string> names;
    for (const RigAnimation& animation : rig.animations)
        names.insert(BaseName(animation.name));
    return names;
}

std::vector<std::string> SkeletonInfo::AnimationVariationNames(const RigData& rig, std::string_view name,
                                                               Direction direction) {
    const std::string directed = Directed(name, direction);
    std::vector<std::string> names;
    for (const RigAnimation& animation : rig.animations) {
        if (IsVariation(animation.name, directed))
            names.push_back(animation.name);
    }
    if (names.empty() && rig.FindAnimation(directed))
        names.push_back(directed);
    return names;
}

const RigAnimation* SkeletonInfo::RandomAnimationVariation(const RigData& rig, std::string_view name,
                                                           Direction direction, Random& random) {
    const RigAnimation* animation = nullptr;
    if (direction != Direction::None)
        animation = RandomVariation(rig, Directed(name, direction), random);
    // The name without a direction is only tried if the directed one has neither variations nor a
    // plain animation. If "idle_east" exists, "idle_1" is never picked for East.
    return animation ? animation : RandomVariation(rig, name, random);
}

std::shared_ptr<TrackEntry> PlayIdleAnimation(AnimationState& state, const RigData& rig, Direction direction,
                                              Random& random, std::function<void()> onComplete) {
    constexpr int LongIdlePercent = 5;
    constexpr float MixSeconds = 0.2f;
    const RigAnimation* idle = nullptr;
    // True for the values 0 to 4 of 100. A rig without a long idle animation then gets an ordinary
    // one below.
    if (random.Next(100) < LongIdlePercent)
        idle = SkeletonInfo::RandomAnimationVariation(rig, "idle_long", direction, random);
    if (!idle)
        idle = SkeletonInfo::RandomAnimationVariation(rig, "idle", direction, random);
    if (!idle)
        return nullptr;
    auto entry = AnimationStateExtensions::SetAnimation(state, 0, idle->name, std::move(onComplete));
    if (entry)
        entry->mixDuration = MixSeconds;
    return entry;
}

} // namespace warren
