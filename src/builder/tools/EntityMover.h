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

// Carries one object. It hangs at the pointer until it is put down; outside the level it is thrown away.
class EntityMover {
public:
    explicit EntityMover(BuilderManager& manager) : _manager(manager) {}

    Event<const TileObject&> onNewEntityPlaced;
    Event<> onThrownAway; // something that stood in the level
    Event<> onRefused;    // where it may not stand

    // Null when there is none. It says on which cell it would stand.
    const TileObjectPtr& Held() const { return _held; }
    // Not taken from the level.
    bool IsNew() const { return _held && !_source; }
    // The hole to which one that was just placed leads.
    bool IsPartner() const { return IsNew() && _gesture; }

    // In place of what was held: that goes back to where it came from.
    void TakeNew(std::string_view entityName);
    void PickUp(const TileObject& object, const BuilderPointer& pointer);
    // The object stays. False when there may be no other one like it.
    bool TakeCopy(const TileObject& object, const BuilderPointer& pointer);

    void Carry(const BuilderPointer& pointer);
    void PutDown(const BuilderPointer& pointer);
    // It stays there, and a copy is carried on, if there may be another one.
    void PutDownCopy(const BuilderPointer& pointer);
    bool CanRotate() const;
    void Rotate(Direction direction);

    // What was taken up is erased.
    void ThrowAway();
    // What was taken up goes back to its place; something new is gone.
    void Cancel();
    // Something new stays in the hand.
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
    TileObjectPtr _source;                           // as it stood in the level; null for a new one
    std::optional<PositionalMovement> _wayOfBlock;   // that a piece of moving ground belongs to
    std::optional<BuilderManager::Gesture> _gesture; // while something is taken up, or half a pair is placed
    std::optional<BuilderPointer> _pointer;          // none while no finger is there
};

} // namespace warren
