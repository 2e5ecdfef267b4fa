#include "builder/tools/EraseTool.h"

#include "builder/operations/PlaceOperation.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/Stroke.h"

#include <ranges>

namespace warren {

namespace {

// With what is linked to nothing but that.
GroupedBuilderOperation EraseAll(const LevelDefinition& definition, const Tile& tile) {
    GroupedBuilderOperation::Operations operations;
    for (const TileObjectPtr& object : tile.objects | std::views::reverse) {
        operations.push_back(std::make_unique<EraseOperation>(*object));
        if (!object->IsObstacleType(ObstacleType::Hole))
            continue;
        for (const std::string& id : object->linkedObjectIds) {
            if (const TileObjectPtr partner = definition.TileObjectWithId(id, false))
                operations.push_back(std::make_unique<EraseOperation>(*partner));
        }
    }
    return GroupedBuilderOperation(std::move(operations));
}

} // namespace

void EraseTool::Press(const BuilderPointer& pointer) {
    if (pointer.isOverInterface)
        return onLeave.Raise();
    if (!pointer.isTouch && pointer.button == BuilderPointer::Button::Left)
        BeginStroke(pointer.cell);
}

void EraseTool::BeginDrag(const BuilderPointer& pointer) {
    if (!_stroke)
        BeginStroke(pointer.cell);
}

void EraseTool::Drag(const BuilderPointer& pointer) {
    _hovered = pointer.cell;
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
    if (!pointer.isTouch)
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
    EraseTo(cell);
}

void EraseTool::EraseTo(Coordinate cell) {
    _lastCell = cell;
    const std::shared_ptr<Tile> tile = _manager.Definition().TileAtCoordinate(cell);
    if (!tile)
        return;
    GroupedBuilderOperation erasing = EraseAll(_manager.Definition(), *tile);
    _stroke->Apply(erasing);
}

void EraseTool::EndStroke() {
    if (_stroke)
        _stroke->Commit("Erase tiles");
    _stroke.reset();
}

void EraseTool::Draw(BuilderMarks& marks) const {
    if (_hovered && _manager.Definition().IsCoordinateWithinGrid(*_hovered))
        marks.cells.push_back({*_hovered, false});
}

} // namespace warren
