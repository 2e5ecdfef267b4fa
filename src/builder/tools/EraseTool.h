#pragma once

#include "builder/BuilderManager.h"
#include "builder/operations/TileOperations.h"
#include "builder/tools/BuilderTool.h"

#include <optional>

namespace warren {

// Erases everything on the cells over which the player drags. Each drag is one undo step.
class EraseTool final : public BuilderTool {
public:
    explicit EraseTool(BuilderManager& manager) : _manager(manager) {}

    Event<> onLeave; // raised when the player wants to stop erasing

    void Press(const BuilderPointer& pointer) override;
    void BeginDrag(const BuilderPointer& pointer) override;
    void Drag(const BuilderPointer& pointer) override;
    void Release(const BuilderPointer& pointer) override;
    void Click(const BuilderPointer& pointer) override;
    void Hover(const BuilderPointer& pointer) override;
    void Cancel() override;
    void Draw(BuilderMarks& marks) const override;

private:
    void BeginStroke(Coordinate cell);
    void EraseTo(Coordinate cell);
    void EndStroke();

    BuilderManager& _manager;
    std::optional<BuilderManager::Gesture> _stroke;
    std::optional<EraseUnlinkedHolesOperation> _erasingHoles; // applied when the drag ends
    Coordinate _lastCell;
    std::optional<Coordinate> _hovered;
};

} // namespace warren
