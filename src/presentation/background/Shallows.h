#pragma once

#include "core/Coordinate.h"
#include "engine/Rect.h"
#include "engine/graphics/DrawList.h"

#include <array>
#include <map>
#include <set>
#include <vector>

namespace warren {

class LevelEnvironment;
struct SpriteAtlas;

// Draws the sand that shimmers through the liquid around the land. Each sprite covers the corner where four tiles meet.
// There is one sprite for each combination of tiles with sand.
class Shallows {
public:
    void Begin(const SpriteAtlas* pictures);

    // `changed` contains the tiles where sand or ground was added or removed.
    void Update(const LevelEnvironment& environment, const std::set<Coordinate>& sand,
                const std::set<Coordinate>& changed);

    // The parts of the area where the land doesn't hide the liquid.
    std::vector<Rect> OpenLiquid(Rect area) const;

    void Draw(DrawList& list, Rect area, double time, Color color) const;

private:
    static constexpr size_t SwellFrames = 8; // number of frames in the art

    std::set<Coordinate> _covered;         // corners between four tiles of land
    std::map<Coordinate, unsigned> _tiles; // for each corner, which of the four tiles around it have sand: one bit each
    std::array<std::array<const Sprite*, 16>, SwellFrames> _sprites{};
};

} // namespace warren
