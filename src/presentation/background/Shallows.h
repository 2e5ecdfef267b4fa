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

// How the sand around the land shimmers through the liquid. Its pictures lie around the corners of tiles, so that each
// has one for every way in which the four tiles may have sand.
class Shallows {
public:
    void Begin(const SpriteAtlas* pictures);

    // `changed` are the tiles where sand or ground came or went.
    void Update(const LevelEnvironment& environment, const std::set<Coordinate>& sand,
                const std::set<Coordinate>& changed);

    // The parts of the area where the land doesn't hide the liquid.
    std::vector<Rect> OpenLiquid(Rect area) const;

    void Draw(DrawList& list, Rect area, double time, Color color) const;

private:
    static constexpr size_t SwellFrames = 8; // as many as the art has

    std::set<Coordinate> _covered;         // corners that lie amid land
    std::map<Coordinate, unsigned> _tiles; // which of the four have sand, by corner
    std::array<std::array<const Sprite*, 16>, SwellFrames> _sprites{};
};

} // namespace warren
