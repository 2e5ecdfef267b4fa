/*
 * Builds a level from its content, keeps `_index` in step with the tiles and objects, and derives
 * bounds, start and end cells and the lists of gold and gems. Stored content passes through
 * reading and mending to FromContent, which looks up kinds before it derives data from them.
 * Look-ups by one id or cell ask the index, while those by name, type or several ids scan the
 * tiles. The edits change tiles and index together, but leave the derived data as it was until it
 * is computed again.
 */
#include "level/LevelDefinition.h"

#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "level/LevelMending.h"
#include "level/LevelReading.h"
#include "level/LocalBuilderItemManager.h"

#include <algorithm>
#include <tuple>

namespace warren {

namespace {

// Looks up kinds, and sums up the unknown names for a single log line, because an untrusted level
// may contain thousands.
class KindFinder {
public:
    // Stores the first unknown name and merely counts later ones, so the same unknown name met
    // twice counts as two.
    std::optional<TileObjectKind> Find(const std::string& name) {
        const auto kind = LocalBuilderItemManager::FindKind(name);
        if (!kind && ++_missingCount == 1)
            _firstMissing = name;
        return kind;
    }
    // Three failed look-ups, the first of them for "rock", give "rock and 2 more". Without
    // failures the result is empty, which PopulateReferenceData takes as nothing to log.
    std::string Missing() const {
        return _missingCount > 1 ? _firstMissing + " and " + std::to_string(_missingCount - 1) + " more"
                                 : _firstMissing;
    }

private:
    std::string _firstMissing;
    size_t _missingCount = 0;
};

} // namespace

LevelDefinition::LevelDefinition(Coordinate size, Theme levelTheme) {
    gridSize = size;
    theme = levelTheme;
}

LevelDefinition::LevelDefinition(LevelContent content) : LevelContent(std::move(content)) {
    // If several tiles have the same coordinate, merges them into the first.
    std::erase_if(tiles, [this](const std::shared_ptr<Tile>& tile) {
        // The index holds just the tiles kept so far, so a hit means that an earlier tile already
        // has this cell.
        const std::shared_ptr<Tile>& first = _index.TileAt(tile->coordinate);
        if (first) {
            for (const TileObjectPtr& object : tile->objects) {
                first->Insert(object);
                _index.Add(object);
            }
            return true;
        }
        // The tile decides where its objects stand, whatever coordinate they came with. Remove
        // later finds an object's tile by this value.
        for (const TileObjectPtr& object : tile->objects)
            object->startCoordinate = tile->coordinate;
        _index.Add(tile);
        return false;
    });
    // Without this, GetLinkedGroundGroup would find none of the groups that came with the content.
    IndexGroups();
}

// Writes the LevelContent part alone. The index and the derived data aren't stored, so FromContent
// has to rebuild them.
std::string LevelDefinition::ToJson() const {
    return warren::ToJson<LevelContent>(*this);
}

Result<std::unique_ptr<LevelDefinition>> LevelDefinition::FromJson(std::string_view json, Coordinate gridSize) {
    Result<LevelContent> content = warren::FromJson<LevelContent>(json, LevelLimits);
    if (!content)
        return Failure{"The level cannot be read: " + content.Error()};

    // Set before mending, so that MendLevel works with the grid size of the record and not with
    // whatever the content held.
    content->gridSize = gridSize;
    LevelMending mending = MendLevel(*content, LocalBuilderItemManager::FindKind);
    // A failed level returns here, so repairs made before the failure aren't logged.
    if (mending.failure)
        return Failure{"The level cannot be read: " + mending.failure->message};
    if (!mending.changes.empty())
        Logger::Warn("LevelDefinition", "The level had faults: " + mending.changes);
    return FromContent(std::move(*content));
}

// The clone is a newly built level, so subscribers to `onTileObjectLinkUpdated` aren't carried
// over.
std::unique_ptr<LevelDefinition> LevelDefinition::Clone() const {
    return FromContent(warren::Clone<LevelContent>(*this));
}

std::unique_ptr<LevelDefinition> LevelDefinition::FromContent(LevelContent content) {
    auto level = std::make_unique<LevelDefinition>(std::move(content));
    level->theme = MendTheme(level->theme);
    level->PopulateReferenceData();
    // Needs the kinds that the line above fills in, because it recognises start, end and empty
    // ground by the types and layers of the objects.
    level->UpdateCachedData();

    // Removes surplus objects after the list of gold has been made. Saved progress refers to positions in that list,
    // which has always included surplus objects.
    for (const auto& tile : level->tiles)
        KeepOneInEachLayer(*tile, [&level](const TileObject& object) { level->_index.Remove(object); });

    // The key of the map wins over the id stored in the group. LinkGroundIds and UnlinkGroundIds
    // take `id` from a group to find its entry in the map, so the two must agree.
    for (auto& [id, group] : level->linkedGroundGroupById)
        group.id = id;
    // Stored pairs stay as they are, because their positions matter. Content without pairs gets
    // them from the links of its holes.
    if (level->linkedHoleIdPairs.empty())
        level->linkedHoleIdPairs = level->GetLinkedHoleIdPairs();
    return level;
}

// The order of the values is part of the result, so a reordered line would change the hash of
// unchanged content. The version, the sand sprite coordinates and the list of hole pairs aren't
// included.
int32_t LevelDefinition::GetHashCode() const {
    SequenceHash groups;
    for (const auto& [id, group] : linkedGroundGroupById)
        groups.Add(group.GetHashCode());

    SequenceHash hash;
    hash.Add(static_cast<int32_t>(theme));
    hash.Add(gridSize.GetHashCode());
    hash.Add(ListExtensions::GetSequenceHashCode(tiles, &Tile::GetHashCode));
    hash.Add(groups.Value());
    return hash.Value();
}

// -- Objects

std::vector<LevelDefinition::FoundObject> LevelDefinition::TileObjects(bool includeContainedObjects) const {
    // A contained object comes directly after its container: a chest with a gem, followed by a
    // rock, gives chest, gem, rock, and the gem's entry names the chest as its container.
    std::vector<FoundObject> found;
    for (const auto& tile : tiles) {
        for (const TileObjectPtr& object : tile->objects) {
            found.push_back({object, nullptr});
            if (includeContainedObjects && object->HasContainedObject())
                found.push_back({object->ContainedObjectAsTileObject(), object});
        }
    }
    return found;
}

OrderedMap<int32_t> LevelDefinition::ObjectCountByName() const {
    OrderedMap<int32_t> counts;
    for (const FoundObject& found : TileObjects(true)) {
        if (found.object->type != TileObjectType::None)
            ++counts[found.object->name];
    }
    return counts;
}

// The result follows the order of the tiles, not that of `coordinates`. Cells without a tile are
// left out, and a repeated coordinate adds nothing.
std::vector<std::shared_ptr<Tile>> LevelDefinition::TilesAtCoordinates(std::span<const Coordinate> coordinates) const {
    std::vector<std::shared_ptr<Tile>> found;
    for (const auto& tile : tiles) {
        if (std::ranges::find(coordinates, tile->coordinate) != coordinates.end())
            found.push_back(tile);
    }
    return found;
}

std::vector<std::string> LevelDefinition::TileObjectIds(Coordinate coordinate) const {
    std::vector<std::string> ids;
    if (const auto& tile = TileAtCoordinate(coordinate)) {
        for (const TileObjectPtr& object : tile->objects)
            ids.push_back(object->id);
    }
    return ids;
}

// Settles which of several matches from the index counts. Two or more candidates need a scan of
// the tiles, which compares pointers, so the candidates must be the level's own objects and not
// copies. A single candidate is returned without a scan.
TileObjectPtr LevelDefinition::First(std::vector<TileObjectPtr> objects) const {
    if (objects.size() < 2)
        return objects.empty() ? nullptr : objects.front();

    for (const auto& tile : tiles) {
        for (const TileObjectPtr& object : tile->objects) {
            if (std::ranges::find(objects, object) != objects.end())
                return object;
        }
    }
    return nullptr;
}

// An object that stands on a tile wins over a contained one with the same id.
TileObjectPtr LevelDefinition::TileObjectWithId(std::string_view id, bool includeContainedObjects) const {
    const TileObjectPtr object = First(_index.WithId(id));
    return object || !includeContainedObjects ? object : ContainedTileObjectWithId(id);
}

// The index files a contained id under its container, so this finds the container first and then
// gets the object from it.
TileObjectPtr LevelDefinition::ContainedTileObjectWithId(std::string_view id) const {
    const TileObjectPtr container = First(_index.WithContainedId(id));
    return container ? container->ContainedObjectAsTileObject() : nullptr;
}

LevelDefinition::FoundObject LevelDefinition::TileObjectWithName(std::string_view name) const {
    const auto found = TileObjectsWithName(name);
    return found.empty() ? FoundObject() : found.front();
}

// The result follows the order of the tiles, not that of `ids`. Unknown ids are dropped, and
// objects that share an id are all returned.
std::vector<TileObjectPtr> LevelDefinition::TileObjectsWithIds(std::span<const std::string> ids) const {
    std::vector<TileObjectPtr> found;
    for (const FoundObject& candidate : TileObjects(true)) {
        if (std::ranges::find(ids, candidate.object->id) != ids.end())
            found.push_back(candidate.object);
    }
    return found;
}

std::vector<LevelDefinition::FoundObject> LevelDefinition::TileObjectsWithName(std::string_view name) const {
    std::vector<FoundObject> found = TileObjects(true);
    std::erase_if(found, [name](const FoundObject& candidate) { return candidate.object->name != name; });
    return found;
}

std::vector<LevelDefinition::FoundObject> LevelDefinition::TileObjectsWithObstacleType(ObstacleType type) const {
    std::vector<FoundObject> found = TileObjects(true);
    std::erase_if(found, [type](const FoundObject& candidate) { return !candidate.object->IsObstacleType(type); });
    return found;
}

// -- Edits

void LevelDefinition::Insert(const std::shared_ptr<Tile>& tile) {
    // Copies the pointer, because TileAtCoordinate returns a reference into the index, and the
    // next line removes that entry while the tile is still needed.
    if (const std::shared_ptr<Tile> old = TileAtCoordinate(tile->coordinate)) {
        _index.Remove(*old);
        ListExtensions::EraseLast(tiles, old);
    }
    for (const TileObjectPtr& object : tile->objects)
        object->startCoordinate = tile->coordinate;
    tiles.push_back(tile);
    _index.Add(tile);
}

// The object's own start coordinate picks the tile. On a free cell, a new tile with just this
// object goes through the other overload, which also indexes it.
void LevelDefinition::Insert(const TileObjectPtr& object) {
    if (const auto& tile = TileAtCoordinate(object->startCoordinate)) {
        tile->Insert(object);
        _index.Add(object);
    } else {
        Insert(std::make_shared<Tile>(Tile{object->startCoordinate, {object}}));
    }
}

// Compares by value, so the argument may be a copy of the tile. If the level's tile differs from
// it, the tile stays and a warning is logged.
void LevelDefinition::Remove(const Tile& tile) {
    const std::shared_ptr<Tile> found = TileAtCoordinate(tile.coordinate);
    if (found && *found == tile) {
        _index.Remove(*found);
        ListExtensions::EraseLast(tiles, found);
    } else {
        LogWarning(*this, "Tile does not exist in the LevelDefinition: " + warren::ToJson(tile));
    }
}

void LevelDefinition::Remove(const TileObject& object) {
    const std::shared_ptr<Tile> tile = TileAtCoordinate(object.startCoordinate);
    if (!tile) {
        LogWarning(*this, "TileObject does not exist in the LevelDefinition: " + warren::ToJson(object));
        return;
    }
    // The index is updated with the object that the tile gave back, since the argument may be a
    // mere copy. Null means that nothing matched.
    if (const TileObjectPtr removed = tile->Remove(object))
        _index.Remove(*removed);
    // Runs even if nothing was removed, so a tile that was already empty goes too.
    if (tile->objects.empty()) {
        _index.Remove(*tile);
        ListExtensions::EraseLast(tiles, tile);
    }
}

// The hash and the choice between several matches depend on the order of the tiles, so sorting may
// change both.
void LevelDefinition::SortTiles() {
    std::ranges::sort(tiles, {}, [](const std::shared_ptr<Tile>& tile) { return tile->coordinate; });
    for (const auto& tile : tiles)
        tile->SortObjects();
}

// The index files an object under its id, so the object must leave under the old id before the
// change and return under the new one. In any other order, the old entry would remain. The next
// two setters take the same steps for linked and contained ids.
void LevelDefinition::SetId(const TileObjectPtr& object, std::string id) {
    _index.Remove(*object);
    object->id = std::move(id);
    _index.Add(object);
}

void LevelDefinition::SetLinkedObjectIds(const TileObjectPtr& object, std::vector<std::string> ids) {
    _index.Remove(*object);
    object->linkedObjectIds = std::move(ids);
    _index.Add(object);
}

void LevelDefinition::SetContainedObject(const TileObjectPtr& object, std::optional<ContainedTileObject> contained) {
    _index.Remove(*object);
    object->containedObject = std::move(contained);
    _index.Add(object);
}

// -- Derived data

void LevelDefinition::PopulateReferenceData() {
    // Starting from empty lists lets this run again after edits without listing an id twice.
    _goldObjectIds.clear();
    _gemObjectIds.clear();
    const auto addGoldOrGem = [this](const TileObjectKind& kind, const std::string& id) {
        if (kind.IsItemType(ItemType::Gold))
            _goldObjectIds.push_back(id);
        else if (kind.IsItemType(ItemType::Gem))
            _gemObjectIds.push_back(id);
    };

    KindFinder kinds;
    for (const auto& tile : tiles) {
        for (const TileObjectPtr& object : tile->objects) {
            // An unknown name leaves the object's kind as it was, whereas an unknown contained
            // name counts as a default kind below.
            if (const auto kind = kinds.Find(object->name))
                object->SetKind(*kind);
            addGoldOrGem(*object, object->id);
            if (const auto& contained = object->containedObject; object->HasContainedObject())
                addGoldOrGem(kinds.Find(contained->name).value_or(TileObjectKind()), contained->id);
        }
    }
    // Sorting by id makes a position independent of where the tiles are in the list: "b2" and "a7"
    // give "a7" at 0 and "b2" at 1, whichever is met first.
    std::ranges::sort(_goldObjectIds);
    std::ranges::sort(_gemObjectIds);
    if (const std::string missing = kinds.Missing(); !missing.empty())
        LogWarning(*this, "Missing reference tile object: " + missing);
}

void LevelDefinition::UpdateCachedData() {
    // Starts from the opposite extremes, so that tiles pull both inwards. In a grid of 10 by 10,
    // tiles at (2, 3) and (5, 4) give min (2, 3) and max (5, 4). The step after the loop makes max
    // exclusive, (6, 5), and the centre is (4, 4).
    Coordinate min = gridSize;
    Coordinate max;
    _emptyGroundIds.clear();
    for (const auto& tile : tiles) {
        const Coordinate cell = tile->coordinate;
        min = {std::min(min.x, cell.x), std::min(min.y, cell.y)};
        max = {std::max(max.x, cell.x), std::max(max.y, cell.y)};

        const TileObjectPtr& middle = tile->ObjectInLayer(TileLayer::Middle);
        // If several tiles match, the last one sets the start; if none does, the former value
        // stays. The end cell below works the same way.
        if (middle && middle->IsSpecialType(SpecialType::Rabbit))
            _startCoordinate = cell;

        const TileObjectPtr& bottom = tile->ObjectInLayer(TileLayer::Bottom);
        if (bottom && bottom->IsObstacleType(ObstacleType::PortalGround))
            _endCoordinate = cell;

        if (tile->objects.size() == 1 && tile->objects[0]->IsGround() && tile->objects[0]->layer == TileLayer::Terrain)
            _emptyGroundIds.push_back(tile->objects[0]->id);
    }
    max = max + Coordinate(1, 1);
    _bounds = {min, max, (max + min) / 2};
}

bool LevelDefinition::IsCoordinateWithinGrid(Coordinate cell) const {
    return cell.x >= 0 && cell.x < gridSize.x && cell.y >= 0 && cell.y < gridSize.y;
}

// In a grid of 10 by 8, (12, -3) becomes (9, 0). Taking the maximum last gives 0 and not -1 for a
// grid side of 0.
Coordinate LevelDefinition::ClampCoordinateInGrid(Coordinate cell) const {
    return {std::max(0, std::min(cell.x, gridSize.x - 1)), std::max(0, std::min(cell.y, gridSize.y - 1))};
}

// -- Movements

const PositionalMovement* LevelDefinition::GetPositionalMovement(const TileObject& object) const {
    // A valid movement of the group comes first, so that its grounds move as one. The object's own
    // movement is returned even if invalid, which is why HasPositionalMovement checks again. The
    // pointer refers into the group or the object and must not be kept across changes to them.
    const LinkedGroundGroup* group = GetLinkedGroundGroup(object.id);
    if (group && group->positionalMovement && group->positionalMovement->IsValid())
        return &*group->positionalMovement;
    return object.positionalMovement ? &*object.positionalMovement : nullptr;
}

bool LevelDefinition::HasPositionalMovement(const TileObject& object) const {
    const PositionalMovement* movement = GetPositionalMovement(object);
    return movement && movement->IsValid();
}

std::optional<LevelDefinition::MovementChange>
LevelDefinition::AdjustPositionalMovement(const TileObject& object) const {
    if (!HasPositionalMovement(object))
        return {};

    const PositionalMovement& from = *GetPositionalMovement(object);
    std::optional<PositionalMovement> to = from;
    // In a grid of 10 by 10, an object at (7, 2) whose movement ends at (12, 2) gets the end (9,
    // 2) and so the vector (2, 0).
    to->vector = ClampCoordinateInGrid(from.EndCoordinate(object.startCoordinate)) - object.startCoordinate;
    // An object already at the edge has no way left to go. The empty `to` differs from `from`, so
    // the caller is told to drop the movement.
    if (to->vector == Coordinate())
        to.reset();
    return to == from ? std::nullopt : std::optional(MovementChange{from, to});
}

LevelDefinition::Extents LevelDefinition::GetPositionalMovementExtents(const TileObject& object) const {
    const LinkedGroundGroup* group = GetLinkedGroundGroup(object.id);
    if (!group)
        return {{}, gridSize};

    Coordinate largest;
    Coordinate smallest = gridSize;
    for (const std::string& id : group->groundObjectIds) {
        // Members without an object on a tile don't limit the group.
        if (const TileObjectPtr member = TileObjectWithId(id, false)) {
            const Coordinate cell = member->startCoordinate;
            largest = {std::max(largest.x, cell.x), std::max(largest.y, cell.y)};
            smallest = {std::min(smallest.x, cell.x), std::min(smallest.y, cell.y)};
        }
    }
    // For grounds at (2, 3) and (5, 4) in a grid of 10 by 10, the first may move from (0, 0) up
    // to, but not including, (7, 9). At x = 6, the second reaches x = 9, the last column.
    const Coordinate start = object.startCoordinate;
    return {start - smallest, gridSize + start - largest};
}

} // namespace warren
