#include "shell/levels/LevelSight.h"

#include "core/Device.h"

#include <algorithm>
#include <numbers>

namespace warren {

namespace {

constexpr float LeastRows = 10;
constexpr float LeastColumns = 2 * std::numbers::pi_v<float>;
constexpr float MostColumns = 14; // on a phone, what moves among more of them is too small to play with
constexpr float MostRows = 12;    // on a wide screen, where higher levels are too small
constexpr float Towering = 1;     // what stands in the northern row is higher than its tile
constexpr float CloseUp = 0.75f;
constexpr float LeastStepBack = 1.5f;
constexpr float SmallestTile = 17; // points; one still tells a coin from a crate
constexpr float CoveredUpright = 0.16f;

} // namespace

// A wide screen shows the whole height, one that is held upright the whole width. Where that is too much for it, as in
// lobbies, it shows the whole height and goes with the rabbit.
LevelSight LevelSight::Of(Vector2 room, const Screen& screen, float aspect) {
    const float covered = Device::IsPortrait(screen) ? CoveredUpright : 0;
    const float rows = room.y / (1 - 2 * covered);
    const float columns = rows * aspect;
    const float wanted = room.x > MostColumns ? columns : std::max(room.x, columns);
    const float towering = room.y + Towering;
    const float leastRows = towering <= MostRows ? std::max(LeastRows, towering) : LeastRows;
    const float usual = std::max(leastRows, std::clamp(wanted, LeastColumns, MostColumns) / aspect);

    const float whole = std::max(rows, room.x / aspect);
    const float readable = static_cast<float>(screen.height) / (screen.pixelsPerPoint * SmallestTile);
    return {CloseUp * std::max(LeastRows, LeastColumns / aspect), usual,
            std::max(LeastStepBack * usual, std::min(whole, readable)), covered};
}

} // namespace warren
