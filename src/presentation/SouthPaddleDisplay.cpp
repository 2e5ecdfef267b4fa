#include "presentation/SouthPaddleDisplay.h"

#include "engine/SceneObject.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelSorting.h"

namespace warren {

void SouthPaddleDisplay::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

// The last part of the figure is the paddle. Only the rig that faces south has it as a separate part.
void SouthPaddleDisplay::OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) {
    parts.back().order = SortingOrderForY(_figure->GetBonePosition("paddle").y) + 1;
}

} // namespace warren
