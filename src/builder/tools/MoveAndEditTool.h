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

// What one builds with most of the time: it brings new objects into the level, and takes up what stands there to put it
// elsewhere.
//
// One object is in its hand at a time. It hangs at the pointer until it is put down, by a click or at the end of a
// drag; outside the level it is thrown away. What land is made of stays in the hand, as a brush: each stroke is one
// step.
class MoveAndEditTool final : public BuilderTool {
public:
    explicit MoveAndEditTool(BuilderManager& manager) : _manager(manager) {}

    Event<const TileObject&> onNewEntityPlaced;
    Event<> onThrownAway;         // something that stood in the level
    Event<Coordinate> onEditTile; // the player asks what can be set there

    // As long as he sees that, a click of the mouse in the level only ends it.
    bool isEditingTile = false;
    Event<> onLeaveTile;

    // A new object, in place of what was in the hand.
    void TakeNew(std::string_view entityName);
    bool IsMoving() const { return _held != nullptr; }
    std::string_view NameInHand() const { return _held ? std::string_view(_held->name) : std::string_view(); }

    // For what is dragged into the level from elsewhere.
    void Carry(const BuilderPointer& pointer);
    void PutDown(const BuilderPointer& pointer);

    // What was taken up goes back to its place; something new stays in the hand.
    void PutBack();

    bool CanRotate() const;
    void Rotate(Direction direction);

    bool WantsDrag(const BuilderPointer& pointer) const override;
    void Press(const BuilderPointer& pointer) override;
    void BeginDrag(const BuilderPointer& pointer) override;
    void Drag(const BuilderPointer& pointer) override;
    void Release(const BuilderPointer& pointer) override;
    void Click(const BuilderPointer& pointer) override;
    void EndDrag(const BuilderPointer& pointer) override;
    void Hover(const BuilderPointer& pointer) override;
    bool LongPress(const BuilderPointer& pointer) override;
    void Cancel() override;
    void Draw(BuilderMarks& marks) const override;

private:
    bool PickUp(const BuilderPointer& pointer);
    void Place(const BuilderPointer& pointer);
    void Erase(Coordinate cell);
    void PlaceHole(bool bringsPartner);
    void ThrowAway();

    bool IsBrush() const;
    void BeginStroke(Coordinate cell);
    void PaintTo(Coordinate cell);
    void Paint(Coordinate cell);
    void EndStroke();

    void LiftFinger(const BuilderPointer& pointer);
    TileObjectPtr TopObjectAt(Coordinate cell) const;
    std::string NewId() const;

    BuilderManager& _manager;
    TileObjectPtr _held;                             // on the cell over which it hangs
    TileObjectPtr _source;                           // as it stood in the level; null for a new one
    std::optional<BuilderManager::Gesture> _gesture; // while something is taken up, half a pair, or during a stroke
    std::optional<Coordinate> _lastPainted;          // in this stroke
    bool _hasPainted = false;                        // since the press
    std::optional<BuilderPointer> _pointer;          // none while no finger is there
};

} // namespace warren
