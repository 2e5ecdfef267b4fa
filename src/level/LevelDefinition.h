#pragma once

#include "engine/Event.h"
#include "engine/Result.h"
#include "engine/TextMap.h"
#include "level/IEntityTracker.h"
#include "level/LevelContent.h"
#include "level/LevelIndex.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Random;

// The content of one level, the data derived from it, and the functions that edit it.
//
// There is at most one tile per cell. If several objects match a look-up, it returns the first in
// the order of the tiles.
class LevelDefinition final : public IEntityTracker, LevelContent {
public:
    static constexpr int32_t CurrentVersion = 2;

    // Limits for untrusted levels. No existing level reaches them.
    static constexpr int32_t MaxGridSide = 128;
    static constexpr size_t MaxObjects = 20'000;

    explicit LevelDefinition(Coordinate size = {}, Theme levelTheme = Theme::Forest);
    explicit LevelDefinition(LevelContent content);

    // Reads untrusted content. Repairs small faults with a warning in the log, and fails if the level can't be played.
    // `gridSize` is that of the level record.
    static Result<std::unique_ptr<LevelDefinition>> FromJson(std::string_view json, Coordinate gridSize);
    std::string ToJson() const;
    std::unique_ptr<LevelDefinition> Clone() const;

    // Hash of the content, which tells whether the content has changed. Hashes are stored with levels, so the same
    // content must always have the same hash. Depends on the order of the tiles.
    int32_t GetHashCode() const;

    using LevelContent::gridSize;
    using LevelContent::sandSpriteNameCoordinates;
    using LevelContent::theme;
    using LevelContent::version;

    // Raised with an object when its group, the movement of its group or its link to another hole changes.
    Event<const TileObjectPtr&> onTileObjectLinkUpdated;

    const std::vector<std::shared_ptr<Tile>>& Tiles() const { return tiles; }
    const OrderedMap<LinkedGroundGroup>& LinkedGroundGroupById() const { return linkedGroundGroupById; }
    const std::vector<IdPair>& LinkedHoleIdPairs() const { return linkedHoleIdPairs; }

    // -- Objects

    // An object and its container, which is null if the object stands on its tile. Contained objects are
    // created anew by each call.
    struct FoundObject {
        TileObjectPtr object;
        TileObjectPtr container;

        explicit operator bool() const { return object != nullptr; }
    };

    std::vector<FoundObject> TileObjects(bool includeContainedObjects) const;
    // Includes contained objects. Leaves out objects that the catalogue doesn't know, because they get no entity.
    OrderedMap<int32_t> ObjectCountByName() const;

    const std::shared_ptr<Tile>& TileAtCoordinate(Coordinate coordinate) const override {
        return _index.TileAt(coordinate);
    }
    std::vector<std::shared_ptr<Tile>> TilesAtCoordinates(std::span<const Coordinate> coordinates) const;
    std::vector<std::string> TileObjectIds(Coordinate coordinate) const;

    // Null if there is none.
    TileObjectPtr TileObjectWithId(std::string_view id, bool includeContainedObjects) const;
    TileObjectPtr ContainedTileObjectWithId(std::string_view id) const;
    FoundObject TileObjectWithName(std::string_view name) const;

    std::vector<TileObjectPtr> TileObjectsWithIds(std::span<const std::string> ids) const;
    std::vector<FoundObject> TileObjectsWithName(std::string_view name) const;
    std::vector<FoundObject> TileObjectsWithObstacleType(ObstacleType type) const;

    // -- Edits

    // Replaces the tile on the same cell, if there is one.
    void Insert(const std::shared_ptr<Tile>& tile);
    void Insert(const TileObjectPtr& object);
    void Remove(const Tile& tile);
    // Also removes the object's tile if nothing else is on it.
    void Remove(const TileObject& object);
    void SortTiles();

    void SetId(const TileObjectPtr& object, std::string id);
    void SetLinkedObjectIds(const TileObjectPtr& object, std::vector<std::string> ids);
    void SetContainedObject(const TileObjectPtr& object, std::optional<ContainedTileObject> contained);

    // Rotates the content counter-clockwise around `pivot`, by a multiple of 90 degrees, then mirrors it.
    void Rotate(Coordinate pivot, int degrees, bool mirrorX, bool mirrorY);

    // -- Derived data

    // Fills in the kinds of all objects from the catalogue, and lists gold and gems.
    void PopulateReferenceData();

    // Updates the values below. Call it after edits, before you read them.
    void UpdateCachedData();
    Coordinate StartCoordinate() const { return _startCoordinate; }
    Coordinate EndCoordinate() const { return _endCoordinate; }
    const CoordinateBounds& Bounds() const { return _bounds; }
    const std::vector<std::string>& EmptyGroundIds() const { return _emptyGroundIds; } // ground with nothing on it

