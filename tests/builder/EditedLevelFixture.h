/*
 * Provides an EditedLevel for tests that need no BuilderManager. Draw turns rows of text into a
 * definition and hands it to Edit, which builds the EditedLevel on it, so one of the two must be
 * called before level or Object is used.
 */
#pragma once

#include "builder/EditedLevel.h"
#include "level/LevelDrawing.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace warren {

// An edited level without entities, drawn in the test as text (see LevelDrawing.h).
struct EditedLevelFixture : testing::Test {
    using Legend = std::map<char, std::string>;

    Scene scene;
    LevelGame game{scene};
    Random random{1};
    std::shared_ptr<LevelDefinition> definition;
    std::optional<EditedLevel> level;

    void Draw(const std::vector<std::string>& rows, const Legend& legend = {}) {
        OrderedMap<std::string> names;
        for (const auto& [symbol, name] : legend)
            names[std::string(1, symbol)] = name;
        Edit(DrawLevel(rows, names));
    }

    void Edit(std::shared_ptr<LevelDefinition> edited) {
        definition = std::move(edited);
        // The EditedLevel works on the definition, the pool and the random numbers of this
        // fixture. It is declared last and so destroyed before them.
        level.emplace(*definition, *game.Environment().entityPool, random);
    }

    TileObjectPtr Object(std::string_view id) const { return definition->TileObjectWithId(id, true); }

    static PositionalMovement Way(int x, int y) { return PositionalMovement(Coordinate(x, y)); }

    // A new object that isn't in the level.
    static TileObjectPtr New(std::string_view name) { return LocalBuilderItemManager::GetTileObject(name); }
};

} // namespace warren
