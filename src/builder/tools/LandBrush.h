#pragma once

#include "builder/BuilderManager.h"
#include "core/Coordinate.h"
#include "level/TileObject.h"

#include <optional>

namespace warren {

// Paints with what land is made of. Each stroke is one step.
class LandBrush {
public:
    explicit LandBrush(BuilderManager& manager) : _manager(manager) {}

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
    TileObjectPtr _model; // null between strokes
    Coordinate _lastCell;
    std::optional<BuilderManager::Gesture> _gesture;
};

} // namespace warren
