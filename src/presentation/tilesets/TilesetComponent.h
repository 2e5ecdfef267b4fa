#pragma once

#include "level/Theme.h"
#include "level/TilesetInfo.h"
#include "presentation/ViewComponent.h"

#include <string>
#include <vector>

namespace warren {

class IEntityTracker;
class TileJoints;

// Draws an object so that it joins its neighbours: by its open sides, and with a small piece in each inner corner.
class TilesetComponent : public ViewComponent {
public:
    // The letters of its open sides in the order n, e, s, w; "c" when it is joined to all. Empty before it was tiled.
    std::string directionsString;
    std::vector<Direction8> cornerDirections;

    void OnShow() override;
    void OnHide() override;

    // From the neighbours; without a tracker it stands alone.
    void UpdateTileset(const IEntityTracker* tracker, Theme theme);

    // As it was when the level was saved.
    void UpdateTileset(const TilesetInfo& info, Theme theme);
    virtual TilesetInfo GetTilesetInfo() const;

protected:
    virtual TileJoints FindJoints(const IEntityTracker* tracker) const = 0;
    virtual std::string FindDirectionsString(const IEntityTracker* tracker, const TileJoints& joints) const;
    virtual void ShowTileset(Theme theme) = 0;
};

} // namespace warren
