#pragma once

#include "builder/tools/BuilderTool.h"
#include "builder/tools/EntityMover.h"
#include "builder/tools/LandBrush.h"
#include "builder/tools/TileStretcher.h"
#include "builder/tools/TilesMover.h"

#include <optional>
#include <string>
#include <string_view>

namespace warren {

// What one builds with most of the time: it brings new objects into the level, and takes up what stands there to put it
// elsewhere. What land is made of stays in the hand, as a brush; whole tiles are moved as a rectangle.
class MoveAndEditTool final : public BuilderTool {
public:
    explicit MoveAndEditTool(BuilderManager& manager)
        : onNewEntityPlaced(_mover.onNewEntityPlaced), onThrownAway(_mover.onThrownAway), onRefused(_mover.onRefused),
          onHoleLost(_tiles.onHoleLost), _manager(manager), _mover(manager), _brush(manager, _mover.onNewEntityPlaced),
          _tiles(manager) {}

    Event<const TileObject&>& onNewEntityPlaced;
    Event<>& onThrownAway;        // something that stood in the level
    Event<>& onRefused;           // what may not stand where it was put down
    Event<>& onHoleLost;          // whose partner isn't among the tiles that were moved or copied
    Event<Coordinate> onEditTile; // the player asks what can be set there

    // As long as he sees that, a click of the mouse in the level only ends it.
    bool isEditingTile = false;
    Event<> onLeaveTile;

    // A new object, in place of what was in the hand.
    void TakeNew(std::string_view entityName);
    bool IsMoving() const { return _mover.Held() != nullptr; }
    bool IsBrush() const;
    bool CanPlaceSeveral() const;
    // Where it is held, land would lie over it: a river runs on the water.
    bool IsUnderLand() const;
    bool HoldsPartner() const { return _mover.IsPartner(); }
    bool IsMovingFromEnvironment() const { return IsMoving() && !_mover.IsNew(); }
    bool HasSelectedTiles() const { return _tiles.IsEditing(); }
    std::string_view NameInHand() const { return IsMoving() ? std::string_view(_mover.Held()->name) : ""; }

    // For what is dragged into the level from elsewhere.
    void Carry(const BuilderPointer& pointer) { _mover.Carry(pointer); }
    void PutDown(const BuilderPointer& pointer);
    void ThrowAway() { _mover.ThrowAway(); }
    // It stays in the hand.
    void LiftFinger(const BuilderPointer& pointer) { _mover.LiftFinger(pointer); }

    // What is under way ends, before something else changes the level: what was taken up goes back to its place, and
    // something new stays in the hand.
    void PutBack();

    bool CanRotate() const { return _mover.CanRotate(); }
    void Rotate(Direction direction) { _mover.Rotate(direction); }

    // Handles around an object, if it can be spread over other cells. Its copies stay when the handles go.
    void DisplayTileStretcher(const std::string& objectId);
    void RemoveTileStretcher();
    // To which the object has been spread.
    int RowsBelow() const { return _stretcher ? _stretcher->RowsBelow() : 0; }

    bool WantsDrag(const BuilderPointer& pointer) const override;
    void Press(const BuilderPointer& pointer) override;
    void BeginDrag(const BuilderPointer& pointer) override;
    void Drag(const BuilderPointer& pointer) override;
    void Release(const BuilderPointer& pointer) override;
    void Click(const BuilderPointer& pointer) override;
    void EndDrag(const BuilderPointer& pointer) override;
    void Hover(const BuilderPointer& pointer) override;
    Rest LongPress(const BuilderPointer& pointer) override;
    Rest LongPress(const BuilderPointer& first, const BuilderPointer& second) override;
    bool IsCarrying() const override;
    void Cancel() override;
    void Draw(BuilderMarks& marks) const override;

private:
    TileObjectPtr TopObjectAt(const BuilderPointer& pointer) const;
    bool PickUp(const BuilderPointer& pointer);
    void Erase(const BuilderPointer& pointer);
    void ClickLeft(const BuilderPointer& pointer);
    void CancelGestures(); // but for what is in the hand

    BuilderManager& _manager;
    EntityMover _mover;
    LandBrush _brush;
    TilesMover _tiles;
    std::optional<TileStretcher> _stretcher;
    bool _hasPainted = false; // since the press
};

} // namespace warren
