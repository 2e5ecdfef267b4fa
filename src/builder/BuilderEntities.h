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

// Updates the entities when the edited level changes.
//
// An entity depends on the entities below it in its cell. So Follow() recreates the lowest changed entity and all above
// it, in the same order as when the whole level is built.
class BuilderEntities {
public:
    explicit BuilderEntities(LevelEnvironment& environment) : _environment(environment) {}

    // Call after the definition has changed. New objects land with an animation and a sound, and removed objects leave
    // a cloud. Objects that lost their ground and fell into the liquid also leave a ripple. Changed start features are
    // animated, too.
    void Follow(const LevelChange& change, const std::unordered_set<std::string>& droppedIds);

    // Id of the object that the player is just picking up, whose entity is removed without a cloud. Otherwise empty.
    std::string takenUpId;
    // Suppresses animations, sounds and the clouds that removed objects leave, e.g. while tiles are dragged over
    // others.
    bool isQuiet = false;

private:
    using Objects = std::unordered_map<std::string_view, const TileObject*, TextHash>; // by id; their tiles own them

    void Remove(const Tile& tile, size_t firstObject, const Objects& after,
                const std::unordered_set<std::string>& droppedIds);
    void Add(const Tile& tile, size_t firstObject, const Objects& before);
    void Restore(const TileObject& object, const TileObject& before);

    LevelEnvironment& _environment;
};

} // namespace warren
