/*
 * Places copies of one land object along the way of the pointer, within a single gesture. Begin()
 * paints the first cell, PaintTo() the cells up to the pointer, and End() commits the stroke and
 * reports the last object. The model also serves as state: it's set only during a stroke, and its
 * id is empty until a cell has been painted.
 */
#include "builder/tools/LandBrush.h"

#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/tools/Stroke.h"

#include <algorithm>
#include <array>

namespace warren {

bool LandBrush::IsLand(const TileObject& object) {
    constexpr std::array Obstacles = {ObstacleType::WallWood, ObstacleType::WallBrick, ObstacleType::WallMetal,
                                      ObstacleType::River, ObstacleType::GroundIce};
    return object.IsGround() ||
           std::ranges::any_of(Obstacles, [&](ObstacleType type) { return object.IsObstacleType(type); });
}

bool LandBrush::IsThere(const LevelDefinition& definition, const TileObject& land, Coordinate cell) {
    const std::shared_ptr<Tile>& tile = definition.TileAtCoordinate(cell);
    return tile && std::ranges::any_of(tile->objects, [&land](const TileObjectPtr& object) {
               return object->name == land.name && object->StartRotation() == land.StartRotation();
           });
}

void LandBrush::Begin(const TileObject& model, Coordinate cell) {
    _model = model.Clone();
    _model->id.clear();
    _gesture.emplace(_manager.Begin());
    _lastCell = cell;
    Paint(cell);
}

void LandBrush::PaintTo(Coordinate cell) {
    while (IsPainting() && _lastCell != cell) {
        _lastCell = NextCellOfStroke(_lastCell, cell);
        Paint(_lastCell);
    }
}

void LandBrush::Paint(Coordinate cell) {
    const EditedLevel& level = _manager.GetEditedLevel();
    // A skipped cell doesn't end the stroke. If the second of three cells already has this land,
    // the first and third can still be painted.
    if (IsThere(level.definition, *_model, cell) || !KindRules::IsValidPlacement(level, *_model, cell) ||
        _manager.HasReachedPlacementLimit(_model->name))
        return;
    _model->startCoordinate = cell;
    _model->id = EntityPlacer::FreeId(level);
    PlaceOperation placing(*_model);
    _gesture->Apply(placing);
}

void LandBrush::End() {
    // Keeps the model for the event, because Cancel() clears it. Listeners thus find the brush
    // idle.
    const TileObjectPtr last = _model;
    if (last)
        _gesture->Commit("Paint: " + last->ToString());
    Cancel();
    if (last && !last->id.empty())
        _onPlaced.Raise(*last);
}

void LandBrush::Cancel() {
    _gesture.reset();
    _model = nullptr;
}

} // namespace warren
