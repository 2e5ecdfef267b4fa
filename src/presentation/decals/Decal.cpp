/*
 * Draws a still decal at the place and in the colour of the view of its ground, so that it moves
 * and fades along with it. A clipped decal is first restricted to the outline of its tile, whose
 * open sides come from the tileset. Nothing is drawn if the ground is gone, out of sight or
 * without a view.
 */
#include "presentation/decals/Decal.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/tilesets/TilesetComponent.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string_view>
#include <vector>

namespace warren {

namespace {

// Restricts drawing to the surface of a tile, which has a round corner between two open sides.
void ClipDecalSliceSprite(DrawList& list, Vector2 center, std::string_view openSides) {
    struct Corner {
        Vector2 side;
        float angle; // where the arc of the round corner begins, in degrees from the east
        char sides[2];
    };
    // Listed counterclockwise from the lower left, like the angles within each arc, so that the
    // points form a convex outline without crossings.
    constexpr Corner Corners[] = {
        {{-1, -1}, 180, {'s', 'w'}}, {{1, -1}, 270, {'e', 's'}}, {{1, 1}, 0, {'n', 'e'}}, {{-1, 1}, 90, {'n', 'w'}}};
    constexpr int StepsInArc = 4;
    std::vector<Vector2> mask;
    for (const Corner& corner : Corners) {
        const bool isRound = std::ranges::all_of(
            corner.sides, [openSides](char side) { return openSides.find(side) != openSides.npos; });
        // A round corner gets five points around a centre 0.3 from the middle of the tile on both
        // axes. With radius 0, a single point lands exactly on the corner.
        const float radius = isRound ? 0.2f : 0;
        const Vector2 middle = center + corner.side * (0.5f - radius);
        for (int i = 0; i <= (isRound ? StepsInArc : 0); ++i) {
            const float angle =
                (corner.angle + 90.f * static_cast<float>(i) / StepsInArc) * std::numbers::pi_v<float> / 180;
            mask.push_back(middle + Vector2{std::cos(angle), std::sin(angle)} * radius);
        }
    }
    list.SetConvexMask(mask);
}

} // namespace

void Decal::Draw(DrawList& list, const LevelView& levelView) const {
    const LevelEntity* entity = ground.Get();
    if (!entity || !levelView.IsSeen(entity->WorldCenter(), 1))
        return;
    const EntityView* view = levelView.FindView(*entity);
    if (!view)
        return;
    const Vector2 center = view->Center();
    if (isClipped) {
        const auto* tileset = view->Owner().GetComponent<TilesetComponent>();
        // Without a tileset no side counts as open, and the mask is a plain square.
        ClipDecalSliceSprite(list, center, tileset ? std::string_view(tileset->directionsString) : std::string_view());
    }
    Color color = view->color;
    color.a *= alpha;
    list.Add(*sprite, Transform2D::Of(center + offset, 0, scale), OrderOf(order), color);
    // Resets the mask, because the next decals are drawn to the same list.
    list.SetMask({});
}

} // namespace warren
