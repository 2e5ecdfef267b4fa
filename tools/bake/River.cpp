/*
 * Computes a looping animation of streaks for three tiles, which differ in the side where the
 * river enters. Each pixel is first translated from its place on the tile to a place along and
 * across the river, and the streaks are then drawn in those coordinates. So the straight tile and
 * both bends share one pattern, which continues from tile to tile.
 */
#include "River.h"

#include "Brush.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

constexpr int Frames = 8;
constexpr float SecondsPerFrame = 0.1f;

// `lane` goes from -0.5 to 0.5 across the river, `way` from 0 to 1 along a tile. Each streak runs one tile a loop and
// is thickest at its head, so that even a still picture shows the direction.
Color PaintStreaks(float lane, float way, float phase) {
    constexpr int Lanes = 6;
    constexpr std::array<float, Lanes> Starts = {0.1f, 0.62f, 0.3f, 0.85f, 0.47f, 0.05f};
    constexpr std::array<float, Lanes> Lengths = {0.45f, 0.3f, 0.6f, 0.4f, 0.55f, 0.35f};
    const float position = (lane + 0.5f) * Lanes;
    // A `lane` of exactly 0.5 gives position 6, which would be past the last lane without the
    // limit.
    const auto index = static_cast<size_t>(std::clamp(static_cast<int>(position), 0, Lanes - 1));
    // The bend is zero at both ends of the tile, so streaks meet those of the next tile.
    const float bend = 0.12f * std::sin(2 * std::numbers::pi_v<float> * way);
    const float aside = std::abs(position - static_cast<float>(index) - 0.5f - bend) / Lanes;
    const float ahead = phase + Starts[index] - way;
    // Only the fraction counts, so a streak that leaves at the end comes in again at the start.
    // With phase 0, start 0.1 and way 0.9, `ahead` is -0.8 and wraps to 0.2. Divided by the length
    // 0.45, that is 0.44 of the way from head to tail.
    const float behindHead = (ahead - std::floor(ahead)) / Lengths[index];
    const float width = behindHead < 1 ? 0.032f * (1 - behindHead) * Smooth(0, 0.1f, behindHead) : 0;
    // Without the threshold, the soft edge would leave a faint line where the width is 0.
    return {1, 1, 1,
            width > 0.001f ? 0.85f * Smooth(width + 0.008f, width - 0.008f, aside) * (1 - 0.5f * behindHead) : 0};
}

// Straight through the tile, or around the corner between its end and one side.
Color PaintFlow(int intakeSide, Vector2 p, float phase) {
    if (intakeSide == 0)
        return PaintStreaks(p.x, 0.5f - p.y, phase);
    // The side is -1 for west and 1 for east, which mirrors the tile so that one formula serves
    // both bends.
    const float x = 0.5f - static_cast<float>(intakeSide) * p.x; // from the corner
    const float y = p.y + 0.5f;
    const float radius = std::hypot(x, y);
    if (radius >= 1)
        return {0, 0, 0, 0};
    const float way = 1 - std::atan2(y, x) / (std::numbers::pi_v<float> / 2);
    // The sign undoes the mirroring, so that at the northern edge `lane` equals `p.x`, as on the
    // straight tile. For west and p = (0.2, -0.5), the radius is 0.7 and the lane 0.2.
    return PaintStreaks(static_cast<float>(intakeSide) * (0.5f - radius), way, phase);
}

} // namespace

void AddRiver(std::vector<Painting>& paintings, BakedEntities& entities) {
    struct Intake {
        const char* name;
        int side;
    };
    constexpr std::array<Intake, 3> Intakes = {{{"south", 0}, {"west", -1}, {"east", 1}}};
    BakedEntity river{"river", {"WaterSurface"}, {}, {}};
    const std::string sheet = SheetPath(river.name, "default", 0);
    for (const char* skin : {"default", "universal", "forest", "hell", "snow"})
        river.sheetsBySkin[skin] = {sheet};
    for (const auto& [name, side] : Intakes) {
        BakedAnimation& flow = river.animations.emplace_back(std::string(name) + "_idle", SecondsPerFrame);
        flow.framesByLayer.emplace_back();
        for (int frame = 0; frame < Frames; ++frame) {
            const std::string picture = std::string(name) + "_" + std::to_string(frame);
            flow.framesByLayer[0].push_back(picture);
            // Ends at 7/8, because phase 1 would show the first frame again.
            const float phase = static_cast<float>(frame) / Frames;
            paintings.push_back({sheet, picture, {-0.5f, -0.5f, 1, 1}, PixelsPerTile / 2, [side, phase](Vector2 p) {
                                     return PaintFlow(side, p, phase);
                                 }});
        }
    }
    entities.push_back(std::move(river));
}

} // namespace warren
