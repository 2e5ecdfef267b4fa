/*
 * Writes path costs on the cells around followers that have displayCosts set. Draw picks the cells
 * within a circle, and DisplayCost builds and draws the label for one cell, anew in each frame.
 */
#include "presentation/signs/CostLabels.h"

#include "engine/text/Text.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/FollowComponent.h"

#include <string>

namespace warren {

namespace {

#ifdef NDEBUG
constexpr bool IsDebugBuild = false;
#else
constexpr bool IsDebugBuild = true;
#endif

constexpr int Reach = 4; // distance from the enemy, in tiles

} // namespace

void CostLabels::Draw(DrawList& list) {
    // An ordinary condition rather than an #ifdef around the body, so release builds still compile
    // what follows.
    if (!IsDebugBuild)
        return;
    for (const EntityView* view : _view->Views()) {
        FollowComponent* follower = view->entity->followComponent;
        if (!follower || !follower->displayCosts)
            continue;
        const Coordinate place = LevelEnvironment::CoordinateAt(view->entity->WorldCenter());
        for (int y = -Reach; y <= Reach; ++y) {
            for (int x = -Reach; x <= Reach; ++x) {
                const Coordinate cell = place + Coordinate{x, y};
                // Cuts the square to a circle: (4, 0) gives 16 and counts, (3, 3) gives 18 and
                // does not. The cost is asked for only where the path finder has queried the cell.
                if (x * x + y * y <= Reach * Reach && follower->WasQueriedOnPath(cell))
                    DisplayCost(follower->CurrentCost(cell), cell, list);
            }
        }
    }
}

void CostLabels::DisplayCost(int32_t cost, Coordinate coordinate, DrawList& list) const {
    Text label(_view->GetMedia().GetFonts());
    label.Set(std::to_string(cost), {.size = 0.3f, .isBold = true, .outline = Color{0, 0, 0, 1}});
    label.Draw(list, Transform2D::Of(LevelEnvironment::CenterForCoordinate(coordinate)),
               OrderIn(SortingLayer::Messages, 0), _view->pixelsPerTile);
}

} // namespace warren
