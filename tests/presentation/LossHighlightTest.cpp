/*
 * Lets a rabbit run into spikes and checks that just these spikes blink, and that their tint is
 * white again in the next round.
 */
#include "presentation/LossHighlight.h"

#include "presentation/LevelViewFixture.h"

namespace warren {
namespace {

TEST_F(LevelViewFixture, TheDestroyerOfTheRabbitBlinksUntilTheNextRound) {
    levelView.Owner().AddComponent<LossHighlight>().Watch(levelView);
    Build({"s.....Rt"}, {{'s', "spikes_metal"}, {'t', "spikes_metal"}});
    RunFrames(20);
    ASSERT_TRUE(game.Move(Direction::East));
    while (Result() != EndResult::Lose)
        RunFrames(1);
    bool hasBlinked = false;
    for (int frame = 0; frame < 15; ++frame) {
        RunFrames(1);
        // One darkened frame is enough, since a blinking tint also returns to normal in between.
        hasBlinked = hasBlinked || levelView.FindView(*Entity("t"))->tint.g < 0.6f;
        EXPECT_EQ(levelView.FindView(*Entity("s"))->tint, White);
    }
    EXPECT_TRUE(hasBlinked);
    game.Manager().ResetEnvironment({});
    RunFrames(60);
    EXPECT_EQ(levelView.FindView(*Entity("t"))->tint, White);
}

} // namespace
} // namespace warren
