/*
 * Lets the player pull the corners of a rectangle around an object and fills its other cells with
 * copies. Grab() picks a corner and Drag() rounds its place to whole cells in `_extent`. When
 * these change, Stretch() takes back the former copies and applies a new StretchOperation within
 * the same open gesture. Commit() records that gesture and resets the extent, so that the next
 * stretch starts from the single object again.
 */
#include "builder/tools/TileStretcher.h"

#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/tools/BuilderMarks.h"
#include "core/VectorExtensions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace warren {

namespace {

// Places a copy of an object on each of the cells where that is possible.
class StretchOperation final : public BuilderOperation {
public:
    StretchOperation(const TileObject& model, std::vector<Coordinate> cells, std::optional<PositionalMovement> movement,
                     int32_t seed, int contentsLeft)
        : _model(model.Clone()), _cells(std::move(cells)), _movement(movement), _seed(seed),
          _contentsLeft(contentsLeft) {}

    std::string Description() const override { return "Stretch: " + _model->ToString(); }

    void Apply(EditedLevel& level) override {
        const std::shared_ptr<Tile> tile = level.definition.TileAtCoordinate(_model->startCoordinate);
        // Describes the cell of the original, which must still have its tile in the level. The
        // copies are placed in the same manner, whatever ground their own cells have.
        _floats = !tile->GroundObject();
        _isGround = EntityPlacer::IsGround(level, *tile, *_model);
        std::vector<std::string> copyIds;
        for (const Coordinate cell : _cells) {
            // The copy on a cell always gets the same ids, so that existing entities aren't recreated while the player
            // drags.
            Random random(_seed + cell.x + cell.y * LevelDefinition::MaxGridSide);
            EditedLevel levelAtCell{.definition = level.definition,
                                    .templates = level.templates,
                                    .random = random,
                                    .isKingdomLevel = level.isKingdomLevel,
                                    .gateIds = level.gateIds,
                                    .requiredEntityNames = level.requiredEntityNames};
            if (const auto id = PlaceCopy(levelAtCell, cell))
                copyIds.push_back(*id);
        }
        // Linking needs all ids of the copies, so it comes after the loop. The grid check follows
        // it, because the group then includes the copies.
        if (!_movement || copyIds.empty())
            return;
        Random random(_seed);
        level.definition.LinkGroundIds(copyIds, _model->id, _movement, random);
        MovementOperations::KeepGroupWithinGrid(level, _model->id);
    }

private:
    std::optional<std::string> PlaceCopy(EditedLevel& level, Coordinate cell) {
        const TileObjectPtr copy = _model->Clone();
        copy->id = EntityPlacer::FreeId(level);
        copy->startCoordinate = cell;
        // Checked before the contents are counted, so a refused cell doesn't use up any. With 2
        // contents left, the first two copies that can be placed keep theirs and later ones are
        // empty.
        if (!KindRules::IsValidPlacement(level, *copy, cell))
            return {};
        if (copy->containedObject && _contentsLeft-- <= 0)
            copy->containedObject.reset();
        // The movement is passed to LinkGroundIds() for the whole block instead of being kept by
        // each copy.
        if (_movement)
            copy->positionalMovement.reset();
        const std::shared_ptr<Tile>& tile = level.definition.TileAtCoordinate(cell);
        // If the original serves as ground without land on its cell, land on the target cell is
        // erased first, so that the copy takes its place there.
        if (const TileObjectPtr land = tile ? tile->GroundObject() : nullptr; land && _floats && _isGround)
            EraseOperation(*land).Apply(level);
        PlaceOperation(*copy, _floats).Apply(level);
        return copy->id;
    }

    TileObjectPtr _model;
    std::vector<Coordinate> _cells;
    std::optional<PositionalMovement> _movement;
    int32_t _seed;
    int _contentsLeft;
    bool _floats = false;
    bool _isGround = false;
};

} // namespace

