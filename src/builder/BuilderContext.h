#pragma once

#include "core/UndoManager.h"
#include "engine/Vector.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace warren {

// A visit to the builder. It outlives the scene: whoever tries the level out finds the same history and the same view.
struct BuilderContext {
    std::shared_ptr<Level> level;
    std::shared_ptr<LevelDefinition> definition;
    std::string storedDefinition; // as the backend had it when it was fetched or saved last
    std::filesystem::path file;   // of a level that is kept on this device; the backend doesn't know it
    UndoManager undo;

    std::optional<int32_t> savedHash; // of the definition as it was loaded or saved last
    bool hasUnsavedWin = false;       // the backend doesn't know yet that the level can be beaten
    std::optional<Vector2> cameraPosition;
    bool ignorePublishedWarning = false;
};

} // namespace warren
