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

// Finds the tiles and objects of a level without a walk through all of them: the builder asks in every step of a drag.
//
// An object is removed with the same id, links and contents with which it was added. Objects come in no order.
class LevelIndex {
public:
    void Add(const std::shared_ptr<Tile>& tile);
    void Remove(const Tile& tile);
    void Add(const TileObjectPtr& object);
    void Remove(const TileObject& object);

    // Null when there is none.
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
