/*
 * Collects the objects that a tile must lose before a new object fits on it. A TileClearing
 * answers one such question: Find() runs up to four rules over the tile, and they all add to the
 * same list. Which rules run depends on the type and layer of the new object and on whether it
 * needs ground. The tile itself isn't changed; the caller gets pointers to its objects.
 */
#include "builder/ObjectsInTheWay.h"

#include "builder/EditedLevel.h"
#include "builder/EntityPlacer.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

class TileClearing {
public:
    TileClearing(const EditedLevel& level, const Tile& tile, const TileObject& object)
        : _level(level), _tile(tile), _object(object) {}

    // The order of the rules is the order of erasing, so moving a step changes the result. The
    // list is moved out at the end, so call this only once per instance.
    std::vector<TileObjectPtr> Find(bool needsGround) {
        if (_object.IsGround())
            AddWhatNewGroundCantBear();
        AddWhatHasItsPlace();
        if (needsGround)
            AddWhatIsFirmBelow();
        if (_object.layer == TileLayer::Bottom && !IsIce(_object))
            AddWhatIsFirmAbove();
        return std::move(_found);
    }

private:
    template<class T> bool Has(const TileObject& object) const {
        return _level.templates.GetDefaultEntityComponent<T>(object.name) != nullptr;
    }
    bool IsGrounded(const TileObject& object) const { return EntityPlacer::IsGrounded(_level, object.name); }
    bool IsGround(const TileObject& object) const { return EntityPlacer::IsGround(_level, _tile, object); }

    // Whether the object is immovable. A ground has room for only one immovable object, not counting ice.
    bool IsFirm(const TileObject& object) const {
        return object.layer != TileLayer::Top && !Has<MovementComponent>(object);
    }
    static bool IsIce(const TileObject& object) { return object.IsObstacleType(ObstacleType::GroundIce); }

    void Add(const TileObjectPtr& other) {
        // Several rules can find the same object. It keeps the place of its first find, and an
        // empty layer adds nothing.
        if (other && std::ranges::find(_found, other) == _found.end())
            _found.push_back(other);
    }

    // Adds what the new ground can't bear: on breakable ground, everything except rabbits and items. Also adds a
    // floating object that served as ground, because the new ground replaces it.
    void AddWhatNewGroundCantBear() {
        for (const TileObjectPtr& other : _tile.objects) {
            if (Has<DestroyComponent>(_object) && IsGrounded(*other) && !EntityPlacer::StandsOnAnyGround(*other))
                Add(other);
        }
        const TileObjectPtr& middle = _tile.ObjectInLayer(TileLayer::Middle);
        if (middle && IsGround(*middle))
            Add(middle);
    }

    void AddWhatHasItsPlace() {
        const TileObjectPtr& inLayer = _tile.ObjectInLayer(_object.layer);
        // An item can share its layer with a floating object that serves as ground, so that object
        // stays.
        if (inLayer && !(_object.IsItem() && IsGround(*inLayer)))
            Add(inLayer);
        // The item on the tile gives way to a new item or Middle object, whichever layer it is in.
        // If the layer check has already found it, Add() skips it.
        if (_object.IsItem() || _object.layer == TileLayer::Middle)
            Add(_tile.ObjectForType(TileObjectType::Item));
    }

    void AddWhatIsFirmBelow() {
        const TileObjectPtr& bottom = _tile.ObjectInLayer(TileLayer::Bottom);
        // A movable object or one in the Top layer leaves the bottom alone. Ice stays in any case.
        if (bottom && !IsIce(*bottom) && IsFirm(_object))
            Add(bottom);
    }

    void AddWhatIsFirmAbove() {
        for (const TileObjectPtr& other : _tile.objects) {
            // Immovable objects that need no ground stay.
            if (IsFirm(*other) && IsGrounded(*other))
                Add(other);
        }
    }

    const EditedLevel& _level;
    const Tile& _tile;
    const TileObject& _object;
    std::vector<TileObjectPtr> _found;
};

} // namespace

std::vector<TileObjectPtr> FindObjectsInTheWay(const EditedLevel& level, const Tile& tile, const TileObject& object,
                                               bool needsGround) {
    return TileClearing(level, tile, object).Find(needsGround);
}

} // namespace warren
