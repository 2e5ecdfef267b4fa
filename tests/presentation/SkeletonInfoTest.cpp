/*
 * Checks how animations are chosen by name and direction, using rigs that consist of little more
 * than a list of names. The last test feeds the choice into an AnimationState and lets idle
 * animations follow each other.
 */
#include "presentation/SkeletonInfo.h"

#include <gtest/gtest.h>

#include <set>

namespace warren {
namespace {

RigData RigWith(const std::vector<std::string>& animations) {
    RigData rig;
    for (const std::string& name : animations)
        rig.animations.push_back({name, 1, {}, {}, {}});
    return rig;
}

TEST(SkeletonInfoTest, VariationsForTheDirectionArePreferred) {
    const RigData rig = RigWith({"idle", "idle_1", "idle_2", "idle_long", "run", "run_east_1", "jump_north"});
    struct Case {
        const char* name;
        Direction direction;
        std::set<std::string> expected;
    };
    // Numbered variations win over the plain name, and idle_long is not one of them. West uses the
    // animation for east. North falls back to the plain run, but jump has neither a plain form nor
    // one for south, so nothing is found.
    const Case cases[] = {
        {"idle", Direction::None, {"idle_1", "idle_2"}}, {"idle", Direction::South, {"idle_1", "idle_2"}},
        {"run", Direction::West, {"run_east_1"}},        {"run", Direction::North, {"run"}},
        {"jump", Direction::North, {"jump_north"}},      {"jump", Direction::South, {"none"}},
    };
    Random random(1);
    for (const Case& each : cases) {
        std::set<std::string> found;
        // Fifty draws are plenty to meet both variations of idle, and the fixed seed makes the
        // result repeatable.
        for (int i = 0; i < 50; ++i) {
            const RigAnimation* animation =
                SkeletonInfo::RandomAnimationVariation(rig, each.name, each.direction, random);
            found.insert(animation ? animation->name : "none");
        }
        EXPECT_EQ(found, each.expected) << each.name;
    }
}

TEST(SkeletonInfoTest, BaseNamesOmitDirectionsAndNumbers) {
    const RigData rig = RigWith({"idle", "idle_1", "idle_long_1", "move_north_2", "death_center_3"});
    // Only directions and numbers at the end are cut off: idle_long_1 becomes idle_long, while
    // death_center_3 loses two parts.
    EXPECT_EQ(SkeletonInfo::BaseAnimationNames(rig), (std::set<std::string>{"death", "idle", "idle_long", "move"}));
    EXPECT_EQ(SkeletonInfo::AnimationVariationNames(rig, "idle", Direction::None), std::vector<std::string>{"idle_1"});
    // The list has no substitute for a missing direction, although idle and idle_1 exist.
    EXPECT_TRUE(SkeletonInfo::AnimationVariationNames(rig, "idle", Direction::North).empty());
}

TEST(SkeletonInfoTest, IdleAnimationsCanBeRepeated) {
    const RigData rig = RigWith({"idle_1", "idle_long"});
    const AnimationSet animations(rig.Timing());
    AnimationState state(animations);
    Random random(1);
    int shortRounds = 0;
    int longRounds = 0;
    // Passes itself on as the callback for the end, so each animation starts the next one. That
    // takes a named std::function, which must live as long as the state is updated.
    std::function<void()> idle = [&] {
        const auto entry = PlayIdleAnimation(state, rig, Direction::South, random, idle);
        ++(entry->Name() == "idle_1" ? shortRounds : longRounds);
    };
    idle();
    for (int i = 0; i < 200; ++i)
        state.Update(1);
    EXPECT_GT(longRounds, 0);
    // The long animation must turn up now and then, but the short one has to be played more than
    // five times as often.
    EXPECT_GT(shortRounds, 5 * longRounds);

    EXPECT_EQ(PlayIdleAnimation(state, RigWith({"run"}), Direction::South, random), nullptr);
}

} // namespace
} // namespace warren
