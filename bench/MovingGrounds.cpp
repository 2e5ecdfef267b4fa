/*
 * Builds the test level in two passes. First it draws the tiles as rows of text, with gaps where
 * ground will move. Then it goes through the resulting ground and gives each tile its own movement
 * or adds it to a linked group, depending on the half it lies in.
 */
#include "MovingGrounds.h"

#include "level/LevelDrawing.h"
#include "level/LocalBuilderItemManager.h"

#include <cstdlib>

namespace warren {

namespace {

constexpr int GroupSide = 4;
// How many tiles the ground moves along x. SymbolAt leaves a gap of the same width after each
// group or single tile.
constexpr int Way = 2;

char SymbolAt(int side, int x, int y) {
    if (y == 0) // the row with the rabbit, where nothing moves
        return x == 0 ? 'R' : x == 1 ? 'E' : ' ';
    if (y >= side / 2)
        return x % (GroupSide + Way) < GroupSide ? '.' : ' ';
    return x % (1 + Way) > 0 ? ' ' : '.';
}

void LayGold(LevelDefinition& level, const TileObject& ground) {
    const TileObjectPtr gold = LocalBuilderItemManager::GetTileObject("gold");
    gold->id = "gold on " + ground.id;
    gold->startCoordinate = ground.startCoordinate;
    level.Insert(gold);
}

} // namespace

std::shared_ptr<Level> MakeLevelOfMovingGrounds(int side) {
    if (LocalBuilderItemManager::LoadShipped()) // loads the items that the level uses; returns an error on failure
        std::abort();
    LevelDrawing drawing;
    // The first row of a drawing is the northernmost, so y counts down.
    for (int y = side - 1; y >= 0; --y) {
        std::string& row = drawing.rows.emplace_back();
        for (int x = 0; x < side; ++x)
            row += SymbolAt(side, x, y);
    }
    const auto definition = drawing.MakeLevel();

    OrderedMap<LinkedGroundGroup> groups;
    for (const auto& [ground, container] : definition->TileObjects(false)) {
        const auto [x, y] = ground->startCoordinate;
        if (!ground->IsGround() || y == 0)
            continue;
        PositionalMovement movement(Coordinate(Way, 0));
        movement.speed = 1 + (x / GroupSide + y / GroupSide) % 3;
        if (y < side / 2) {
            ground->positionalMovement = movement;
            if (x % 9 == 0)
                LayGold(*definition, *ground);
            continue;
        }
        const std::string id = std::to_string(x / (GroupSide + Way)) + "," + std::to_string(y / GroupSide);
        LinkedGroundGroup& group = groups[id];
        // The group's first tile decides its speed. Others may have computed a different one: 6 /
        // 4 = 1, but 9 / 4 = 2.
        if (group.id.empty())
            group = {id, {}, movement};
        group.groundObjectIds.push_back(ground->id);
    }
    definition->RestoreLinkedGroundGroupById(groups);

    auto level = std::make_shared<Level>();
    level->theme = Theme::Forest;
    level->StoreLevelDefinition(*definition);
    return level;
}

} // namespace warren
