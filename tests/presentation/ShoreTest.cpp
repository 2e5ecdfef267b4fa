#include "presentation/weather/Shore.h"
#include "core/RectExtensions.h"
#include "presentation/LevelViewFixture.h"

namespace warren {
namespace {

struct ShoreTest : LevelViewFixture {
    Shore& shore = levelView.Owner().AddComponent<Shore>();

    ShoreTest() { shore.Watch(levelView); }

    // The corners of all pictures, four each.
    std::vector<Vector2> Corners() {
        DrawList list;
        shore.Draw(list);
        std::vector<Vector2> corners;
        for (const DrawVertex& vertex : list.Vertices())
            corners.push_back(vertex.position);
        return corners;
    }

    bool IsAnythingAt(Coordinate tile) { return IsAnythingAt(LevelEnvironment::CenterForCoordinate(tile)); }

    bool IsAnythingAt(Vector2 place) {
        const std::vector<Vector2> corners = Corners();
        for (size_t i = 0; i < corners.size(); i += 4) {
            const auto [west, east] = std::minmax({corners[i].x, corners[i + 1].x, corners[i + 2].x});
            const auto [south, north] = std::minmax({corners[i].y, corners[i + 1].y, corners[i + 2].y});
            if (west < place.x && place.x < east && south < place.y && place.y < north)
                return true;
        }
        return false;
    }
};

TEST_F(ShoreTest, ItKeepsOutOfTheGameInEveryLand) {
    // On ~ it may grow; a space is a gap, or on the way of what moves.
    const std::vector<std::string> map = {
        "..........~~~~", //
        ".R.. ..  .m   ", //
        "..........    ", //
        "~~~~          ", //
        "~~~~..... ....",
    };
    std::vector<std::string> rows = map;
    for (std::string& row : rows)
        std::ranges::replace(row, '~', ' ');
    for (const Theme each : {Theme::Forest, Theme::Hell, Theme::Snow}) {
        theme = each;
        Build(rows, {{'m', "ground"}}, [](LevelDefinition& level) {
            level.TileObjectWithId("m", false)->positionalMovement = PositionalMovement(Coordinate(3, 0));
        });
        EXPECT_GT(Corners().size(), 4 * 10);
        for (size_t row = 0; row < map.size(); ++row) {
            for (size_t column = 0; column < map[row].size(); ++column) {
                const Coordinate tile(static_cast<int>(column), static_cast<int>(map.size() - 1 - row));
                EXPECT_FALSE(map[row][column] != '~' && IsAnythingAt(tile))
                    << static_cast<int>(each) << tile.Description();
            }
        }
    }
}

TEST_F(ShoreTest, NobodyWearsWhatGrowsBehindHim) {
    for (const char* kind : {"ground", "spikes_metal", "tree"}) {
        Build({"            ", "ssssssssssss"}, {{'s', kind}});
        bool growsBetween = false;
        for (int x = 0; x < 12; ++x) {
            const Vector2 overHead = {static_cast<float>(x) + 0.5f, 1.2f};
            EXPECT_FALSE(IsAnythingAt(overHead)) << kind << x;
            growsBetween |= IsAnythingAt(overHead + Vector2{0.5f, 0});
        }
        EXPECT_EQ(growsBetween, kind != std::string("spikes_metal")) << "it would seem a part of the machine";
    }
}

TEST_F(ShoreTest, ItGrowsAroundThingsWithAWayThatTheyCannotGo) {
    Build({"R.......", "..p....."}, {{'p', "plate_wood"}},
          [this](LevelDefinition&) { Object("p")->positionalMovement = PositionalMovement(Coordinate(3, 0)); });
    EXPECT_FALSE(Corners().empty());
}

TEST_F(ShoreTest, IsletsLieApart) {
    constexpr float Shallows = 2; // around the land, where things may stand close
    constexpr size_t Height = 9;
    for (size_t width = 1; width <= 12; ++width) {
        std::vector<std::string> rows(Height, std::string(width, '.'));
        rows.front().front() = 'R';
        Build(rows);
        const Rect nearLand = {-Shallows, -Shallows, static_cast<float>(width) + 2 * Shallows, Height + 2 * Shallows};
        const std::vector<Vector2> corners = Corners();
        std::vector<Rect> islets;
        for (size_t i = 0; i < corners.size(); i += 4) {
            const auto [west, east] = std::minmax({corners[i].x, corners[i + 1].x, corners[i + 2].x});
            const auto [south, north] = std::minmax({corners[i].y, corners[i + 1].y, corners[i + 2].y});
            const Rect picture = {west, south, east - west, north - south};
            if (RectExtensions::Intersection(picture, nearLand) != Rect())
                continue;
            for (const Rect& islet : islets)
                EXPECT_EQ(RectExtensions::Intersection(picture, islet), Rect()) << width;
            islets.push_back(picture);
        }
        EXPECT_FALSE(islets.empty());
    }
}

TEST_F(ShoreTest, ItStaysAsItIsWhenTheRoundBeginsAgainAndMakesRoomForTheBuilder) {
    Build({"R...", "....", ".  ."});
    const std::vector<Vector2> before = Corners();
    EXPECT_FALSE(before.empty());
    game.Manager().CreateEnvironment(level, definition, {.randomSeed = 2});
    EXPECT_EQ(Corners(), before);
    game.Manager().EditEnvironment(level, definition);
    EXPECT_TRUE(Corners().empty());
}

} // namespace
} // namespace warren
