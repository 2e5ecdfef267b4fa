#pragma once

#include "builder/BuilderManager.h"
#include "core/Coordinate.h"
#include "engine/Event.h"
#include "level/TileObject.h"

#include <optional>

namespace warren {

// Paints land on all cells over which the player drags. Each drag is one undo step.
class LandBrush {
public:
    // `onPlaced` is raised after each drag with the last object it placed, if any.
    LandBrush(BuilderManager& manager, Event<const TileObject&>& onPlaced) : _manager(manager), _onPlaced(onPlaced) {}

    // Whether the object is painted rather than placed one by one: ground, ice, walls and rivers.
    static bool IsLand(const TileObject& object);
    // Whether the cell already has the same land with the same rotation.
    static bool IsThere(const LevelDefinition& definition, const TileObject& land, Coordinate cell);

    bool IsPainting() const { return _model != nullptr; }
    void Begin(const TileObject& model, Coordinate cell);
    void PaintTo(Coordinate cell);
    void End();
    void Cancel();

private:
    void Paint(Coordinate cell);

    BuilderManager& _manager;
    Event<const TileObject&>& _onPlaced;
    TileObjectPtr _model; // null if no drag is in progress
    Coordinate _lastCell;
    std::optional<BuilderManager::Gesture> _gesture;
};

} // namespace warren
