/*
 * Turns the joints of an object into the open sides and inner corners that its subclasses draw.
 * Both overloads of UpdateTileset fill directionsString and cornerDirections before they call
 * ShowTileset, because a subclass may build the names of its sprites from them. FindJoints and
 * FindDirectionsString let a subclass decide which neighbours count.
 */
#include "presentation/tilesets/TilesetComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/tilesets/TileJoints.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

void TilesetComponent::OnShow() {
    const auto& info = Entity().tileObject->tilesetInfo;
    // Saved joints take precedence. An object in the environment without saved joints is left
    // alone here, and waits for an UpdateTileset with a tracker.
    if (info && !info->directionsString.empty())
        UpdateTileset(*info, view->level->Environment().GetTheme());
    else if (!Entity().IsInEnvironment())
        UpdateTileset(nullptr, view->level->Environment().GetTheme());
}

void TilesetComponent::OnHide() {
    directionsString.clear();
    cornerDirections.clear();
}

void TilesetComponent::UpdateTileset(const IEntityTracker* tracker, Theme theme) {
    const TileJoints joints = FindJoints(tracker);
    directionsString = FindDirectionsString(tracker, joints);
    cornerDirections = joints.CornerDirections();
    ShowTileset(theme);
}

void TilesetComponent::UpdateTileset(const TilesetInfo& info, Theme theme) {
    directionsString = info.directionsString;
    cornerDirections = info.cornerDirections;
    ShowTileset(theme);
}

TilesetInfo TilesetComponent::GetTilesetInfo() const {
    return {directionsString, cornerDirections, {}, {}};
}

std::string TilesetComponent::FindDirectionsString(const IEntityTracker*, const TileJoints& joints) const {
    return joints.DirectionsString();
}

} // namespace warren
