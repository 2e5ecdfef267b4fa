/*
 * Erases tiles cell by cell within one gesture, which is open only while _stroke has a value.
 * BeginStroke() opens it, EraseTo() applies one operation per cell, and EndStroke() commits them
 * together; Cancel() drops the gesture without a commit. A left click runs the same sequence for a
 * single cell.
 */
#include "builder/tools/EraseTool.h"

#include "builder/tools/BuilderMarks.h"
#include "builder/tools/Stroke.h"

namespace warren {

void EraseTool::Press(const BuilderPointer& pointer) {
    if (pointer.isOverInterface)
        onLeave.Raise();
}

void EraseTool::BeginDrag(const BuilderPointer& pointer) {
    BeginStroke(pointer.cell);
}

void EraseTool::Drag(const BuilderPointer& pointer) {
    _hovered = pointer.cell;
    // The pointer can skip cells between two calls, so this erases the cells on the way, too.
    while (_stroke && _lastCell != pointer.cell)
        EraseTo(NextCellOfStroke(_lastCell, pointer.cell));
}

void EraseTool::Release(const BuilderPointer& pointer) {
    EndStroke();
    if (pointer.isTouch)
        _hovered.reset();
}

void EraseTool::Click(const BuilderPointer& pointer) {
    if (pointer.button == BuilderPointer::Button::Right)
        return onLeave.Raise();
    if (pointer.button != BuilderPointer::Button::Left)
        return;
    BeginStroke(pointer.cell);
    EndStroke();
}

void EraseTool::Hover(const BuilderPointer& pointer) {
    _hovered.reset();
    if (!pointer.isOverInterface)
        _hovered = pointer.cell;
}

void EraseTool::Cancel() {
    _stroke.reset();
    _hovered.reset();
}

void EraseTool::BeginStroke(Coordinate cell) {
    _stroke.emplace(_manager.Begin());
    // Created before the first cell is erased, so that it's given the definition as it was before
    // the stroke.
    _erasingHoles.emplace(_manager.Definition());
    EraseTo(cell);
}

void EraseTool::EraseTo(Coordinate cell) {
    _lastCell = cell;
    EraseTilesOperation erasing({cell});
    _stroke->Apply(erasing);
}

void EraseTool::EndStroke() {
    if (!_stroke)
        return;
    _stroke->Apply(*_erasingHoles);
    _stroke->Commit("Erase tiles");
    _stroke.reset();
}

void EraseTool::Draw(BuilderMarks& marks) const {
    if (_hovered && _manager.Definition().IsCoordinateWithinGrid(*_hovered))
        marks.cells.push_back({*_hovered, false});
}

} // namespace warren
