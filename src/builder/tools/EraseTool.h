#pragma once

#include "builder/BuilderManager.h"
#include "builder/operations/TileOperations.h"
#include "builder/tools/BuilderTool.h"

#include <optional>

namespace warren {

// Takes away whatever stands on the cells over which it is drawn. Each stroke is one step.
class EraseTool final : public BuilderTool {
public:
    explicit EraseTool(BuilderManager& manager) : _manager(manager) {}

    Event<> onLeave; // the player wants another tool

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
    std::optional<EraseUnlinkedHolesOperation> _erasingHoles; // at its end
    Coordinate _lastCell;
    std::optional<Coordinate> _hovered;
};

} // namespace warren
