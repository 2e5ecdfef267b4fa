#include "shell/levels/LevelSight.h"

#include "core/Device.h"
#include "level/LevelDefinition.h"
#include "presentation/camera/ZBCamera.h"

#include <algorithm>
#include <numbers>

namespace warren {

namespace {

// The area of the land, which is often smaller than the grid, with a small margin of sea.
Rect RoomOf(const LevelDefinition& level) {
    constexpr Vector2 Sea = {0.25f, 0.5f};
    const CoordinateBounds& bounds = level.Bounds();
    const Vector2 corner = bounds.min.ToVector2() - Sea;
    const Vector2 size = bounds.max.ToVector2() + Sea - corner;
    return {corner.x, corner.y, size.x, size.y};
}

} // namespace

LevelSight LevelSight::Of(Vector2 room, const Screen& screen, float aspect) {
    constexpr float Rows = 10;
    constexpr float Columns = 2 * std::numbers::pi_v<float>;
    constexpr float MostRows = 12;
    constexpr float MostColumns = 14;
    constexpr float Wall = 1; // in tiles; how far the walls of the northern row stick out above the level
    constexpr float CoveredUpright = 0.16f;
    const bool isUpright = Device::IsPortrait(screen);
    const float covered = isUpright ? CoveredUpright : 0;
    const float usual = std::max(Rows, Columns / aspect);
    const float whole = std::max((room.y + Wall) / (1 - 2 * covered), room.x / aspect);
    const float most = isUpright ? MostColumns / aspect : MostRows;
    return {whole <= most ? std::max(usual, whole) : usual, covered};
}

void LevelSight::FitCamera(ZBCamera& camera, const LevelDefinition& level, const Screen& screen, float aspect) {
    camera.room = RoomOf(level);
    const LevelSight sight = Of({camera.room->width, camera.room->height}, screen, aspect);
    camera.tilesHeight = sight.rows;
    camera.covered = sight.covered;
    camera.SetAspect(aspect);
}

} // namespace warren
