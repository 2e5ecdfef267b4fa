#pragma once

#include "builder/BuilderManager.h"
#include "core/Coordinate.h"
#include "engine/Event.h"
#include "level/TileObject.h"

#include <optional>

namespace warren {

// Paints with what land is made of. Each stroke is one step.
class LandBrush {
public:
    // Told of each stroke's last piece, if it left any.
    LandBrush(BuilderManager& manager, Event<const TileObject&>& onPlaced) : _manager(manager), _onPlaced(onPlaced) {}

    // What covers land and joins its neighbours.
    static bool IsLand(const TileObject& object);
    // The same land, turned the same way.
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
    TileObjectPtr _model; // null between strokes
    Coordinate _lastCell;
    std::optional<BuilderManager::Gesture> _gesture;
};

} // namespace warren