bool TileStretcher::CanStretch(const BuilderManager& manager, const TileObject& object) {
    constexpr std::array Unstretchable = {ObstacleType::Hole, ObstacleType::PortalGround, ObstacleType::PortalWall};
    // The largest int means that the kind has no limit. Kinds with a limit can't be stretched,
    // however many placements are left.
    return object.type != TileObjectType::Special &&
           manager.PlacementsLeft(object.name) == std::numeric_limits<int>::max() &&
           std::ranges::none_of(Unstretchable, [&](ObstacleType type) { return object.IsObstacleType(type); });
}

// Half the range is left free because the cell's offset is added to the seed later, which could
// otherwise overflow.
TileStretcher::TileStretcher(BuilderManager& manager, const std::string& objectId)
    : ObjectEditor(manager, objectId), _seed(Edited().random.Next(std::numeric_limits<int32_t>::max() / 2)) {}

// -- Handles

Rect TileStretcher::Area() const {
    // `_extent.max` is the last covered cell, so 1 is added to reach its far edge. An object at
    // (3, 2) with an empty extent gives an area of 1 by 1 from (3, 2) to (4, 3).
    const Vector2 min = (Object()->startCoordinate + _extent.min).ToVector2();
    const Vector2 max = (Object()->startCoordinate + _extent.max + Coordinate(1, 1)).ToVector2();
    Rect area{min.x, min.y, max.x - min.x, max.y - min.y};
    if (!_grabbed)
        return area;
    // While a handle is dragged, its two sides follow the exact place instead of the rounded
    // cells. If the left side of an area from 3 to 4 is dragged to 1.4, the start becomes 1.4 and
    // the length 2.6.
    const auto drag = [](int32_t side, float place, float& start, float& length) {
        const float end = start + length;
        start = side < 0 ? place : start;
        length = side < 0 ? end - place : place - start;
    };
    drag(_grabbed->corner.x, _grabbed->place.x, area.x, area.width);
    drag(_grabbed->corner.y, _grabbed->place.y, area.y, area.height);
    return area;
}

std::vector<TileStretcher::Handle> TileStretcher::Handles() const {
    const Rect area = Area();
    return {{{-1, -1}, {}, {area.x, area.y}},
            {{1, -1}, {}, {area.XMax(), area.y}},
            {{1, 1}, {}, {area.XMax(), area.YMax()}},
            {{-1, 1}, {}, {area.x, area.YMax()}}};
}

std::optional<TileStretcher::Handle> TileStretcher::FindHandle(const BuilderPointer& pointer) const {
    const float reach = pointer.isTouch ? 0.5f : 0.3f;
    // The check for an open editor must precede Handles(), because Area() uses the object without
    // checking it.
    if (!IsOpen() || pointer.isOverInterface)
        return {};
    for (const Handle& handle : Handles()) {
        // The handles of a single cell are 1 apart, so even the reach of a finger, 0.5, overlaps
        // just at the midpoint. The first handle in the list wins there.
        if (VectorExtensions::DistanceTo(handle.place, pointer.world) <= reach)
            return handle;
    }
    return {};
}

void TileStretcher::Grab(const BuilderPointer& pointer) {
    _extentBefore = _extent;
    _grabbed = FindHandle(pointer);
    // Keeps the handle from jumping to the pointer. If a handle at x = 4 is grabbed at 3.8, `way`
    // is 0.2, and moving the pointer to 5.8 puts the handle at 6.
    if (_grabbed)
        _grabbed->way = _grabbed->place - pointer.world;
}

void TileStretcher::CancelDrag() {
    if (!_grabbed)
        return;
    _grabbed.reset();
    // Restores the extent and compares the replaced one with it, so the copies are rebuilt only if
    // the drag had changed the covered cells.
    if (std::exchange(_extent, _extentBefore) != _extentBefore)
        Stretch();
}

