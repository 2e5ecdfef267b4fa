#pragma once

#include "builder/editors/ObjectEditor.h"
#include "builder/tools/BuilderTool.h"

#include <cstdint>
#include <optional>

namespace warren {

// Sets the path along which an object moves, in its row or column. A drag or a click sets the end of the path. A click
// on the end opens the choice of speed, and one on the object's own cell removes the path.
class PositionalMovementEditor final : public BuilderTool, public ObjectEditor {
public:
    using ObjectEditor::ObjectEditor;

    bool IsEditing() const { return _isEditing && Object(); }
    void EndEditing() { _isEditing = false; }

    // The end of the path, or the cell under the pointer during a drag. An object that doesn't move has none.
    struct End {
        Coordinate cell;
        int32_t speed = 1;
    };
    std::optional<End> GetEnd() const;

    bool IsEditingSpeed() const { return _isEditingSpeed; }
    void ChooseSpeed(int32_t speed);

    bool WantsDrag(const BuilderPointer& pointer) const override { return IsAllowed(pointer.cell); }
    void BeginDrag(const BuilderPointer& pointer) override { Drag(pointer); }
    void Drag(const BuilderPointer& pointer) override;
    void EndDrag(const BuilderPointer& pointer) override;
    void Click(const BuilderPointer& pointer) override;
    bool IsCarrying() const override { return _draggedEnd.has_value(); }
    void Cancel() override { _draggedEnd.reset(); }
    void Draw(BuilderMarks& marks) const override;

private:
    bool IsAllowed(Coordinate cell) const;
    const PositionalMovement* Movement() const;
    void UpdatePositionalMovement(Coordinate cell);
    void SetMovement(std::optional<PositionalMovement> movement);

    bool _isEditing = true;
    bool _isEditingSpeed = false;
    std::optional<Coordinate> _draggedEnd;
};

} // namespace warren
