/*
 * Chooses in OnShow() whether to draw a saw at the rod's tip, which it does only for entities
 * without an environment, and keeps the rod's first part behind the saw entity if there is one.
 */
#include "presentation/SawOnRodDisplay.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"

#include <algorithm>

namespace warren {

void SawOnRodDisplay::OnShow() {
    _saw.reset();
    _rod = Entity().GetComponent<RotatingSawComponent>();
    if (Entity().environment)
        return;
    if (const RigData* data = view->level->GetMedia().GetRig(_rod->sawTemplate))
        _saw.emplace(*data);
}

void SawOnRodDisplay::OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) {
    // Only ever lowers the order: with the saw at 5, a part at 7 moves to 4, but a part at 2
    // stays.
    if (const EntityView* saw = _rod->sawEntity ? view->level->FindView(*_rod->sawEntity) : nullptr)
        parts.front().order = std::min(parts.front().order, saw->Order().order - 1);
}

void SawOnRodDisplay::Draw(DrawList& list) {
    if (!_saw)
        return;
    _saw->color = view->color;
    _saw->Draw(list,
               Transform2D::Of(view->Center(), -view->lean) *
                   Transform2D::Of(_rod->LocalRodTipPosition(view->Rotation())),
               view->Order());
}

} // namespace warren
