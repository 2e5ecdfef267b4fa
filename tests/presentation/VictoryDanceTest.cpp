/*
 * Plays short levels to a win and checks the dance at the exit, along with the place where the
 * camera sees the rabbit. Each test adds a ZBCamera and a VictoryDance to the owner of the level
 * view and connects the camera first, because the dance watches both. After Build and some frames,
 * a move to the east leads to the exit, and more frames pass before the dance is examined.
 */
#include "presentation/VictoryDance.h"

#include "presentation/EntityView.h"
#include "presentation/LevelViewFixture.h"
#include "presentation/camera/ZBCamera.h"

#include <algorithm>
#include <array>
#include <set>

namespace warren {
namespace {

TEST_F(LevelViewFixture, TheWinnerDancesOnThePortalUntilTheNextRound) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    VictoryDance& dance = levelView.Owner().AddComponent<VictoryDance>();
    dance.Watch(levelView, camera);
    Build({"R.E"});
    RunFrames(30);
    // The exit is two cells away, so the dance must still be off before the first and the second
    // move.
    for (int step = 0; step < 2; ++step) {
        EXPECT_FALSE(dance.IsPlaying());
        ASSERT_TRUE(game.Move(Direction::East));
        RunFrames(30);
    }
    ASSERT_EQ(Result(), EndResult::Win);
    EXPECT_TRUE(dance.IsPlaying());
    // The exit is in cell (2, 0), whose centre is (2.5, 0.5).
    EXPECT_EQ(camera.PlaceOfRabbit(), (Vector2{2.5f, 0.5f}));

    // The settings below take a pointer to the replay. A copy keeps it independent of what the
    // reset does to the module's own replay.
    const Replay won = game.Manager().replayModule.replay;
    game.Manager().ResetEnvironment({.replay = &won, .isHint = true});
    // No frame runs in between: the reset itself must end the dance.
    EXPECT_FALSE(dance.IsPlaying());
    RunFrames(200);
    ASSERT_EQ(Result(), EndResult::UseHint);
    EXPECT_TRUE(dance.IsPlaying()) << "the rabbit must also dance after a hint has shown the solution";
}

TEST_F(LevelViewFixture, TheWinnerDancesOnAMovingExit) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    VictoryDance& dance = levelView.Owner().AddComponent<VictoryDance>();
    dance.Watch(levelView, camera);
    Build({"RE      "}, {},
          [this](LevelDefinition&) { Object("ground[1, 0]")->positionalMovement.emplace(Coordinate(6, 0)).speed = 3; });
    RunFrames(16);
    ASSERT_TRUE(game.Move(Direction::East));
    RunFrames(30);
    ASSERT_TRUE(dance.IsPlaying());
    const float x = Entity("ground[1, 0]")->WorldCenter().x;
    RunFrames(40);
    // Proves that the exit moved by more than a cell during the dance. Otherwise the checks below
    // would also pass for a dance that stays in place.
    ASSERT_GT(Entity("ground[1, 0]")->WorldCenter().x, x + 1);
    EXPECT_NEAR(MiddleOnGround(dance, "ground[1, 0]"), 0, 0.2f);
    EXPECT_NEAR(camera.PlaceOfRabbit().x, Entity("ground[1, 0]")->WorldCenter().x, 0.2f)
        << "the camera must follow the moving exit";
}

TEST_F(LevelViewFixture, ShotsAreHiddenAndSilentAfterAWin) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    VictoryDance& dance = levelView.Owner().AddComponent<VictoryDance>();
    dance.Watch(levelView, camera);
    Build({"t.........", "       RE "}, {{'t', "turret_metal_fire"}},
          [this](LevelDefinition&) { Object("t")->startRotation = 90; });
    RunFrames(60);
    ASSERT_TRUE(game.Move(Direction::East));
    float seen = 0;
    bool flies = false;
    std::set<std::string> told;
    const auto listening = game.Environment().onCue.Add([&](const Cue& cue) {
        // The end of a looping sound makes nothing audible, so it doesn't count.
        if (cue.kind != Cue::Kind::EndOfLoopingSound)
            told.emplace(cue.name);
    });
    for (int frame = 0; frame < 120; ++frame) {
        // Shots and sounds get 30 frames to fade after the move; what was heard until then is
        // forgotten.
        if (frame == 30)
            told.clear();
        RunFrames(1);
        for (const EntityView* view : levelView.Views()) {
            if (frame < 30 || !view->entity->projectileComponent)
                continue;
            flies = true;
            seen = std::max(seen, view->color.a);
        }
    }
    EXPECT_TRUE(dance.IsPlaying());
    // Without a projectile in the air, `seen` would stay 0 and the next check would prove nothing.
    EXPECT_TRUE(flies);
    EXPECT_EQ(seen, 0);
    // The message is evaluated only if the check fails, so begin() is not dereferenced for an
    // empty set.
    EXPECT_TRUE(told.empty()) << *told.begin();
}

TEST_F(LevelViewFixture, TheWinnerDancesInItsOutfit) {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    camera.Watch(levelView, nullptr);
    VictoryDance& dance = levelView.Owner().AddComponent<VictoryDance>();
    dance.Watch(levelView, camera);
    // Holds the texture places of each drawn dance, without positions. Two outfits with the same
    // pictures would collapse into one element.
    std::set<std::vector<std::array<int, 3>>> looks;
    for (const char* skin : {"", "snowdrop"}) {
        levelView.outfit.rabbit = skin;
        Build({"RE"});
        RunFrames(30);
        ASSERT_TRUE(game.Move(Direction::East));
        while (!dance.IsPlaying())
            RunFrames(1);
        DrawList list;
        dance.Draw(list);
        std::vector<std::array<int, 3>> pictures;
        for (const DrawVertex& vertex : list.Vertices())
            pictures.push_back({vertex.page, vertex.u, vertex.v});
        ASSERT_FALSE(pictures.empty());
        looks.insert(pictures);
    }
    EXPECT_EQ(looks.size(), 2);
}

} // namespace
} // namespace warren
