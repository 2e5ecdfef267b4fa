#include "simulation/entities/LevelEntity.h"

#include "core/FloatExtensions.h"
#include "core/VectorExtensions.h"
#include "engine/Record.h"
#include "engine/Reproducible.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/ColliderComponent.h"

#include <algorithm>

namespace warren {

const Record<LevelEntity>& LevelEntity::Settings() {
    static const Record<LevelEntity> Fields = {
        Component::Settings(),
        {"ignoreToggleRotation", &LevelEntity::ignoreToggleRotation},
    };
    return Fields;
}

// Comes first on its object, so that every other component finds its entity and the slots filled in its own OnCreate.
void LevelEntity::OnCreate() {
    if (const auto found = LocalBuilderItemManager::FindKind(entityName))
        kind = *found;

    components = Owner().GetComponentsInChildren<EntityComponent>(true);
    for (EntityComponent* component : components) {
        component->entity = this;
        if (&component->Owner() == &Owner())
            component->TakeSlots(*this);
        if (ComponentCast<ISyncedUpdatable>(*component))
            syncedUpdatables.push_back(component);
        if (auto* collider = ComponentCast<ColliderComponent>(*component))
            colliders.push_back(collider);
    }

    poolableComponents = components;
    std::stable_sort(
        poolableComponents.begin(), poolableComponents.end(),
        [](const EntityComponent* a, const EntityComponent* b) { return a->PoolPriority() < b->PoolPriority(); });
}

const std::string& LevelEntity::Id() const {
    static const std::string None;
    return tileObject ? tileObject->id : None;
}

float LevelEntity::DistanceTo(Vector2 position) const {
    return VectorExtensions::DistanceTo(WorldCenter(), position, 3);
}

Direction LevelEntity::DirectionTowards(Vector2 position) const {
    return DirectionExtensions::DirectionTowards(WorldCenter(), position);
}

int32_t LevelEntity::StateHash() const {
    int32_t hash = StringHash(Id());
    ForEach<IStateHashable>([&hash](const IStateHashable& part) { hash ^= part.StateHash(); });
    return hash;
}

std::string LevelEntity::StateDescription() const {
    std::string description = "[" + std::to_string(StateHash()) + "] " + Description() + "\n";
    ForEach<IStateHashable>(
        [&description](const IStateHashable& part) { description += "\t" + part.StateDescription() + "\n"; });
    return description;
}

bool PrecedesByCoordinate(const LevelEntity& a, const LevelEntity& b) {
    if (PrecedesByCoordinate(*a.tileObject, *b.tileObject))
        return true;
    return !PrecedesByCoordinate(*b.tileObject, *a.tileObject) && a.Id() < b.Id();
}

} // namespace warren
