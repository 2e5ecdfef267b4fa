/*
 * Checks the surroundings of the land: sand, shallows, liquid, colours and fog. Configure builds
 * the background for a theme from the grounds of the level, and UpdateSandSprites repairs it
 * around changed grounds, so both ways must lead to the same result. The sand is compared by the
 * names of its sprites; the other layers are drawn into a list and measured by counting entries or
 * adding up their sizes. In the append mode the sand comes from stored coordinates instead and
 * ignores the grounds.
 */
#include "presentation/background/EnvironmentBackground.h"

#include "presentation/LevelViewFixture.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/Daylight.h"

#include <cmath>

namespace warren {
namespace {

struct EnvironmentBackgroundTest : LevelViewFixture {
    EnvironmentBackground& background = levelView.Owner().AddComponent<EnvironmentBackground>();

    EnvironmentBackgroundTest() { background.Watch(levelView); }

    // Lists the sand sprites row by row, from north to south, as in "nw n ne".
    std::string SandNames() const {
        // The keys are negative because a map begins with the lowest one, while the northernmost
        // row has the greatest y.
        std::map<int, std::string> rows;
        for (const SpriteNameCoordinate& sand : background.GetSandSpriteNameCoordinates())
            rows[-sand.coordinate.y] += (rows[-sand.coordinate.y].empty() ? "" : " ") + sand.spriteName;
        std::string all;
        for (const auto& [y, row] : rows)
            all += (all.empty() ? "" : ", ") + row;
        return all;
    }
};

TEST_F(EnvironmentBackgroundTest, SandIsNamedAfterItsOpenSides) {
    Build({"   ", " R ", "   "});
    background.Configure(theme);
    // A single ground gets sand on its own tile and on the eight around it. Each letter stands for
    // a side without sand, in alphabetical order, and c has no open side.
    EXPECT_EQ(SandNames(), "nw n ne, w c e, sw s es");
    EXPECT_TRUE(background.HasSandSpriteAtCoordinate({0, 0}));
    EXPECT_FALSE(background.HasSandSpriteAtCoordinate({3, 0}));
}

TEST_F(EnvironmentBackgroundTest, SandIsUpdatedForSingleGrounds) {
    // The gap in the fourth row is at (2, 2), where a ground is added at the end.
    Build({"......", "......", "..R...", ".. ...", "......", "......"});
    background.Configure(theme);
    // Updates only the surroundings of one ground, then builds everything anew and expects the
    // same names. The names have to be read in between, because Configure replaces the updated
    // sand.
    const auto expectSameAsAnew = [this](Coordinate changed) {
        background.UpdateSandSprites(std::vector{changed});
        const std::string names = SandNames();
        background.Configure(theme);
        EXPECT_EQ(names, SandNames());
    };
    const std::string before = SandNames();
    // These are a ground next to the gap, its neighbour and a corner of the level, so that holes
    // grow together and the outer edge changes too.
    for (const Coordinate ground : {Coordinate(3, 3), Coordinate(4, 3), Coordinate(5, 0)}) {
        game.Environment().RemoveEntity(*game.Environment().GroundEntityAtStartCoordinate(ground));
        expectSameAsAnew(ground);
    }
    // Makes sure that removing the grounds had an effect, as otherwise the comparisons would hold
    // without any update.
    EXPECT_NE(SandNames(), before);
    game.Environment().AddLevelEntity("ground", {2, 2});
    expectSameAsAnew({2, 2});
}

TEST_F(EnvironmentBackgroundTest, EachDaylightHasItsOwnLightAndColours) {
    Build({"R"});
    std::set<std::string> colors;
    for (const Daylight& daylight : Daylights) {
        EXPECT_TRUE(levelView.GetMedia().Sprites().Find("Sprites/Background", daylight.picture)) << daylight.picture;
        levelView.daylight = &daylight;
        // The veil lies over the lava, so the mixed colour is what the player sees.
        const Color lava = Mix(daylight.lava, daylight.veil, daylight.veil.a);
        EXPECT_GT(lava.r, 2 * lava.b) << "lava must not look like the purple land: " << daylight.picture;
        for (const Theme each : ThemeHelper::AllThemes) {
            background.Configure(each);
            const Color color = background.ClearColor();
            colors.insert(std::to_string(color.r) + " " + std::to_string(color.g) + " " + std::to_string(color.b));
        }
    }
    // The set drops equal colours, so each pair of daylight and theme needs a background colour of
    // its own.
    EXPECT_EQ(colors.size(), Daylights.size() * ThemeHelper::AllThemes.size());
}

TEST_F(EnvironmentBackgroundTest, StoredSandIsNotUpdated) {
    background.sandSpriteMode = EnvironmentBackground::SandSpriteMode::Append;
    Build({"R"});
    background.Configure(theme);
    // In this mode, configuring the background creates no sand for the ground.
    EXPECT_EQ(SandNames(), "");
    // The last argument shifts the stored coordinates, so the sprites end up at (5, 5) and (6, 5).
    background.ApplySandSpriteCoordinates(std::vector<SpriteNameCoordinate>{{"nsw", {0, 0}}, {"nes", {1, 0}}}, {5, 5});
    // In the other mode this would rename the sand according to the grounds nearby.
    background.UpdateSandSprites(std::vector{Coordinate(0, 0)});
    EXPECT_EQ(SandNames(), "nsw nes");
    EXPECT_TRUE(background.HasSandSpriteAtCoordinate({6, 5}));

    background.ApplySandSpriteCoordinates(std::vector<SpriteNameCoordinate>{{"c", {5, 4}}});
    // Removes the sprite at y = 4 but keeps those at y = 5, so the limit itself isn't included.
    background.PoolSandSpritesBelow(5);
    EXPECT_EQ(SandNames(), "nsw nes");
}

TEST_F(EnvironmentBackgroundTest, ShallowsSurroundTheLandAndAreNotDrawnBelowIt) {
    Build({"...", ".R.", "..."});
    // The view reaches 10 tiles in each direction, so none of the shallows are cut off.
    levelView.view = {{1.5f, 1.5f}, 10, 1};
    const auto countSquares = [this] {
        DrawList list;
        background.Draw(list);
        constexpr DrawOrder Order = OrderIn(SortingLayer::Sand, 0);
        int squares = 0;
        for (const DrawList::Entry& entry : list.Entries()) {
            const DrawVertex* corners = &list.Vertices()[entry.firstVertex];
            const float width = std::abs(corners[2].position.x - corners[0].position.x);
            // An entry can cover several squares in a row, so its width is counted. Subtracting
            // 0.01 keeps a rounding error from turning a width of 2 into 3.
            if (entry.order.layer == Order.layer && entry.order.order == Order.order)
                squares += static_cast<int>(std::ceil(width - 0.01f)); // rounds up partly visible squares
        }
        return squares;
    };
    background.Configure(theme);
    // The shallows reach beyond the 3 by 3 land to 6 by 6 squares, and the 2 by 2 in its middle
    // are hidden: 36 - 4 = 32.
    EXPECT_EQ(countSquares(), 6 * 6 - 2 * 2);
    game.Environment().RemoveEntity(*game.Environment().GroundEntityAtStartCoordinate({1, 1}));
    background.UpdateSandSprites(std::vector{Coordinate(1, 1)});
    EXPECT_EQ(countSquares(), 6 * 6) << "the hole must have shallows, too";
}

TEST_F(EnvironmentBackgroundTest, LiquidIsDrawnOnceAndNotBelowTheLand) {
    Build({".....", ".....", "..R..", ".....", "....."});
    // The centre isn't aligned with the tiles, so the liquid is cut at the edges of the screen and
    // its area must still be exact.
    levelView.view = {{2.7f, 2.4f}, 10, 1};
    const auto areaOfLiquid = [this] {
        DrawList list;
        background.Draw(list);
        float area = 0;
        for (const DrawList::Entry& entry : list.Entries()) {
            const DrawVertex* corners = &list.Vertices()[entry.firstVertex];
            const Vector2 size = corners[2].position - corners[0].position;
            area += entry.order.layer == int32_t(SortingLayer::Background) ? size.x * size.y : 0;
        }
        return area;
    };
    // The view extends 10 in each direction, which makes 20 by 20.
    constexpr float Screen = 20 * 20;
    background.Configure(theme);
    // Overlapping pieces would make the sum too large and gaps too small. The 5 by 5 land hides
    // only 4 by 4, because the liquid continues below its shore: 400 - 16 = 384.
    EXPECT_NEAR(areaOfLiquid(), Screen - 4 * 4, 0.01f);
    game.Environment().RemoveEntity(*game.Environment().GroundEntityAtStartCoordinate({2, 2}));
    background.UpdateSandSprites(std::vector{Coordinate(2, 2)});
    // The hole is one tile wide, but the liquid also reaches half a tile below the land on each
    // side, which adds 2 by 2.
    EXPECT_NEAR(areaOfLiquid(), Screen - 4 * 4 + 2 * 2, 0.01f) << "liquid must fill the hole and lie below its shore";
}

TEST_F(EnvironmentBackgroundTest, FogCoversEverythingOutsideTheMask) {
    Build({"R"});
    // The visible area goes from 0 to 10 in both directions.
    levelView.view = {{5, 5}, 5, 1};
    DrawList list;
    const auto countDrawn = [&] {
        list.Clear();
        background.Draw(list);
        return list.Entries().size();
    };
    const size_t without = countDrawn();
    constexpr size_t Layers = 8;
    background.fogMask = Rect{2, 2, 3, 3};
    // The mask lies inside the view, so fog is needed on all four sides, with eight entries per
    // side.
    EXPECT_EQ(countDrawn(), without + 4 * Layers);
    // This mask covers the view up to x = 3 over its full height, which leaves a single side.
    background.fogMask = Rect{-1, -1, 4, 20};
    EXPECT_EQ(countDrawn(), without + Layers) << "fog must be drawn only to the right of the mask";
    // The mask covers the whole view, so no fog may be drawn.
    background.fogMask = Rect{-1, -1, 20, 20};
    EXPECT_EQ(countDrawn(), without);
}

} // namespace
} // namespace warren
