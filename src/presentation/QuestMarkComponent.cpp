#include "presentation/QuestMarkComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/QuestTargetComponent.h"

namespace warren {

void QuestMarkComponent::OnShow() {
    StateParticlesComponent::OnShow();
    _target = Entity().Owner().GetComponent<QuestTargetComponent>();
}

bool QuestMarkComponent::IsTrue() const {
    return _target && _target->Counts();
}

} // namespace warren
