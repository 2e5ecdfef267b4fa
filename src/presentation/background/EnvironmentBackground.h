#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"
#include "engine/Rect.h"
#include "engine/graphics/DrawList.h"
#include "level/LevelContent.h"
#include "presentation/ViewComponent.h"
#include "presentation/background/Shallows.h"

#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace warren {

class LevelView;
struct Daylight;

// Draws what surrounds the land: two layers of liquid that drift over each other, and the sand that shimmers
// through where it is shallow.
class EnvironmentBackground final : public Component, public LevelDrawable {
public:
    // Refresh computes the sand from the ground. Append only shows the sand that is stored with the level.
    enum class SandSpriteMode { Refresh, Append };
    SandSpriteMode sandSpriteMode = SandSpriteMode::Refresh;

    // Everything outside this area is covered by fog. If empty, there is no fog.
    std::optional<Rect> fogMask;

    void Watch(LevelView& levelView);

    // Call this for each new level.
    void Configure(Theme theme);

    // Call this whenever ground has been added or removed, with its coordinates.
    void UpdateSandSprites(std::span<const Coordinate> grounds);

    // Adds stored sand, shifted by `coordinateShift`. In Refresh mode, the next update may remove it.
    void ApplySandSpriteCoordinates(std::span<const SpriteNameCoordinate> sand, Coordinate coordinateShift = {});

    // Removes the sand south of `y`.
    void PoolSandSpritesBelow(float y);

    // The sand as it is stored with a level, sorted by coordinate.
    std::vector<SpriteNameCoordinate> GetSandSpriteNameCoordinates() const;
    bool HasSandSpriteAtCoordinate(Coordinate coordinate) const { return _sand.contains(coordinate); }

    // Dims or highlights all liquid.
    void SetLiquidMaterialColor(Color color) { _liquidMaterialColor = color; }

    // The colour of the deepest liquid, by day.
    static Color GetLiquidColor(Theme theme);
    static Color FoamColor(Theme theme);

    // The colour where nothing else is drawn.
    Color ClearColor() const;

    void Draw(DrawList& list) override;

private:
    std::string NameOfSand(Coordinate coordinate) const;

    LevelView* _levelView = nullptr;
    Theme _theme = Theme::Universal;
    const Sprite* _liquids[2] = {}; // the two layers of liquid; the sand is drawn between them
    const Daylight* _daylight = nullptr;
    const Sprite* _light = nullptr; // sunlight and shadows of clouds, drawn over everything flat
    Color _liquidMaterialColor = White;
    std::set<Coordinate> _sand;
    Shallows _shallows;
};

} // namespace warren
