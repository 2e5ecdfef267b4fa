#include "presentation/QuestMarkComponent.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/QuestTargetComponent.h"

namespace warren {

void QuestMarkComponent::OnShow() {
    StateParticlesComponent::OnShow();
    _target = Entity().Owner().GetComponent<QuestTargetComponent>();
}

// Uses a weaker effect if the level has many entities of this kind: otherwise a whole forest would outshine the gold.
std::string_view QuestMarkComponent::EffectName() const {
    constexpr size_t Few = 6;
    const size_t count = view->level->Environment().EntitiesWithName(Entity().entityName).size();
    return count > Few ? "CalmContainmentParticles" : "ContainmentParticles";
}

bool QuestMarkComponent::ShouldEmit() const {
    return _target && _target->Counts();
}

} // namespace warren