// Moves the grabbed handle. The area always contains the cell of the original object.
void TileStretcher::Drag(const BuilderPointer& pointer) {
    const TileObjectPtr object = Object();
    if (!_grabbed || !object)
        return;
    // Limits the side to the grid and to the near edge of the object's cell. With the object in
    // column 3 of 10, a right side at 5.6 rounds to 6, so max is 6 - 3 - 1 = 2 and columns 3 to 5
    // are covered. A left side at 1.4 rounds to 1, so min is -2. The result isn't rounded, which
    // lets the handle move smoothly.
    const auto drag = [](int32_t side, float place, int32_t own, int32_t size, int32_t& min, int32_t& max) {
        const auto start = static_cast<float>(own);
        place = side < 0 ? std::clamp(place, 0.f, start) : std::clamp(place, start + 1, static_cast<float>(size));
        const auto edge = static_cast<int32_t>(std::lround(place));
        (side < 0 ? min : max) = side < 0 ? edge - own : edge - own - 1;
        return place;
    };
    const Coordinate cell = object->startCoordinate;
    const Coordinate size = Definition().gridSize;
    const Vector2 place = pointer.world + _grabbed->way;
    const Extent before = _extent;
    _grabbed->place = {drag(_grabbed->corner.x, place.x, cell.x, size.x, _extent.min.x, _extent.max.x),
                       drag(_grabbed->corner.y, place.y, cell.y, size.y, _extent.min.y, _extent.max.y)};
    if (_extent != before)
        Stretch();
}

// -- Copies

std::vector<Coordinate> TileStretcher::CoveredCells() const {
    std::vector<Coordinate> cells;
    for (int32_t y = _extent.min.y; y <= _extent.max.y; ++y) {
        for (int32_t x = _extent.min.x; x <= _extent.max.x; ++x) {
            if (x != 0 || y != 0)
                cells.push_back(Object()->startCoordinate + Coordinate(x, y));
        }
    }
    return cells;
}

void TileStretcher::Stretch() {
    if (!Object())
        return;
    if (!_gesture || !_gesture->IsOpen()) {
        _gesture.emplace(Manager().Begin());
        _gesture->repeat = [this] { Stretch(); };
    }
    _gesture->Restart(); // removes the copies made for the handle's previous position
    // Everything below is read after Restart(), since the former copies would otherwise still
    // count against the limit of the contents.
    const TileObjectPtr object = Object();
    std::optional<PositionalMovement> movement; // path of the block of ground
    if (object->IsGround() && Definition().HasPositionalMovement(*object))
        movement = *Definition().GetPositionalMovement(*object);
    const int contentsLeft = object->containedObject ? Manager().PlacementsLeft(object->containedObject->name) : 0;
    StretchOperation stretching(*object, CoveredCells(), movement, _seed, contentsLeft);
    _gesture->Apply(stretching);
}

void TileStretcher::Commit() {
    const TileObjectPtr object = Object();
    // If the object no longer exists, nothing is recorded, but the state is reset all the same.
    if (_gesture && object)
        _gesture->Commit("Stretch: " + object->ToString());
    _gesture.reset();
    _grabbed.reset();
    _extent = {}; // the copies are now independent objects
}

void TileStretcher::Draw(BuilderMarks& marks) const {
    if (!IsOpen())
        return;
    marks.selections.push_back({.area = Area(), .isMoving = IsGrabbed(), .isFrame = true});
    // During a drag the grabbed handle stays marked, even if the pointer has left it.
    const std::optional<Handle>& pointedAt = _grabbed ? _grabbed : _pointedAt;
    for (const Handle& handle : Handles())
        marks.handles.push_back({handle.place, pointedAt && pointedAt->corner == handle.corner});
    // Copies are highlighted only when something else already is. The ids come from the covered
    // cells, so other objects there are highlighted too.
    if (marks.highlightedIds.empty())
        return;
    for (const Coordinate cell : CoveredCells()) {
        for (const std::string& id : Definition().TileObjectIds(cell))
            marks.highlightedIds.insert(id);
    }
}

} // namespace warren
