/*
 * Keeps four tables in step: tiles by cell, and objects by their own id, by the id of their
 * contents and by the ids they link to. Adding or removing a tile does the same for its objects.
 * The keys are read from the current fields each time, not remembered.
 */
#include "level/LevelIndex.h"

#include <cassert>

namespace warren {

void LevelIndex::Add(const std::shared_ptr<Tile>& tile) {
    // Replaces a tile already listed at this cell, but not the entries of that tile's objects, so
    // the old tile has to be removed first.
    _tiles[tile->coordinate] = tile;
    for (const TileObjectPtr& object : tile->objects)
        Add(object);
}

void LevelIndex::Remove(const Tile& tile) {
    for (const TileObjectPtr& object : tile.objects)
        Remove(*object);
    // Erases by cell, so the tile must still have the coordinate it was added with.
    _tiles.erase(tile.coordinate);
}

void LevelIndex::Add(const TileObjectPtr& object) {
    if (!object->id.empty())
        _byId.emplace(object->id, object);
    if (object->HasContainedObject())
        _byContainedId.emplace(object->containedObject->id, object);
    // An object has one entry per link, even if it links to the same id twice.
    for (const std::string& id : object->linkedObjectIds)
        _byLinkedId.emplace(id, object);
}

void LevelIndex::Remove(const TileObject& object) {
    if (!object.id.empty())
        Erase(_byId, object.id, object);
    if (object.HasContainedObject())
        Erase(_byContainedId, object.containedObject->id, object);
    for (const std::string& id : object.linkedObjectIds)
        Erase(_byLinkedId, id, object);
}

const std::shared_ptr<Tile>& LevelIndex::TileAt(Coordinate coordinate) const {
    // The function returns a reference, so the null pointer must outlive the call.
    static const std::shared_ptr<Tile> None;
    const auto tile = _tiles.find(coordinate);
    return tile == _tiles.end() ? None : tile->second;
}

std::vector<TileObjectPtr> LevelIndex::Find(const ObjectsByText& objects, std::string_view text) {
    std::vector<TileObjectPtr> found;
    const auto [first, last] = objects.equal_range(text);
    for (auto entry = first; entry != last; ++entry)
        found.push_back(entry->second);
    return found;
}

void LevelIndex::Erase(ObjectsByText& objects, std::string_view text, const TileObject& object) {
    const auto [first, last] = objects.equal_range(text);
    for (auto entry = first; entry != last; ++entry) {
        // Several objects can share a text, so the address decides. Only one entry goes per call,
        // which matches the one entry per link made by Add.
        if (entry->second.get() == &object) {
            objects.erase(entry);
            return;
        }
    }
    assert(!"the object was changed behind the back of its level");
}

} // namespace warren
