#pragma once

#include "level/Theme.h"
#include "level/TilesetInfo.h"
#include "presentation/ViewComponent.h"

#include <string>
#include <vector>

namespace warren {

class IEntityTracker;
class TileJoints;

// Draws an object so that it joins its neighbours: with the sprite for its open sides, and a small
// piece in each inner corner.
class TilesetComponent : public ViewComponent {
public:
    // Lists the open sides, which have no joint, in the order n, e, s, w; "c" if there are none. Empty
    // until the first update.
    std::string directionsString;
    std::vector<Direction8> cornerDirections;

    void OnShow() override;
    void OnHide() override;

    // Finds the neighbours to join. Without a tracker, joins none.
    void UpdateTileset(const IEntityTracker* tracker, Theme theme);

    // Uses the joints that were saved with the level.
    void UpdateTileset(const TilesetInfo& info, Theme theme);
    virtual TilesetInfo GetTilesetInfo() const;

protected:
    virtual TileJoints FindJoints(const IEntityTracker* tracker) const = 0;
    virtual std::string FindDirectionsString(const IEntityTracker* tracker, const TileJoints& joints) const;
    virtual void ShowTileset(Theme theme) = 0;
};

} // namespace warren
