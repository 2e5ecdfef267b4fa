#pragma once

#include "level/LevelDrawing.h"
#include "play/LevelGame.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace warren {

// Builds small levels that are drawn in the test (see LevelDrawing.h), and plays them.
struct LevelFixture : testing::Test {
    using Legend = std::map<char, std::string>;

    Theme theme = Theme::Forest;
    Scene scene;
    LevelGame game{scene};
    std::shared_ptr<Level> level;
    std::shared_ptr<LevelDefinition> definition;

    // `prepare` may change the definition before the entities are created.
    void Build(const std::vector<std::string>& rows, const Legend& legend = {},
               const std::function<void(LevelDefinition&)>& prepare = {}) {
        OrderedMap<std::string> names;
        for (const auto& [symbol, name] : legend)
            names[std::string(1, symbol)] = name;
        definition = DrawLevel(rows, names);
        if (prepare)
            prepare(*definition);

        level = std::make_shared<Level>();
        level->gridSize = definition->gridSize;
        level->theme = theme;
        game.Manager().CreateEnvironment(level, definition, {.randomSeed = 1});
    }

    // An object of the level definition. For use in `prepare`.
    TileObjectPtr Object(std::string_view id) const { return definition->TileObjectWithId(id, false); }

    LevelEntity* Entity(std::string_view id) { return game.Environment().EntityWithObjectId(id); }
    Coordinate CellOf(std::string_view id) { return LevelEnvironment::CoordinateAt(Entity(id)->WorldCenter()); }
    EndResult Result() { return game.Manager().gameState->roundResult.endResult; }

    void Tick(int count = 1) {
        while (count-- > 0)
            game.Tick();
    }

    // Makes moves, given as N, E, S and W. Each one is made as soon as the rabbit can take it. Returns
    // when the rabbit is at rest.
    void Move(const std::string& moves) {
        for (const char letter : moves) {
            int patience = 300;
            while (!game.Move(static_cast<Direction>(std::string("?NESW").find(letter))) && patience-- > 0)
                Tick();
            ASSERT_GT(patience, 0) << "the rabbit does not take the move " << letter;
            Tick();
            while (!game.IsPlayerAtRest() && patience-- > 0)
                Tick();
        }
    }
};

} // namespace warren
