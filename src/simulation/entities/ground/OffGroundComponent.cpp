/*
 * Shows the splash of an off-ground entity and tells which type of off-ground an entity is. The
 * type isn't stored in the component but read from the entity's kind.
 */
#include "simulation/entities/ground/OffGroundComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

const Record<OffGroundComponent>& OffGroundComponent::Settings() {
    static const Record<OffGroundComponent> Fields = {
        Component::Settings(),
        {"splashParticlesTemplate", &OffGroundComponent::splashParticlesTemplate},
        {"splashSound", &OffGroundComponent::splashSound},
    };
    return Fields;
}

void OffGroundComponent::SpawnSplashParticles() {
    Cues::SpawnParticles(*entity, splashParticlesTemplate);
    Cues::PlaySound(*entity, splashSound);
}

namespace OffGroundComponentExtensions {

OffGroundType GetOffGroundType(const LevelEntity* entity) {
    // The sub-type may be cast only after the type has been checked, because it is just a number
    // whose meaning depends on that type.
    if (!entity || !entity->offGroundComponent || entity->kind.type != TileObjectType::OffGround)
        return OffGroundType::None;
    return static_cast<OffGroundType>(entity->kind.subType);
}

bool IsOffGroundObject(const LevelEntity* entity) {
    return GetOffGroundType(entity) != OffGroundType::None;
}

} // namespace OffGroundComponentExtensions

} // namespace warren