    // Sorted ids, including those of contained objects. Saved progress refers to positions in these lists.
    const std::vector<std::string>& GoldObjectIds() const { return _goldObjectIds; }
    const std::vector<std::string>& GemObjectIds() const { return _gemObjectIds; }

    bool IsCoordinateWithinGrid(Coordinate coordinate) const;
    Coordinate ClampCoordinateInGrid(Coordinate coordinate) const;

    // -- Links

    // For a ground, returns the other members of its group. For any other object, returns the objects that it is linked
    // to.
    std::vector<std::string> LinkedTileObjectIds(const TileObject& object) const;
    bool AreGroundsLinked(const TileObject& ground, const TileObject& other) const override;
    bool HasLinkedObjects(const TileObject& object) const { return !LinkedTileObjectIds(object).empty(); }

    // The switch that drives the object; null if there is none.
    TileObjectPtr GetLinkedSwitch(std::string_view linkedObjectId) const;
    OrderedMap<std::vector<std::string>> GetLinkedObjectIdsBySwitchId() const;

    std::vector<TileObjectPtr> GetUnlinkedHoleObjects() const;
    // Returns -1 if the hole has no partner.
    int GetHolePairIndex(std::string_view holeObjectId) const;
    // Derives the pairs from the links of the holes. A partner may be missing, or linked to another hole.
    std::vector<IdPair> GetLinkedHoleIdPairs() const;
    // Call this after links have changed. Pairs keep their position in the list if possible, and with it their colour.
    void UpdateLinkedHoleIdPairs();

    // Null if the ground is in no group.
    const LinkedGroundGroup* GetLinkedGroundGroup(std::string_view groundObjectId) const;
    // Empty if the group is unknown.
    std::vector<std::string> LinkedGroundIdsForGroupId(std::string_view groupId) const;

    // The arguments of the next three functions may refer to data of a group that the call deletes.

    // Joins these grounds, and all members of their groups, to the group of the master ground. Returns the group's id.
    std::string LinkGroundIds(std::span<const std::string> groundIds, const std::string& masterGroundId,
                              std::optional<PositionalMovement> movement, Random& random);
    // A group needs at least two grounds and a movement, or it is deleted. If only one ground is left, it keeps the
    // movement of the group.
    void UpdateLinkedGroundGroup(const std::string& groupId, std::span<const std::string> groundIds,
                                 std::optional<PositionalMovement> movement);
    void UnlinkGroundIds(std::span<const std::string> groundIds);
    // Deletes the group if the movement is missing or invalid.
    void SetGroupPositionalMovement(std::string_view groupId, std::optional<PositionalMovement> movement);

    // Sets groups and pairs without updating the objects, which must match already. The Restore functions
    // below update them, too.
    void SetLinkContext(LinkContext context);
    LinkContext GetLinkContext() const { return {linkedGroundGroupById, linkedHoleIdPairs}; }
    void RestoreLinkContext(const LinkContext& context);
    void RestoreLinkedGroundGroupById(const OrderedMap<LinkedGroundGroup>& groups);
    void RestoreLinkedHoleIdPairs(const std::vector<IdPair>& pairs);

    // -- Movements

    const PositionalMovement* GetPositionalMovement(const TileObject& object) const override;
    bool HasPositionalMovement(const TileObject& object) const override;

    struct MovementChange {
        PositionalMovement from;
        std::optional<PositionalMovement> to;
    };

    // How the object's movement must be shortened to end within the grid; empty if it already does.
    std::optional<MovementChange> AdjustPositionalMovement(const TileObject& object) const;

    // The cells to which the object may be moved so that its whole group stays within the grid. `max` is exclusive.
    struct Extents {
        Coordinate min;
        Coordinate max;
    };
    Extents GetPositionalMovementExtents(const TileObject& object) const;

private:
    // Turns stored content into a level: replaces an unknown theme, drops surplus objects from a layer, and
    // fills in derived data.
    static std::unique_ptr<LevelDefinition> FromContent(LevelContent content);

    // Returns the object that comes first in the order of the tiles; null if the list is empty.
    TileObjectPtr First(std::vector<TileObjectPtr> objects) const;
    void RaiseLinkUpdated(std::string_view objectId);
    // Call this after each change to the members of a group.
    void IndexGroups();
    // Ensures that a switch that was linked to grounds of `formerIds` is linked to exactly one ground of the block.
    void RedirectLinksToBlock(std::span<const std::string> formerIds, std::span<const std::string> blockIds);

    LevelIndex _index;
    TextMap<size_t> _groupIndexByGroundId;
    Coordinate _startCoordinate;
    Coordinate _endCoordinate;
    CoordinateBounds _bounds;
    std::vector<std::string> _emptyGroundIds;
    std::vector<std::string> _goldObjectIds;
    std::vector<std::string> _gemObjectIds;
};

} // namespace warren
