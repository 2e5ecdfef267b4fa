#include "Land.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// How far grass, rock or snow hangs over the edge, in tiles.
float Overhang(Soil soil, Vector2 p) {
    switch (soil) {
    case Soil::Grass:
        return 0.055f * Smooth(0.75f, 0.1f, PointDistance(p * 7, 7));
    case Soil::Rock:
        return 0.05f * std::clamp(CellBorder(p * 5, 5), 0.f, 0.8f);
    case Soil::Snow:
        return 0.065f * Smooth(0.9f, 0.1f, PointDistance(p * 4, 4));
    }
    return 0;
}

// The pattern has small details, so that players don't notice that it repeats with each tile.
Color Ground(const ThemeLook& theme, Vector2 p) {
    const Tones& tones = theme.surface;
    switch (theme.soil) {
    case Soil::Grass: {
        const float blades = Noise({p.x * 24, p.y * 8}, 8) * Noise({p.x * 12 + 3, p.y * 12}, 12, 5);
        const Color grass = Mix(tones.base, tones.light, 0.3f * Smooth(0.35f, 0.65f, blades));
        return Mix(grass, tones.dark, 0.16f * Smooth(0.62f, 0.85f, Noise({p.x * 20, p.y * 5}, 5, 9)));
    }
    case Soil::Rock: {
        // No joints between stones, because only breakable ground should look as if it consisted of pieces.
        const float grain =
            0.5f * Noise({p.x * 5, p.y * 8 + 2 * Noise(p * 4, 4, 3)}, 40, 4) + 0.5f * Noise(p * 13, 13, 2);
        return Mix(Mix(tones.base, tones.dark, 0.22f * Smooth(0.5f, 0.25f, grain)), tones.light,
                   0.25f * Smooth(0.5f, 0.75f, grain));
    }
    case Soil::Snow: {
        const Color snow = Mix(tones.base, tones.dark, 0.18f * Smooth(0.2f, 0.9f, Noise({p.x * 5, p.y * 10}, 5, 3)));
        return Mix(snow, tones.light, 0.5f * Smooth(0.3f, 0.9f, Noise({p.x * 7, p.y * 14}, 7, 8)));
    }
    }
    return tones.base;
}

} // namespace

Color PaintSurface(const ThemeLook& theme, const Coast& coast, Vector2 p) {
    const Tones& tones = theme.surface;
    const float distance = coast.Distance(p) - Overhang(theme.soil, p);
    Color color = Ground(theme, p);
    // The light comes from the upper left: edges that face it are bright, the others are slightly darker.
    const float facing = coast.Distance({p.x - 0.03f, p.y - 0.03f}) - coast.Distance({p.x + 0.03f, p.y + 0.03f});
    const float shine = 0.55f + 0.45f * std::clamp(facing / 0.06f, -1.f, 1.f);
    color = Mix(color, tones.dark, 0.35f * (1 - shine) * Smooth(-0.2f, -0.06f, distance));
    color = Mix(color, tones.light, (0.35f + 0.65f * shine) * Smooth(-0.11f, -0.075f, distance));
    color = Mix(tones.outline, color, Cover(distance + 0.034f));
    return Faded(color, Cover(distance));
}

Color PaintFront(const ThemeLook& theme, const Coast& coast, Vector2 p) {
    const Tones& tones = theme.earth;
    const float distance = coast.Distance(p, LandHeight);
    const float below = coast.Distance(p); // distance from the upper edge
    Color color = Mix(tones.base, tones.dark, 0.5f * Noise({p.x * 8, p.y * 8}, 8, 1));
    switch (theme.soil) {
    case Soil::Grass: {
        const float stone = PointDistance({p.x * 5, p.y * 6}, 5, 6);
        color = Mix(color, tones.light, Smooth(0.3f, 0.24f, stone));
        break;
    }
    case Soil::Rock:
        color = Mix(color, tones.light, 0.8f * Smooth(0.5f, 0.6f, Noise({p.x * 12, p.y * 2}, 12, 6)));
        color = Mix(color, theme.liquid.light, 0.45f * Smooth(0.1f, LandHeight, below)); // light from the lava
        break;
    case Soil::Snow:
        color = Mix(color, tones.light, 0.9f * Smooth(0.5f, 0.6f, Noise({p.x * 10 + p.y * 3, p.y * 3}, 10, 6)));
        break;
    }
    color = Mix(tones.outline, color, 0.35f + 0.65f * Smooth(0.05f, 0.13f, below)); // shadow of the upper edge
    return Faded(Mix(tones.outline, color, Cover(distance + 0.025f)), Cover(distance));
}

// Ground that moves has a wooden frame, like a raft.
constexpr Tones Timber = {Rgb(0xc08a52), Rgb(0xe8bd84), Rgb(0x8a5a33), Rgb(0x4a2d1b)};

