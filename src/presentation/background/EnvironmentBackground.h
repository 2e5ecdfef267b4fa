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

// What surrounds and underlies the land: the abyss, the sand that shimmers through where it is shallow, and two layers
// of liquid that drift over each other.
class EnvironmentBackground final : public Component, public LevelDrawable {
public:
    // Whether the sand follows the ground, or is only what was stored with a level.
    enum class SandSpriteMode { Refresh, Append };
    SandSpriteMode sandSpriteMode = SandSpriteMode::Refresh;

    // What lies outside is hidden in fog; without it there is no fog.
    std::optional<Rect> fogMask;

    void Watch(LevelView& levelView);

    // For a new level.
    void Configure(Theme theme);

    // Whenever ground came or went, with the tiles where it did.
    void UpdateSandSprites(std::span<const Coordinate> grounds);

    // Stored sand, moved by so much; it takes the place of what is there. Only lasts while the sand is appended.
    void ApplySandSpriteCoordinates(std::span<const SpriteNameCoordinate> sand, Coordinate coordinateShift = {});

    // Takes away what lies further south than that.
    void PoolSandSpritesBelow(float y);

    // To be stored, by coordinate.
    std::vector<SpriteNameCoordinate> GetSandSpriteNameCoordinates() const;
    bool HasSandSpriteAtCoordinate(Coordinate coordinate) const { return _sand.contains(coordinate); }

    // Dims or highlights all that is liquid.
    void SetLiquidMaterialColor(Color color) { _liquidMaterialColor = color; }

    // Behind everything.
    static Color GetLiquidColor(Theme theme);
    static Color FoamColor(Theme theme);

    // The colour that shows wherever nothing is drawn.
    Color ClearColor() const;

    void Draw(DrawList& list) override;

private:
    std::string NameOfSand(Coordinate coordinate) const;

    LevelView* _levelView = nullptr;
    Theme _theme = Theme::Universal;
    const Sprite* _liquids[2] = {}; // the sand lies between them
    const Daylight* _daylight = nullptr;
    const Sprite* _light = nullptr; // sun and clouds on all that is flat
    Color _liquidMaterialColor = White;
    std::set<Coordinate> _sand;
    Shallows _shallows;
};

} // namespace warren
