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

// The default tool. It places new objects, moves existing ones, paints land, and selects and moves rectangles of tiles.
class MoveAndEditTool final : public BuilderTool {
public:
    explicit MoveAndEditTool(BuilderManager& manager)
        : onNewEntityPlaced(_mover.onNewEntityPlaced), onThrownAway(_mover.onThrownAway), onRefused(_mover.onRefused),
          onHoleLost(_tiles.onHoleLost), _manager(manager), _mover(manager), _brush(manager, _mover.onNewEntityPlaced),
          _tiles(manager) {}

    Event<const TileObject&>& onNewEntityPlaced;
    Event<>& onThrownAway;        // raised after an object of the level was deleted, not for a new one
    Event<>& onRefused;           // raised if the object can't be placed where the player puts it down
    Event<>& onHoleLost;          // raised after holes were erased because a move or copy left them without a partner
    Event<Coordinate> onEditTile; // raised when the player wants to edit the objects on this tile

    // Set while the tile editor is open: a mouse click in the level then only closes it.
    bool isEditingTile = false;
    Event<> onLeaveTile;

    // Holds a new object instead of the current one.
    void TakeNew(std::string_view entityName);
    bool IsMoving() const { return _mover.Held() != nullptr; }
    bool IsBrush() const;
    bool CanPlaceSeveral() const;
    // Whether the player holds an object for the water, such as a river, over ground that would hide it.
    bool IsUnderLand() const;
    bool HoldsPartner() const { return _mover.IsPartner(); }
    bool IsMovingFromEnvironment() const { return IsMoving() && !_mover.IsNew(); }
    bool HasSelectedTiles() const { return _tiles.IsEditing(); }
    std::string_view NameInHand() const { return IsMoving() ? std::string_view(_mover.Held()->name) : ""; }

    // Called while the player drags an object from the toolbox into the level.
    void Carry(const BuilderPointer& pointer) { _mover.Carry(pointer); }
    void PutDown(const BuilderPointer& pointer);
    void ThrowAway() { _mover.ThrowAway(); }
    // Call when the finger leaves the screen. The object stays in hand.
    void LiftFinger(const BuilderPointer& pointer) { _mover.LiftFinger(pointer); }

    // Call before something else changes the level. Finishes the current action: an object from the level goes back to
    // its cell, and a new one stays in hand.
    void PutBack();

    bool CanRotate() const { return _mover.CanRotate(); }
    void Rotate(Direction direction) { _mover.Rotate(direction); }

    // Shows handles with which the player can stretch the object over several cells. The copies stay when
    // the handles are removed.
    void DisplayTileStretcher(const std::string& objectId);
    void RemoveTileStretcher();
    // How many rows below the object its copies reach.
    int RowsBelow() const { return _stretcher ? _stretcher->RowsBelow() : 0; }

    bool WantsDrag(const BuilderPointer& pointer) const override;
    void Press(const BuilderPointer& pointer) override;
    void BeginDrag(const BuilderPointer& pointer) override;
    void Drag(const BuilderPointer& pointer) override;
    void Release(const BuilderPointer& pointer) override;
    void Click(const BuilderPointer& pointer) override;
    void EndDrag(const BuilderPointer& pointer) override;
    void Hover(const BuilderPointer& pointer) override;
    LongPressResult LongPress(const BuilderPointer& pointer) override;
    LongPressResult LongPress(const BuilderPointer& first, const BuilderPointer& second) override;
    bool IsCarrying() const override;
    void Cancel() override;
    void Draw(BuilderMarks& marks) const override;

private:
    TileObjectPtr TopObjectAt(const BuilderPointer& pointer) const;
    bool PickUp(const BuilderPointer& pointer);
    void Erase(const BuilderPointer& pointer);
    void ClickLeft(const BuilderPointer& pointer);
    void CancelGestures(); // keeps what the player holds

    BuilderManager& _manager;
    EntityMover _mover;
    LandBrush _brush;
    TilesMover _tiles;
    std::optional<TileStretcher> _stretcher;
    bool _hasPainted = false; // whether land was painted since the last press
};

} // namespace warren
