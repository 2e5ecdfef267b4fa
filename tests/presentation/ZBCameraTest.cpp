#include "presentation/camera/ZBCamera.h"
#include "presentation/LevelViewFixture.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/PoisonableComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {
namespace {

struct ZBCameraTest : LevelViewFixture {
    ZBCamera& camera = levelView.Owner().AddComponent<ZBCamera>();
    std::vector<Impact> impacts;

    ZBCameraTest() {
        camera.Watch(levelView, nullptr);
        camera.SetAspect(0.5f);
        camera.onImpact.AddForever([this](Impact impact) { impacts.push_back(impact); });
    }

    float FarthestFrom(Vector2 place, int frames) {
        float farthest = 0;
        while (frames-- > 0) {
            RunFrames(1);
            const Vector2 way = camera.GetView().center - place;
            farthest = std::max(farthest, std::hypot(way.x, way.y));
        }
        return farthest;
    }
};

TEST_F(ZBCameraTest, FollowsTheRabbitUntilMovedElsewhere) {
    Build({"R........."});
    camera.JumpToTarget();
    EXPECT_EQ(camera.GetView().center, (Vector2{0.5f, 0.5f}));
    RunFrames(20);
    game.Move(Direction::East);
    RunFrames(2);
    const float begun = camera.GetView().center.x;
    RunFrames(80);
    EXPECT_LT(begun, 1);
    EXPECT_NEAR(camera.GetView().center.x, 1.5f, 0.05f);

    camera.MoveCameraTo({7, 3}, 0.5f);
    RunFrames(10);
    EXPECT_LT(camera.GetView().center.x, 7);
    RunFrames(10);
    EXPECT_EQ(camera.GetView().center, (Vector2{7, 3}));
    camera.MoveCameraTo({0, 3}, 0.5f);
    camera.FollowRabbit();
    RunFrames(100);
    EXPECT_NEAR(camera.GetView().center.x, 1.5f, 0.05f);
}

TEST_F(ZBCameraTest, ShowsTheWholeLevelIfItFits) {
    Build({"R........."});
    for (const float width : {5.f, 12.f}) {
        camera.room = {0, 0, width, 1};
        camera.JumpToTarget();
        EXPECT_EQ(camera.GetView().center, (Vector2{width == 5 ? 2.5f : 0.5f, 0.5f}));
    }
    camera.Zoom(true, 0.15f);
    camera.room->width = 7;
    RunFrames(100);
    EXPECT_NEAR(camera.GetView().center.x, 3.5f, 0.01f)
        << "a level that fits only when zoomed out must be centred, too";
}

TEST_F(ZBCameraTest, CountsAsZoomingUntilItHasZoomedBack) {
    Build({"R"});
    camera.Zoom(true, 0.15f);
    RunFrames(30);
    EXPECT_EQ(camera.GetView().halfHeight, 7.5f);
    camera.tilesHeight = 12;
    camera.SetAspect(1);
    EXPECT_EQ(camera.GetView().halfHeight, 7.5f) << "a new aspect ratio must not change the view while it is zoomed";
    EXPECT_TRUE(camera.IsZooming());

    camera.Zoom(false, 0.15f);
    RunFrames(10);
    EXPECT_FALSE(camera.IsZooming());
    camera.SetAspect(1);
    EXPECT_EQ(camera.GetView().halfHeight, 6);

    camera.disableZoom = true;
    camera.Zoom(true, 0.15f);
    EXPECT_FALSE(camera.IsZooming());
}

TEST_F(ZBCameraTest, ShakeRequestsAddUpToAMaximum) {
    Build({"R"});
    camera.JumpToTarget();
    const Vector2 place = camera.GetView().center;

    camera.QueueShakeAmplitude(0.04f);
    EXPECT_GT(FarthestFrom(place, 1), 0);
    RunFrames(20);
    EXPECT_TRUE(impacts.empty());

    camera.QueueShakeAmplitude(0.05f);
    camera.QueueShakeAmplitude(0.05f);
    RunFrames(20);
    camera.QueueShakeAmplitude(1);
    EXPECT_LE(FarthestFrom(place, 10), camera.maxShakeAmplitude + 0.001f);
    EXPECT_EQ(impacts, (std::vector{Impact::Medium, Impact::Heavy}));
    RunFrames(10);
    EXPECT_EQ(camera.GetView().center, place);

    camera.screenShakeEnabled = false;
    camera.QueueShakeAmplitude(1);
    EXPECT_EQ(FarthestFrom(place, 5), 0);
}

TEST_F(ZBCameraTest, AWeakShakeWaitsForTheEndOfAStrongOne) {
    Build({"R"});
    camera.QueueShakeAmplitude(0.2f);
    RunFrames(1);
    camera.QueueShakeAmplitude(0.1f);
    RunFrames(1);
    EXPECT_EQ(impacts.size(), 1);
    RunFrames(20);
    EXPECT_EQ(impacts.size(), 2);
}

TEST_F(ZBCameraTest, ShakesAtExplosions) {
    Build({"R..b"}, {{'b', "crate_tnt"}});
    RunFrames(20);
    ASSERT_TRUE(impacts.empty());
    LevelEntity& crate = *Entity("b");
    crate.destroyComponent->DestroyByEntity(crate);
    RunFrames(3);
    EXPECT_FALSE(impacts.empty());
}

TEST_F(ZBCameraTest, ShakesWhenThePlayerIsHurtOrKilled) {
    Build({"R..s"}, {{'s', "saw_metal"}});
    RunFrames(20);
    Move("E");
    ASSERT_TRUE(impacts.empty());
    LevelEntity& rabbit = *Entity("R");
    rabbit.poisonableComponent->AffectByEntity(*Entity("s"));
    RunFrames(2);
    EXPECT_EQ(impacts.size(), 1);
    RunFrames(30);
    rabbit.destroyComponent->DestroyByEntity(*Entity("s"));
    RunFrames(60);
    EXPECT_EQ(impacts.size(), 2);
}

TEST_F(ZBCameraTest, FindsVisibleTilesWithoutGround) {
    Build({"R"});
    camera.MoveCameraTo({10.3f, 4.9f}, 0);
    const std::vector<Coordinate> liquid = camera.GetOffGroundCoordinates();
    ASSERT_EQ(liquid.size(), 9 * 15);
    EXPECT_EQ(liquid.front(), Coordinate(6, -3));
    EXPECT_EQ(liquid.back(), Coordinate(14, 11));

    EXPECT_EQ(camera.GetVisibleMinCoordinate(), Coordinate(9, 0));

    camera.MoveCameraTo({0.5f, 0.5f}, 0);
    EXPECT_EQ(camera.GetOffGroundCoordinates().size(), liquid.size() - 1);

    camera.Zoom(true, 0.1f);
    RunFrames(10);
    EXPECT_GT(camera.GetOffGroundCoordinates().size(), liquid.size());
}

} // namespace
} // namespace warren
