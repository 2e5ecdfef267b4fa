/*
 * Collects the coordinates of changed tiles and updates the tile sets around them in one go when
 * Refresh runs. Level events only add to two lists: one for joints, and one for ground, which also
 * drives the sand of the background and the cached drawing of still ground. Draw calls Refresh
 * first, so that the cache is filled with sprites that are already up to date. Watch must come
 * before that, because the updates read the view that it stores.
 */
#include "presentation/tilesets/TilesetSystem.h"

#include "level/LevelDefinition.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/tilesets/GroundTilesetComponent.h"
#include "presentation/tilesets/LevelEntityTracker.h"
#include "simulation/LevelEnvironment.h"

#include <algorithm>
#include <utility>

namespace warren {

void TilesetSystem::Watch(LevelView& view) {
    _view = &view;
    LevelEnvironment& environment = view.Environment();
    // The handlers capture this object, so their subscriptions are kept in a member that OnDestroy
    // clears.
    const auto onChange = [this](const LevelEntity& entity) { OnChange(entity); };
    _subscriptions.push_back(environment.onEntityAdded.Add(onChange));
    _subscriptions.push_back(environment.onEntityRemoved.Add(onChange));
    _subscriptions.push_back(environment.onCue.Add([this](const Cue& cue) {
        if (cue.kind == Cue::Kind::Tileset)
            OnChange(*cue.entity);
    }));
}

// Marks the tile for an update. Marks the shore only if ground has changed, because other entities, such as arrows,
// come and go all the time.
void TilesetSystem::OnChange(const LevelEntity& entity) {
    QueueTilesetCoordinatesToUpdate(entity.tileObject->startCoordinate);
    if (entity.tileObject->IsGround())
        _changedGrounds.push_back(entity.tileObject->startCoordinate);
}

void TilesetSystem::KeepStillGroundIn(DrawBuffer& buffer) {
    _stillGround = &buffer;
    _isStillGroundOld = true;
}

// Returns the changed coordinates and all their neighbours, without duplicates.
std::vector<Coordinate> TilesetSystem::TakeChangedCoordinates() {
    const auto sortOut = [](std::vector<Coordinate>& coordinates) {
        // unique() only finds equal elements that are next to each other, so the list must be
        // sorted first.
        std::ranges::sort(coordinates);
        const auto [first, last] = std::ranges::unique(coordinates);
        coordinates.erase(first, last);
    };
    std::vector<Coordinate> coordinates = std::exchange(_changedCoordinates, {});
    // Removing duplicates here keeps the loop from adding the same eight neighbours again for a
    // tile that changed twice.
    sortOut(coordinates);
    // The count is taken before the loop, so that only the neighbours of changed tiles are added,
    // not the neighbours of those. Two changed tiles side by side give 2 + 16 = 18 entries, of
    // which 12 are left after the last sorting.
    for (size_t i = 0, count = coordinates.size(); i < count; ++i) {
        for (const Coordinate neighbour : coordinates[i].AdjacentCoordinate8s())
            coordinates.push_back(neighbour);
    }
    sortOut(coordinates);
    return coordinates;
}

void TilesetSystem::UpdateTilesets() {
    const LevelEnvironment& environment = _view->Environment();
    const LevelEntityTracker tracker(environment);
    for (const Coordinate coordinate : TakeChangedCoordinates()) {
        for (const LevelEntity* entity : environment.EntitiesWithStartCoordinate(coordinate)) {
            const EntityView* view = _view->FindView(*entity);
            // An entity may have no view, or a view without a tile set. Both are skipped.
            if (auto* tileset = view ? view->Owner().GetComponent<TilesetComponent>() : nullptr)
                tileset->UpdateTileset(&tracker, environment.GetTheme());
        }
    }
}

void TilesetSystem::DrawStillGround(DrawList& list) const {
    for (const EntityView* view : _view->Views()) {
        if (const auto* ground = view->Owner().GetComponent<GroundTilesetComponent>())
            ground->DrawStill(list);
    }
}

void TilesetSystem::Refresh() {
    if (!_changedCoordinates.empty())
        UpdateTilesets();
    // If only other objects have changed, such as walls, the cached drawing of the ground is kept.
    if (_changedGrounds.empty())
        return;
    if (auto* background = Owner().GetComponent<EnvironmentBackground>())
        background->UpdateSandSprites(_changedGrounds);
    _changedGrounds.clear();
    _isStillGroundOld = true;
}

void TilesetSystem::UpdateTilesetComponents(const LevelDefinition& levelDefinition) {
    for (const auto& found : levelDefinition.TileObjects(false))
        QueueTilesetCoordinatesToUpdate(found.object->startCoordinate);
    Refresh();
}

void TilesetSystem::Draw(DrawList& list) {
    Refresh();
    if (!_stillGround) {
        DrawStillGround(list);
        return;
    }
    // Clears the flag while reading it, so that the buffer is filled once after a change, and
    // later frames only add it to the list.
    if (std::exchange(_isStillGroundOld, false)) {
        DrawList ground;
        DrawStillGround(ground);
        _stillGround->Fill(ground);
    }
    list.Add(*_stillGround, OrderOf(StaticSortingOrder::Ground));
}

} // namespace warren
