#pragma once

#include "engine/Color.h"
#include "engine/Vector.h"
#include "engine/graphics/DrawList.h"
#include "presentation/tilesets/TilesetComponent.h"

namespace warren {

class RiverComponent;
struct Sprite;

// A river shows no tile, only how its water runs: in from the rivers that lead here, and out to where it flows. Its
// letters are those of the sides where water comes in.
class RiverTilesetComponent final : public TilesetComponent {
public:
    // Where water comes in, as if the river flowed to the north.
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
    bool _leadsOn = false; // into another river
};

} // namespace warren
