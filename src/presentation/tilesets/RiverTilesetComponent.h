#pragma once

#include "engine/Color.h"
#include "engine/Vector.h"
#include "engine/graphics/DrawList.h"
#include "presentation/tilesets/TilesetComponent.h"

namespace warren {

class RiverComponent;
struct Sprite;

// Draws the water on one tile of a river. Here, `directionsString` doesn't list the open sides, but the sides where
// water flows in from other tiles.
class RiverTilesetComponent final : public TilesetComponent {
public:
    // The sides where water comes in, seen in the direction of the flow: `west` is on the left, `east` on the right,
    // `south` behind.
    struct Intakes {
        bool west = false;
        bool east = false;
        bool south = false;
    };
    static Intakes IntakesFor(std::string_view directionsString, float startRotation);

    void OnShow() override;
    void Draw(DrawList& list) override;

private:
    TileJoints FindJoints(const IEntityTracker* tracker) const override;
    std::string FindDirectionsString(const IEntityTracker* tracker, const TileJoints& joints) const override;
    void ShowTileset(Theme theme) override;

    bool IsSpring() const { return directionsString == "c"; }
    float StrengthAt(float progress) const;
    void DrawBed(DrawList& list, Vector2 intake, const Transform2D& place) const;
    void DrawWaves(DrawList& list, Vector2 intake, const Transform2D& place) const;
    DrawOrder Order() const;

    const RiverComponent* _river = nullptr;
    const Sprite* _wave = nullptr;
    Color _bedColor, _foamColor;
    bool _leadsOn = false; // whether the river flows into another one
};

} // namespace warren