Color PaintDeck(const ThemeLook& theme, const Coast& coast, Vector2 p) {
    constexpr float Width = 0.13f;
    const float distance = coast.Distance(p);
    const float facing = coast.Distance({p.x - 0.03f, p.y - 0.03f}) - coast.Distance({p.x + 0.03f, p.y + 0.03f});
    const float across = -distance / Width; // 0 at the outer edge of the frame, 1 at the inner
    Color beam = Mix(Timber.base, Timber.light, 0.5f + 0.5f * std::clamp(facing / 0.06f, -1.f, 1.f));
    beam = Mix(beam, Timber.dark, 0.4f * Smooth(0.55f, 0.7f, Noise({p.x * 6, p.y * 6}, 6, 12)));
    beam = Mix(beam, Timber.light, Smooth(0.2f, 0.1f, std::abs(across - 0.42f)));
    // Draws a bolt at both ends of each beam.
    const float bolt = std::hypot(0.435f - std::abs(p.x), 0.435f - std::abs(p.y));
    beam = Mix(Timber.outline, beam, Smooth(0.03f, 0.042f, bolt));
    beam = Mix(Timber.light, beam, Smooth(0.012f, 0.026f, bolt));

    Color ground = Ground(theme, p);
    // Shadow of the frame.
    ground = Mix(theme.surface.outline, ground, 0.35f + 0.65f * Smooth(0, 0.09f, -distance - Width));
    Color color = Mix(ground, beam, Cover(-distance - Width));
    color = Mix(color, Timber.outline, Cover(std::abs(distance + Width) - 0.013f));
    color = Mix(Timber.outline, color, Cover(distance + 0.034f));
    return Faded(color, Cover(distance));
}

Color PaintHull(const ThemeLook& theme, const Coast& coast, Vector2 p) {
    const float distance = coast.Distance(p, LandHeight);
    const float plank = std::abs(p.x * 4 - std::round(p.x * 4));
    Color color = Mix(Timber.dark, Timber.outline, 0.25f);
    color = Mix(Timber.outline, color, Smooth(0.03f, 0.09f, plank));
    if (theme.soil == Soil::Rock)
        color = Mix(color, theme.liquid.light, 0.3f * Smooth(0.1f, LandHeight, coast.Distance(p)));
    color = Mix(Timber.outline, color, 0.3f + 0.7f * Smooth(0.03f, 0.1f, coast.Distance(p)));
    return Faded(Mix(Timber.outline, color, Cover(distance + 0.025f)), Cover(distance));
}

Color PaintWaterline(const ThemeLook& theme, const Coast& coast, Vector2 p) {
    const float distance = coast.Distance(p, LandHeight);
    return Faded(theme.earth.outline, 0.55f * Smooth(-0.06f, 0, distance) * Cover(distance - 0.005f));
}

Color PaintFoam(const ThemeLook& theme, const Coast& coast, Vector2 p, float phase) {
    const float distance = coast.Distance({p.x, p.y - LandHeight});
    const float turn = 2 * std::numbers::pi_v<float>;
    const float swell = std::sin(turn * (phase + 2 * Noise(p * 3, 3, 7)));
    const float rim = Cover(distance - 0.05f - 0.018f * swell, 0.012f);
    // A ring of foam moves outwards, breaks up, and has disappeared when the next one starts.
    const float ring = Cover(std::abs(distance - 0.07f - 0.08f * phase) - 0.012f * (1 - phase), 0.01f) *
                       Smooth(0.4f + 0.2f * phase, 0.55f + 0.2f * phase, Noise(p * 4, 4, 3)) *
                       Smooth(0.9f, 0.3f, phase);
    // Foam gathers in front of the cliff. It fades towards the back of the land, where it would look like a white line.
    const float facing =
        coast.Distance({p.x, p.y - LandHeight + 0.03f}) - coast.Distance({p.x, p.y - LandHeight - 0.03f});
    const float before = Smooth(-0.6f, 0.8f, facing / 0.06f);
    return Faded(theme.foam, before * std::max(0.95f * rim, 0.5f * ring) * Smooth(-0.02f, 0, distance));
}

Color PaintDepth(const ThemeLook& theme, const Coast& coast, Vector2 p) {
    constexpr float Reach = 0.75f;
    const float distance = coast.Distance(p, LandHeight + Reach);
    const float below = (p.y - 0.5f - LandHeight) / Reach;
    const Color color = Mix(theme.earth.dark, theme.liquid.outline, 0.5f + 0.5f * Smooth(0, 0.6f, below));
    return Faded(color, 0.6f * Smooth(1, 0, below) * Smooth(0, -0.2f, distance));
}

} // namespace warren
