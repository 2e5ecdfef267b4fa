#pragma once

#include "core/Coordinate.h"
#include "engine/TextMap.h"
#include "level/Tile.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace warren {

// Finds tiles and objects of a level without searching all of them, because the builder looks them up
// in every step of a drag.
//
// When an object is removed, its id, links and contents must be the same as when it was added. If several objects
// match, their order is undefined.
class LevelIndex {
public:
    void Add(const std::shared_ptr<Tile>& tile);
    void Remove(const Tile& tile);
    void Add(const TileObjectPtr& object);
    void Remove(const TileObject& object);

    // Null if there is none.
    const std::shared_ptr<Tile>& TileAt(Coordinate coordinate) const;

    std::vector<TileObjectPtr> WithId(std::string_view id) const { return Find(_byId, id); }
    std::vector<TileObjectPtr> WithContainedId(std::string_view id) const { return Find(_byContainedId, id); }
    std::vector<TileObjectPtr> WithLinkedId(std::string_view id) const { return Find(_byLinkedId, id); }

private:
    struct CellHash {
        size_t operator()(Coordinate cell) const {
            return static_cast<size_t>(static_cast<uint64_t>(cell.x) * 0x9E3779B97F4A7C15 +
                                       static_cast<uint64_t>(cell.y));
        }
    };
    using ObjectsByText = std::unordered_multimap<std::string, TileObjectPtr, TextHash, std::equal_to<>>;

    static std::vector<TileObjectPtr> Find(const ObjectsByText& objects, std::string_view text);
    static void Erase(ObjectsByText& objects, std::string_view text, const TileObject& object);

    std::unordered_map<Coordinate, std::shared_ptr<Tile>, CellHash> _tiles;
    ObjectsByText _byId;
    ObjectsByText _byContainedId;
    ObjectsByText _byLinkedId;
};

} // namespace warren
