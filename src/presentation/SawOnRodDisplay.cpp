#include "presentation/SawOnRodDisplay.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/enemies/RotatingSawComponent.h"

namespace warren {

void SawOnRodDisplay::OnShow() {
    _saw.reset();
    if (Entity().environment)
        return;
    _rod = Entity().GetComponent<RotatingSawComponent>();
    if (const RigData* data = view->level->GetMedia().GetRig(_rod->sawTemplate))
        _saw.emplace(*data);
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
