/*
 * Counts the items on display after the rabbit has walked onto gold or a crown, and after it has
 * left through a portal.
 */
#include "presentation/PickedUpItems.h"

#include "presentation/LevelViewFixture.h"

namespace warren {
namespace {

TEST_F(LevelViewFixture, PickedUpItemsAreShownExceptForCrowns) {
    PickedUpItems& items = levelView.Owner().AddComponent<PickedUpItems>();
    items.Watch(levelView);
    Build({"Rgc"}, {{'g', "gold"}, {'c', "crown_fire"}});
    RunFrames(30);
    ASSERT_TRUE(game.Move(Direction::East));
    // After 8 frames the gold has left the level but is still on display. Another 20 frames later
    // the display is empty again.
    RunFrames(8);
    EXPECT_FALSE(Entity("g"));
    EXPECT_EQ(items.ShownCount(), 1u);
    RunFrames(20);
    EXPECT_EQ(items.ShownCount(), 0u);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(8);
    // The crown must really have been taken, or the count of zero would prove nothing.
    EXPECT_FALSE(Entity("c"));
    EXPECT_EQ(items.ShownCount(), 0u);
}

TEST_F(LevelViewFixture, PickedUpItemsDisappearWithTheirOwner) {
    PickedUpItems& items = levelView.Owner().AddComponent<PickedUpItems>();
    items.Watch(levelView);
    Build({"RgE"}, {{'g', "gold"}, {'E', "portal_ground"}});
    RunFrames(30);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(5);
    EXPECT_EQ(items.ShownCount(), 1u);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(6);
    EXPECT_FALSE(game.Environment().localPlayer);
    EXPECT_EQ(items.ShownCount(), 0u);
}

} // namespace
} // namespace warren
