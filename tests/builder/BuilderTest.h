/*
 * Provides the fixture for tests of the builder. Open loads a level into a BuilderContext and
 * creates a BuilderManager for it, and the helpers then edit that level through the manager, so
 * their edits can be undone. A test has to call Open first, because context and manager are empty
 * until then.
 */
#pragma once

#include "builder/BuilderManager.h"
#include "builder/operations/PlaceOperation.h"
#include "core/Logger.h"
#include "level/LevelFactory.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <string>

namespace warren {

// Edits a level like the builder's scene, but without drawing it.
struct BuilderTest : testing::Test {
    // The order of these members matters. The game uses the scene, and the manager is made from
    // context and game, so it comes last and is destroyed first.
    Scene scene;
    LevelGame game{scene};
    std::optional<BuilderContext> context;
    std::optional<BuilderManager> manager;

    // Opens the template for new levels: a rabbit at (7, 6), empty ground at (7, 7), the exit at (7, 8).
    void Open(Theme theme = Theme::Forest, int32_t dimension = 15) {
        Random random(1);
        Open(std::make_shared<Level>(LevelFactory::TemplateLevel(random, dimension, theme)));
    }

    void Open(std::shared_ptr<Level> level) {
        auto definition = level->LoadLevelDefinition();
        // A failed ASSERT leaves only this method. The test itself goes on, with the earlier
        // context and manager or with none.
        ASSERT_TRUE(definition) << definition.Error();
        // The old manager was made from the context that is about to be replaced, so it has to go
        // first.
        manager.reset();
        context.emplace(std::move(level), std::move(*definition));
        manager.emplace(*context, game, 1);
        manager->BuildEntities();
    }

    LevelDefinition& Definition() { return *context->definition; }
    LevelEntity* Entity(std::string_view id) { return game.Environment().EntityWithObjectId(id); }

    static TileObjectPtr Make(std::string_view name, Coordinate cell, std::string_view id = "") {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        object->startCoordinate = cell;
        object->id = id;
        return object;
    }

    void Place(std::string_view name, Coordinate cell, std::string_view id = "") {
        manager->Do(std::make_unique<PlaceOperation>(*Make(name, cell, id)));
    }

    void Erase(std::string_view id) {
        // The id must belong to an object of the level, because the result of the lookup is
        // dereferenced at once.
        manager->Do(std::make_unique<EraseOperation>(*Definition().TileObjectWithId(id, false)));
    }

    // Names of the objects on a cell, from bottom to top.
    std::string NamesAt(Coordinate cell) {
        std::string names;
        if (const auto& tile = Definition().TileAtCoordinate(cell)) {
            for (const TileObjectPtr& object : tile->objects)
                names += (names.empty() ? "" : " ") + object->name;
        }
        return names;
    }
};

} // namespace warren
