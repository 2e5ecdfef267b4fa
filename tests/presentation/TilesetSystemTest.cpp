/*
 * Builds small levels from text maps, draws them and checks which sides of ground, walls and ice
 * count as open. SetUp joins the media, the level view and the TilesetSystem before a test calls
 * Build. SidesOf runs a frame and draws it before it reads the string of sides, so a change to the
 * level is visible in the next call. The tests share the list `pictures`, which holds the latest
 * drawing.
 */
#include "presentation/tilesets/TilesetSystem.h"
#include "engine/MainLoop.h"
#include "presentation/EntityDisplays.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/sprites/SpriteAnimationDisplay.h"
#include "presentation/tilesets/TilesetComponent.h"
#include "simulation/LevelFixture.h"
#include "simulation/entities/animation/SpriteAnimationComponent.h"
#include "simulation/entities/destruction/BurnableComponent.h"

namespace warren {

// Draws levels with all tile sets.
struct TilesetSystemTest : LevelFixture {
    std::unique_ptr<Media> media;
    MainLoop loop{game.GetScene()};
    LevelView* view = nullptr;
    DrawList pictures;

    void SetUp() override {
        auto loaded = Media::Load();
        // A fatal failure in SetUp skips the body of the test, so no test goes on with a null
        // `media` or `view`.
        ASSERT_TRUE(loaded) << loaded.Error();
        media = std::move(*loaded);
        SceneObject& object = game.GetScene().Create("LevelView");
        view = &object.AddComponent<LevelView>();
        view->Watch(game.Manager(), *media, EntityDisplays());
        object.AddComponent<TilesetSystem>().Watch(*view);
    }

    TilesetComponent& TilesetOf(std::string_view id) {
        return *view->FindView(*Entity(id))->Owner().GetComponent<TilesetComponent>();
    }

