#pragma once

#include "builder/BuilderManager.h"
#include "builder/tools/BuilderTool.h"
#include "core/Direction.h"
#include "engine/Event.h"
#include "level/TileObject.h"

#include <optional>
#include <string>
#include <string_view>

namespace warren {

// Holds one object at the pointer until the player puts it down. Putting it down outside the level deletes it.
class EntityMover {
public:
    explicit EntityMover(BuilderManager& manager) : _manager(manager) {}

    Event<const TileObject&> onNewEntityPlaced;
    Event<> onThrownAway; // raised after an object of the level was deleted, not for a new one
    Event<> onRefused;    // raised if the object can't be placed where the player puts it down

    // Null if nothing is held. `startCoordinate` is the cell below the pointer.
    const TileObjectPtr& Held() const { return _held; }
    // Whether the held object doesn't come from the level.
    bool IsNew() const { return _held && !_source; }
    // Whether the held object is the second hole of a pair, after the first was placed.
    bool IsPartner() const { return IsNew() && _gesture; }

    // Holds a new object of this kind, unless the level can't have another one. Calls Cancel() first.
    void TakeNew(std::string_view entityName);
    void PickUp(const TileObject& object, const BuilderPointer& pointer);
    // Holds a copy of the object. Returns false if the level can't have another one.
    bool TakeCopy(const TileObject& object, const BuilderPointer& pointer);

    void Carry(const BuilderPointer& pointer);
    void PutDown(const BuilderPointer& pointer);
    // Places the object and holds a copy of it, if the level can have another one.
    void PutDownCopy(const BuilderPointer& pointer);
    bool CanRotate() const;
    void Rotate(Direction direction);

    // Deletes the held object, also from the level if it was picked up there.
    void ThrowAway();
    // Stops holding: an object from the level goes back to its cell, and a new object is deleted.
    void Cancel();
    // Puts an object from the level back in its cell. A new object stays in hand.
    void PutBack();

    void LiftFinger(const BuilderPointer& pointer);
    bool IsCarriedByOtherFinger(const BuilderPointer& pointer) const;
    void Draw(BuilderMarks& marks) const;

private:
    bool IsOverLevel(const BuilderPointer& pointer) const;
    bool MayStandAt(Coordinate cell) const;
    bool MayRepeat(const TileObject& object) const;
    void HoldCopy(const TileObject& object);
    void DropExcessContents();
    void Place(const BuilderPointer& pointer);
    void PlaceHole(bool bringsPartner);

    BuilderManager& _manager;
    TileObjectPtr _held;
    TileObjectPtr _source;                           // the held object as it was in the level; null for a new one
    std::optional<PositionalMovement> _wayOfBlock;   // path of the moving block to which the held object belongs
    std::optional<BuilderManager::Gesture> _gesture; // open while an object is moved, or a pair lacks its second hole
    std::optional<BuilderPointer> _pointer;          // empty while no finger touches the screen
};

} // namespace warren
