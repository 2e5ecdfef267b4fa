/*
 * Reads the places of the plants from the drawn sprites and checks that they stand off the ground,
 * stay the same from round to round and are missing while a level is edited.
 */
#include "presentation/weather/Shore.h"

#include "presentation/LevelViewFixture.h"

namespace warren {
namespace {

TEST_F(LevelViewFixture, PlantsGrowOnlyInTheShallows) {
    auto& shore = levelView.Owner().AddComponent<Shore>();
    shore.Watch(levelView);
    const auto plants = [&shore] {
        DrawList list;
        shore.Draw(list);
        std::vector<Vector2> middles;
        for (const DrawList::Entry& entry : list.Entries()) {
            const DrawVertex* corners = &list.Vertices()[entry.firstVertex];
            // Corners 0 and 2 lie opposite each other, so their mean is the middle of the sprite.
            middles.push_back((corners[0].position + corners[2].position) * 0.5f);
        }
        return middles;
    };
    for (const Theme each : {Theme::Forest, Theme::Hell, Theme::Snow}) {
        theme = each;
        Build({"R...      ...", "....      ...", "....  .......", "....         "});
        const std::vector<Vector2> grown = plants();
        EXPECT_FALSE(grown.empty());
        for (const Vector2 place : grown)
            EXPECT_FALSE(game.Environment().GroundEntityAtPosition(place)) << place.x << ' ' << place.y;
        // Starts the same level again with a random seed given explicitly. Plants that depended on
        // the seed of the round would move.
        game.Manager().CreateEnvironment(level, definition, {.randomSeed = 2});
        EXPECT_EQ(plants(), grown) << "the plants must be the same in the next round";
    }
    game.Manager().EditEnvironment(level, definition);
    EXPECT_TRUE(plants().empty());
}

} // namespace
} // namespace warren
