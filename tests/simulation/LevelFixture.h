#pragma once

#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "play/HeadlessGame.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace warren {

// Plays small levels that are drawn in the test:
//
//     Build({"R.c#",
//            "...E"}, {{'c', "crate_wood"}});
//
// The first row is the northern one. Every character but a space stands on ground, except what lies in its place, like
// other ground or a river; '.' is bare ground, 'R' the rabbit, 'E' the way out and '#' a metal wall. An object's id is
// its character, with A, B... behind it for further ones.
struct LevelFixture : testing::Test {
    using Legend = std::map<char, std::string>;

    Theme theme = Theme::Forest;
    HeadlessGame game;
    std::shared_ptr<Level> level;
    std::shared_ptr<LevelDefinition> definition;

    // `prepare` may change the definition before it comes to life.
    void Build(const std::vector<std::string>& rows, const Legend& legend = {},
               const std::function<void(LevelDefinition&)>& prepare = {}) {
        const Coordinate size(static_cast<int32_t>(rows[0].size()), static_cast<int32_t>(rows.size()));
        definition = std::make_shared<LevelDefinition>(size);
        std::map<char, int> counts;
        for (int32_t y = 0; y < size.y; ++y) {
            for (int32_t x = 0; x < size.x; ++x) {
                const char symbol = rows[static_cast<size_t>(size.y - 1 - y)][static_cast<size_t>(x)];
                if (symbol == ' ')
                    continue;
                const std::string name = NameOf(symbol, legend);
                if (!LiesInPlaceOfGround(name))
                    Add("ground", "ground" + Coordinate(x, y).Description(), {x, y});
                if (symbol == '.')
                    continue;
                std::string id(1, symbol);
                if (const int count = counts[symbol]++)
                    id += static_cast<char>('A' + count - 1);
                Add(name, id, {x, y});
            }
        }
        definition->PopulateReferenceData();
        definition->UpdateCachedData();
        if (prepare)
            prepare(*definition);

        level = std::make_shared<Level>();
        level->gridSize = size;
        level->theme = theme;
        game.Manager().CreateEnvironment(level, definition, {.randomSeed = 1});
    }

    // Of the definition, for `prepare`.
    TileObjectPtr Object(std::string_view id) const { return definition->TileObjectWithId(id, false); }

    LevelEntity* Entity(std::string_view id) { return game.Environment().EntityWithObjectId(id); }
    Coordinate CellOf(std::string_view id) { return LevelEnvironment::CoordinateAt(Entity(id)->WorldCenter()); }
    EndResult Result() { return game.Manager().gameState->roundResult.endResult; }

    void Tick(int count = 1) {
        while (count-- > 0)
            game.Tick();
    }

    // Letters N, E, S and W: each move is made as soon as the rabbit takes it. Ends with the rabbit at rest.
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

private:
    void Add(const std::string& name, const std::string& id, Coordinate cell) {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        ASSERT_TRUE(object) << name;
        object->id = id;
        object->startCoordinate = cell;
        definition->Insert(object);
    }

    static bool LiesInPlaceOfGround(const std::string& name) {
        const auto kind = LocalBuilderItemManager::FindKind(name);
        return kind && (kind->IsGround() || kind->layer == TileLayer::WaterSurface);
    }

    static std::string NameOf(char symbol, const Legend& legend) {
        if (const auto entry = legend.find(symbol); entry != legend.end())
            return entry->second;
        return symbol == 'R' ? "rabbit" : symbol == 'E' ? "portal_ground" : "wall_metal";
    }
};

} // namespace warren
