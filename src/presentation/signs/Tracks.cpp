/*
 * Draws a dotted line between the two waypoints of each moving entity that is near the picture. It
 * is computed anew in every frame from the movement's waypoints and keeps no state. Ground and
 * other movers share the same loop but differ in layer, color and the treatment of the ends.
 */
#include "presentation/signs/Tracks.h"

#include "core/FloatExtensions.h"
#include "core/VectorExtensions.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

void Tracks::Draw(DrawList& list) {
    constexpr float DotsInTile = 3; // an integer, so that the dots of grounds that move together coincide
    constexpr DrawOrder InLiquid = OrderIn(SortingLayer::Sand, 2);
    constexpr DrawOrder OnGround = OrderOf(StaticSortingOrder::TerrainDecoration);
    constexpr Color Groove = {0.13f, 0.06f, 0.1f, 0.7f};
    constexpr Color GrooveInDarkGround = {0.96f, 0.80f, 0.88f, 0.8f};
    const Sprite* dot = _view->GetMedia().Sprites().Find("signs", "dot");
    const Sprite* landing = _view->GetMedia().Sprites().Find("signs", "landing");
    // If either sprite is missing, no path is drawn at all.
    if (!dot || !landing)
        return;
    const Color groove = _view->Environment().GetTheme() == Theme::Hell ? GrooveInDarkGround : Groove;
    for (const EntityView* view : _view->Views()) {
        const PositionalMovementComponent* movement = view->entity->positionalMovementComponent;
        // Entities that have waypoints but no speed get no path.
        if (!movement || movement->distancePerTick <= 0)
            continue;
        const auto& [start, end] = movement->waypoints;
        // Tests a square around the middle of the path, with one tile to spare for the signs at
        // its ends. A path that is 6 tiles long and straight gives 6 / 2 + 1 = 4.
        if (!_view->IsSeen((start + end) * 0.5f,
                           std::max(std::abs(end.x - start.x), std::abs(end.y - start.y)) / 2 + 1))
            continue;
        const bool isGround = GroundComponentExtensions::IsGround(view->entity);
        // Rounded to whole gaps, so that a dot falls exactly on each end. A path of 4 tiles has 12
        // gaps: 13 dots for a saw, and for ground the 9 from 2 to 10.
        const int gaps = FloatExtensions::RoundToInt(VectorExtensions::DistanceTo(start, end) * DotsInTile);
        const int margin = isGround ? 2 : 0; // number of dots left out at each end, where the landing shapes are
        for (int i = margin; i <= gaps - margin; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(gaps);
            list.Add(*dot, Transform2D::Of(start + (end - start) * share), isGround ? InLiquid : OnGround,
                     isGround ? White : groove);
        }
        if (isGround) {
            list.Add(*landing, Transform2D::Of(start), InLiquid);
            list.Add(*landing, Transform2D::Of(end), InLiquid);
        }
    }
}

} // namespace warren
