/*
 * Decides from the simulation's state whether a bomb's sparks are shown, and takes their position
 * from the rig of the figure beside it.
 */
#include "presentation/FuseComponent.h"

#include "engine/SceneObject.h"
#include "presentation/FigureComponent.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"

namespace warren {

void FuseComponent::OnCreate() {
    // Place() uses this pointer without a check, so the figure must already be there when this
    // runs.
    _figure = GetComponent<FigureComponent>();
}

// An entity without a trigger component never emits.
bool FuseComponent::ShouldEmit() const {
    const LevelEntity& bomb = Entity();
    return bomb.triggerComponent && bomb.triggerComponent->isTriggered &&
           !FreezableComponentExtensions::IsAnimationFrozen(&bomb) && !DestroyComponentExtensions::IsDestroyed(&bomb);
}

Vector2 FuseComponent::Place() const {
    return _figure->GetBonePosition("fuse_particles");
}

} // namespace warren
