#include "presentation/tilesets/TilesetSystem.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/tilesets/GroundTilesetComponent.h"
#include "presentation/tilesets/LevelEntityTracker.h"
#include "simulation/LevelEnvironment.h"

#include <utility>

namespace warren {

void TilesetSystem::Watch(LevelView& view) {
    _view = &view;
    LevelEnvironment& environment = view.Environment();
    const auto queue = [this](const LevelEntity& entity) { QueueAround(entity.tileObject->startCoordinate); };
    _subscriptions.push_back(environment.onEntityAdded.Add(queue));
    _subscriptions.push_back(environment.onEntityRemoved.Add(queue));
    _subscriptions.push_back(environment.onCue.Add([queue](const Cue& cue) {
        if (cue.kind == Cue::Kind::Tileset)
            queue(*cue.entity);
    }));
}

void TilesetSystem::KeepStillGroundIn(DrawBuffer& buffer) {
    _stillGround = &buffer;
    _isStillGroundOld = true;
}

void TilesetSystem::QueueAround(Coordinate coordinate) {
    _queuedCoordinates.insert(coordinate);
    for (const Coordinate neighbour : coordinate.AdjacentCoordinate8s())
        _queuedCoordinates.insert(neighbour);
}

void TilesetSystem::UpdateTilesets() {
    const LevelEnvironment& environment = _view->Environment();
    const LevelEntityTracker tracker(environment);
    for (const Coordinate coordinate : std::exchange(_queuedCoordinates, {})) {
        for (const LevelEntity* entity : environment.EntitiesWithStartCoordinate(coordinate)) {
            const EntityView* view = _view->FindView(*entity);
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

void TilesetSystem::Draw(DrawList& list) {
    if (!_queuedCoordinates.empty()) {
        UpdateTilesets();
        if (auto* background = Owner().GetComponent<EnvironmentBackground>())
            background->UpdateSandSprites();
        _isStillGroundOld = true;
    }
    if (!_stillGround) {
        DrawStillGround(list);
        return;
    }
    if (std::exchange(_isStillGroundOld, false)) {
        DrawList ground;
        DrawStillGround(ground);
        _stillGround->Fill(ground);
    }
    list.Add(*_stillGround, OrderOf(StaticSortingOrder::Ground));
}

} // namespace warren