    // Draws the next frame, and returns the open sides of the object.
    std::string SidesOf(std::string_view id) {
        loop.RunFrame(MainLoop::FixedDelta);
        // Without this, entries of earlier frames would pile up, and comparing counts or vertices
        // between frames would be meaningless.
        pictures.Clear();
        view->Draw(pictures);
        return TilesetOf(id).directionsString;
    }
};

TEST_F(TilesetSystemTest, RiversStopInAPause) {
    Build({"R.w"}, {{'w', "river"}});
    const auto corners = [this] {
        SidesOf("w");
        std::vector<Vector2> positions;
        for (const DrawVertex& vertex : pictures.Vertices())
            positions.push_back(vertex.position);
        return positions;
    };
    Tick(40);
    game.Manager().Pause();
    const std::vector<Vector2> paused = corners();
    EXPECT_EQ(corners(), paused);
    game.Manager().Resume();
    // The first frame after the pause is dropped; the comparison uses the second one.
    corners();
    EXPECT_NE(corners(), paused);
}

TEST_F(TilesetSystemTest, UpdatesSidesWhenGroundIsAddedOrRemoved) {
    Build({"...", "R..", "..."});
    // The centre cell has ground on all eight sides, which gives "c". Removing (1, 0) opens "s",
    // so y grows towards the north.
    EXPECT_EQ(SidesOf("ground[1, 1]"), "c");
    const size_t count = pictures.Entries().size();
    game.Environment().RemoveEntity(*Entity("ground[1, 0]"));
    EXPECT_EQ(SidesOf("ground[1, 1]"), "s");
    EXPECT_NE(pictures.Entries().size(), count);
    const TilesetInfo info = TilesetOf("ground[1, 1]").GetTilesetInfo();
    EXPECT_EQ(info.depthSpriteName, "c");

    game.Environment().AddLevelEntity("ground", {1, 0});
    EXPECT_EQ(SidesOf("ground[1, 1]"), "c");
    // These two cells touch the centre only diagonally. The four direct neighbours are still
    // there, so the string stays "c", and the gaps appear as corner directions instead.
    game.Environment().RemoveEntity(*Entity("ground[0, 0]"));
    game.Environment().RemoveEntity(*Entity("ground[2, 0]"));
    EXPECT_EQ(SidesOf("ground[1, 1]"), "c");
    const TilesetInfo corners = TilesetOf("ground[1, 1]").GetTilesetInfo();
    EXPECT_EQ(corners.cornerDirections, std::vector({Direction8::SouthWest, Direction8::SouthEast}));
    EXPECT_EQ(corners.depthSpriteName, "corner_sw_es");
    EXPECT_EQ(corners.depthSortOrder, 1);
}

TEST_F(TilesetSystemTest, SeparatesWallsThatBurn) {
    Build({"R.ww"}, {{'w', "wall_wood"}});
    // The walls stand at x = 2 ("w") and x = 3 ("wA"). The neighbour closes the east side of "w",
    // which leaves "nsw". Once "wA" burns, "w" also opens to the east, while "wA" itself stays
    // closed to the west.
    EXPECT_EQ(SidesOf("w"), "nsw");
    Entity("wA")->burnableComponent->AffectByEntity(*Entity("R"));
    EXPECT_EQ(SidesOf("w"), "nesw");
    EXPECT_EQ(SidesOf("wA"), "nes") << "the burning wall must keep its sprite";
}

TEST_F(TilesetSystemTest, ALevelWithAnUnknownThemeUsesForest) {
    // The fallback must reach both the environment and its entity pool, which each keep a theme of
    // their own.
    theme = static_cast<Theme>(77);
    Build({"R."});
    EXPECT_EQ(SidesOf("ground[1, 0]"), "nes");
    EXPECT_EQ(game.Environment().GetTheme(), Theme::Forest);
    EXPECT_EQ(game.Environment().entityPool->theme, Theme::Forest);
}

TEST_F(TilesetSystemTest, SeparatesIceThatThaws) {
    Build({"R.ii"}, {{'i', "ground_ice"}});
    Tick(20);
    EXPECT_EQ(SidesOf("i"), "nsw");
    Entity("iA")->burnableComponent->AffectByEntity(*Entity("R"));
    EXPECT_EQ(SidesOf("i"), "nesw");
}

// When an entity of the level appears, the simulation plays "spawn", and nothing after it. Without "idle", the entity
// would stay on the last frame of "spawn".
TEST_F(TilesetSystemTest, SpriteAnimationsReturnToIdleAfterSpawning) {
    SpriteAnimation idle;
    idle.name = "idle";
    idle.frameSpriteNamesByLayerIndex = {{0, {"-"}}};
    SpriteAnimation spawn;
    spawn.name = "spawn";
    spawn.frameSpriteNamesByLayerIndex = {{0, {"-", "-", "-"}}};
    // Three frames of 0.1 seconds make "spawn" last 0.3 seconds, which the frames run below must
    // outlast.
    spawn.timePerFrame = 0.1f;
    media->SpriteAnimations().LoadAnimations(
        {"ground_breakable", {{0}}, {idle, spawn}, {{"forest", std::vector<std::string>()}}}, "forest");
    Build({"Rb"}, {{'b', "ground_breakable"}});
    view->view = {{1, 0.5f}, 5, 1};
    SpriteAnimationComponent& component = *Entity("b")->spriteAnimationComponent;
    component.playSpawnAnimation = component.playIdleAnimation = true;
    // The flags were changed after Build, so the callback is called by hand to act on them.
    component.OnEnvironmentSetUpComplete();

    const auto& display = *view->FindView(*Entity("b"))->Owner().GetComponent<SpriteAnimationDisplay>();
    loop.RunFrame(MainLoop::FixedDelta);
    EXPECT_EQ(display.Animator().state->animation->name, "spawn");
    for (int i = 0; i < 12; ++i)
        loop.RunFrame(MainLoop::FixedDelta);
    EXPECT_EQ(display.Animator().state->animation->name, "idle");
}

} // namespace warren
