#pragma once

#include "engine/TextMap.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

namespace warren {

class LevelEnvironment;
struct LevelChange;
struct Tile;
struct TileObject;

// Keeps the entities of a game in step with the level that is built.
//
// In a cell everything stands on what lies below it. So from the lowest object that has changed upwards all entities
// are made anew, in the order in which a whole level is built: the outcome is the same.
class BuilderEntities {
public:
    explicit BuilderEntities(LevelEnvironment& environment) : _environment(environment) {}

    // When the definition that they show has changed. What is new to the level lands in it, with its animation and a
    // sound; what has gone leaves a cloud, and a ripple too if it was dropped. A change of start features is seen and
    // heard.
    void Follow(const LevelChange& change, const std::unordered_set<std::string>& droppedIds);

    // Of an object that somebody takes up: it hasn't gone, and leaves no cloud.
    std::string takenUpId;
    // While tiles are dragged over others, nobody wants to see and hear all of them go and come back.
    bool isQuiet = false;

private:
    using Objects = std::unordered_map<std::string_view, const TileObject*, TextHash>; // in tiles that outlive them

    void Remove(const Tile& tile, size_t firstObject, const Objects& after,
                const std::unordered_set<std::string>& droppedIds);
    void Add(const Tile& tile, size_t firstObject, const Objects& before);
    void Restore(const TileObject& object, const TileObject& before);

    LevelEnvironment& _environment;
};

} // namespace warren
