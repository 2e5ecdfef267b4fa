/*
 * Places plants on the free sand tiles in and just around a level and draws them between the water
 * and the land. Grow runs at the end of each level's setup and fixes sprite and place for good, so
 * Draw only has to pass the list on. A theme without an atlas gets no plants, and neither does a
 * level in build mode.
 */
#include "presentation/weather/Shore.h"

#include "core/ListExtensions.h"
#include "core/SharedRandom.h"
#include "engine/graphics/SpriteCache.h"
#include "play/GameplayManager.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SeededRandomScope.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/Sand.h"

#include <limits>
#include <string>

namespace warren {

void Shore::Watch(LevelView& levelView) {
    _levelView = &levelView;
    _setUps = levelView.Manager().onSetUpComplete.Add([this] { Grow(); });
}

// Goes from north to south, so that nearer plants are drawn in front.
void Shore::Grow() {
    constexpr float PlantsPerTile = 0.22f;
    // Done before the early return, so that the plants of the previous level vanish even if this
    // one gets none.
    _plants.clear();
    const LevelEnvironment& environment = _levelView->Environment();
    const SpriteAtlas* atlas = _levelView->GetMedia().Sprites().GetSpriteAtlas(
        "SpriteAtlases/Shore/" + std::string(ThemeExtensions::ToAssetName(environment.GetTheme())));
    if (!atlas || environment.isBuildMode)
        return;
    const SeededRandomScope chances(environment.Definition().GetHashCode() + 2); // another seed than for the tufts
    const Coordinate size = environment.Definition().gridSize;
    // Both loops go one tile beyond the grid on either side, so a size of 3 gives the rows 3, 2,
    // 1, 0 and -1. Another order of tiles would hand the seeded random numbers to other tiles and
    // change the look of existing levels.
    for (int y = size.y; y >= -1; --y) {
        for (int x = -1; x <= size.x; ++x) {
            const Coordinate tile = {x, y};
            if (Sand::IsAtCoordinate(environment, tile) && environment.EntitiesWithStartCoordinate(tile).empty() &&
                SharedRandom::Between(0, 1) < PlantsPerTile)
                _plants.push_back(
                    {&atlas->sprites[SharedRandom::Generator().Next(ListExtensions::Count(atlas->sprites))],
                     LevelEnvironment::CenterForCoordinate(tile)});
        }
    }
}

void Shore::Draw(DrawList& list) {
    // The highest order within the water's layer puts plants above the rest of that layer but
    // still below the layers that follow. As they share this one value, their order in the list
    // decides which is in front.
    constexpr DrawOrder BelowLand = OrderIn(SortingLayer::WaterSurface, std::numeric_limits<int32_t>::max());
    for (const Plant& plant : _plants)
        list.Add(*plant.sprite, Transform2D::Of(plant.place), BelowLand);
}

} // namespace warren
