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

// The content of one level: what is stored of it, what follows from that, and the edits that keep both true.
//
// There is at most one tile for a cell. Look-ups go through an index; where several objects could be the answer, the
// first one in the order of the tiles is.
class LevelDefinition final : public IEntityTracker, LevelContent {
public:
    static constexpr int32_t CurrentVersion = 2;

    // More than any level that a builder or a lobby has ever used.
    static constexpr int32_t MaxGridSide = 128;
    static constexpr size_t MaxObjects = 20'000;

    explicit LevelDefinition(Coordinate size = {}, Theme levelTheme = Theme::Forest);
    explicit LevelDefinition(LevelContent content);

    // Reads what a stranger may have written. Content that can be played comes back, with a warning for whatever had to
    // be mended; for the rest there is one clear message. The grid size is that of the level record.
    static Result<std::unique_ptr<LevelDefinition>> FromJson(std::string_view json, Coordinate gridSize);
    std::string ToJson() const;
    std::unique_ptr<LevelDefinition> Clone() const;

    // Tells whether the content has changed, and is stored with levels. The order of the tiles counts.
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

    // An object and what it lies in, which is null for an object that stands on its tile. Contained objects are made
    // anew by each call.
    struct FoundObject {
        TileObjectPtr object;
        TileObjectPtr container;

        explicit operator bool() const { return object != nullptr; }
    };

    std::vector<FoundObject> TileObjects(bool includeContainedObjects) const;
    // Contained ones included, but none that the catalogue does not know: those never come to life.
    OrderedMap<int32_t> ObjectCountByName() const;

    const std::shared_ptr<Tile>& TileAtCoordinate(Coordinate coordinate) const override {
        return _index.TileAt(coordinate);
    }
    std::vector<std::shared_ptr<Tile>> TilesAtCoordinates(std::span<const Coordinate> coordinates) const;
    std::vector<std::string> TileObjectIds(Coordinate coordinate) const;

    // Null when there is none.
    TileObjectPtr TileObjectWithId(std::string_view id, bool includeContainedObjects) const;
    TileObjectPtr ContainedTileObjectWithId(std::string_view id) const;
    FoundObject TileObjectWithName(std::string_view name) const;

    std::vector<TileObjectPtr> TileObjectsWithIds(std::span<const std::string> ids) const;
    std::vector<FoundObject> TileObjectsWithName(std::string_view name) const;
    std::vector<FoundObject> TileObjectsWithObstacleType(ObstacleType type) const;

    // -- Edits

    // Takes the place of the tile that is on its cell.
    void Insert(const std::shared_ptr<Tile>& tile);
    void Insert(const TileObjectPtr& object);
    void Remove(const Tile& tile);
    // With its last object the tile goes too.
    void Remove(const TileObject& object);
    void SortTiles();

    void SetId(const TileObjectPtr& object, std::string id);
    void SetLinkedObjectIds(const TileObjectPtr& object, std::vector<std::string> ids);
    void SetContainedObject(const TileObjectPtr& object, std::optional<ContainedTileObject> contained);

    // Turns the content counter-clockwise about a cell, by a multiple of 90 degrees, then mirrors it.
    void Rotate(Coordinate pivot, int degrees, bool mirrorX, bool mirrorY);

    // -- What follows from the tiles

    // Fills in what objects are, and finds gold and gems.
    void PopulateReferenceData();

    // To be called after edits, before one of these is asked for.
    void UpdateCachedData();
    Coordinate StartCoordinate() const { return _startCoordinate; }
    Coordinate EndCoordinate() const { return _endCoordinate; }
    const CoordinateBounds& Bounds() const { return _bounds; }
    const std::vector<std::string>& EmptyGroundIds() const { return _emptyGroundIds; } // nothing stands on them

    // Sorted, contained ones included. What a player has found is stored as places in these lists.
    const std::vector<std::string>& GoldObjectIds() const { return _goldObjectIds; }
    const std::vector<std::string>& GemObjectIds() const { return _gemObjectIds; }

    bool IsCoordinateWithinGrid(Coordinate coordinate) const;
    Coordinate ClampCoordinateInGrid(Coordinate coordinate) const;

    // -- Links

    // Of a ground the others in its group, of anything else what it is linked to.
    std::vector<std::string> LinkedTileObjectIds(const TileObject& object) const;
    bool AreGroundsLinked(const TileObject& ground, const TileObject& other) const override;
    bool HasLinkedObjects(const TileObject& object) const { return !LinkedTileObjectIds(object).empty(); }

    // What drives the object, or null.
    TileObjectPtr GetLinkedSwitch(std::string_view linkedObjectId) const;
    OrderedMap<std::vector<std::string>> GetLinkedObjectIdsBySwitchId() const;

    std::vector<TileObjectPtr> GetUnlinkedHoleObjects() const;
    // -1 for a hole without a partner.
    int GetHolePairIndex(std::string_view holeObjectId) const;
    // What the links of the holes say. The partner need not agree, nor exist.
    std::vector<IdPair> GetLinkedHoleIdPairs() const;
    // After links have changed; pairs keep their places where they can, and with them their colours.
    void UpdateLinkedHoleIdPairs();

    // Null for a ground in no group.
    const LinkedGroundGroup* GetLinkedGroundGroup(std::string_view groundObjectId) const;
    // Empty for an unknown group.
    std::vector<std::string> LinkedGroundIdsForGroupId(std::string_view groupId) const;

    // Ids and movements may be those of a group that the edit dissolves.
    //
    // Joins the grounds, and the groups they are in, with the master ground and its group. Gives the id of the group.
    std::string LinkGroundIds(std::span<const std::string> groundIds, const std::string& masterGroundId,
                              std::optional<PositionalMovement> movement, Random& random);
    // A group needs two grounds and a movement; less than that dissolves it, and a single ground moves on its own.
    void UpdateLinkedGroundGroup(const std::string& groupId, std::span<const std::string> groundIds,
                                 std::optional<PositionalMovement> movement);
    void UnlinkGroundIds(std::span<const std::string> groundIds);
    // Without a movement the group dissolves.
    void SetGroupPositionalMovement(std::string_view groupId, std::optional<PositionalMovement> movement);

    // As it is: the objects are expected to agree.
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

    // How the movement that drives the object has to change for its end to lie within the grid; none when it does.
    std::optional<MovementChange> AdjustPositionalMovement(const TileObject& object) const;

    // The cells to which the object may go so that its whole group stays within the grid; max lies just outside.
    struct Extents {
        Coordinate min;
        Coordinate max;
    };
    Extents GetPositionalMovementExtents(const TileObject& object) const;

private:
    // Completes what was read by the rules that stored levels rely on.
    static std::unique_ptr<LevelDefinition> FromContent(LevelContent content);

    // Of several objects the one that comes first in the tiles.
    TileObjectPtr First(std::vector<TileObjectPtr> objects) const;
    void RaiseLinkUpdated(std::string_view objectId);
    // After every change of who is in which group.
    void IndexGroups();
    // What drove any of these grounds drives the block that some of them are.
    void GatherLinks(std::span<const std::string> formerIds, std::span<const std::string> blockIds);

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
