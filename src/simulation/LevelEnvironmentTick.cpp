/*
 * Prepares the level for a round and advances it tick by tick. BeginRound numbers the entities by
 * coordinate and sorts the rows of _synced by that number, which fixes the order of updates.
 * SyncedUpdate then runs row after row, next the systems, and at last removes entities. StateHash
 * and StateDescription sum up the state of entities as a number and as text.
 */
#include "core/Logger.h"
#include "core/TypeName.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/SimulationSystem.h"
#include "simulation/TickCosts.h"

#include <algorithm>

namespace warren {

void LevelEnvironment::BeginRound() {
    for (SimulationSystem* system : _systems)
        system->ResetSystem();

    std::sort(_entities.begin(), _entities.end(),
              [](const LevelEntity* a, const LevelEntity* b) { return PrecedesByCoordinate(*a, *b); });
    // The numbers must be given after the entities are sorted and before the rows and cells are,
    // because those two sorts compare them.
    for (size_t i = 0; i < _entities.size(); ++i)
        _entities[i]->order = static_cast<uint32_t>(i);
    for (auto& row : _synced) {
        std::sort(row.begin(), row.end(), [](const Synced& a, const Synced& b) {
            return a.component->entity->order < b.component->entity->order;
        });
    }
    for (auto& [cell, entities] : _entitiesByStartCoordinate) {
        std::sort(entities.begin(), entities.end(),
                  [](const LevelEntity* a, const LevelEntity* b) { return a->order < b->order; });
    }
}

// What an update adds to a row that is still to come advances in this tick, what it adds to its own row in the next.
void LevelEnvironment::SyncedUpdate(int timeScaledTicks, bool isPreSpawn) {
    if (tickCosts)
        tickCosts->BeginTick();
    for (size_t row = 0; row < _synced.size(); ++row) {
        UpdateRow(row, timeScaledTicks, isPreSpawn);
        if (tickCosts)
            tickCosts->Take(SyncedUpdateOrder::NameOf(row));
    }
    for (SimulationSystem* system : _systems) {
        if (!system->skipUpdates)
            system->SyncedUpdate();
        if (tickCosts)
            tickCosts->Take(TypeName(*system));
    }
    // Comes after the rows and the systems, so neither is still being gone through when entities
    // are removed here.
    RemoveEntitiesAfterTick();
    if (tickCosts)
        tickCosts->EndTick();
}

void LevelEnvironment::UpdateRow(size_t row, int timeScaledTicks, bool isPreSpawn) {
    // Goes through a copy, because an update may add to or remove from the row itself, which would
    // invalidate the loop. A component that is removed meanwhile is still in the copy, so the
    // checks below decide whether it is updated.
    _advancing = _synced[row];
    for (const auto& [updatable, component, life] : _advancing) {
        // An entry counts only for the life of the entity in which it was added. If the entity's
        // life has changed since, the entry is out of date and is passed over.
        if (updatable->skipUpdates || !component->IsActiveAndEnabled() || component->entity->life != life)
            continue;
        if (isPreSpawn && !ComponentCast<IPreSpawnSyncedUpdatable>(*component))
            continue;
        // The flag skipUpdates is read again after ShouldStopUpdates, so it also takes effect if
        // that call has set it.
        if (updatable->ShouldStopUpdates())
            RemoveSyncedUpdatable(*component);
        else if (!updatable->skipUpdates)
            updatable->SyncedUpdate(gameplayTick, timeScaledTicks);
    }
}

void LevelEnvironment::AddSyncedUpdatable(EntityComponent& component) {
    const auto rowIndex = SyncedUpdateOrder::RowOf(component.TypeIndex());
    if (!rowIndex) {
        LogError(*this, "No place in the order of updates for a component of " + component.entity->entityName);
        return;
    }
    auto& row = _synced[*rowIndex];
    const Synced synced = {ComponentCast<ISyncedUpdatable>(component), &component, component.entity->life};
    const bool isRabbit = component.entity->GetSpecialType() == SpecialType::Rabbit;
    // The rabbit goes to the front, so it updates before the others in its row: adding it to A, B
    // gives rabbit, A, B, while another entity C gives A, B, C. The next BeginRound sorts the row
    // by order instead.
    row.insert(isRabbit ? row.begin() : row.end(), synced);
}

// Does nothing if the component has no row or isn't in it.
void LevelEnvironment::RemoveSyncedUpdatable(EntityComponent& component) {
    if (const auto rowIndex = SyncedUpdateOrder::RowOf(component.TypeIndex())) {
        auto& row = _synced[*rowIndex];
        const auto place = std::find_if(row.begin(), row.end(),
                                        [&component](const Synced& synced) { return synced.component == &component; });
        if (place != row.end())
            row.erase(place);
    }
}

bool LevelEnvironment::IsSyncedUpdatableTracked(EntityComponent& component) const {
    const auto rowIndex = SyncedUpdateOrder::RowOf(component.TypeIndex());
    return rowIndex && std::ranges::any_of(_synced[*rowIndex], [&component](const Synced& synced) {
               return synced.component == &component;
           });
}

void LevelEnvironment::SetSyncedDeltaTicks(int ticks) {
    // Must be read before the assignment, so that listeners get the scale from before the change.
    const float oldTimeScale = TimeScale();
    _syncedDeltaTicks = ticks;
    onTimeScaleUpdated.Raise(TimeScale(), oldTimeScale);
}

void LevelEnvironment::SetPaused(bool isPaused) {
    _isPaused = isPaused;
    // The new scale comes first, then the old one. With a scale of 1, pausing reports 0 and 1,
    // resuming reports 1 and 0.
    onTimeScaleUpdated.Raise(isPaused ? 0 : TimeScale(), isPaused ? TimeScale() : 0);
}

int32_t LevelEnvironment::StateHash(const LevelEntity& focus) const {
    constexpr float Radius = 3;
    int32_t hash = 0;
    for (const LevelEntity* entity : EntitiesWithinRadius(Radius, focus.WorldCenter())) {
        // Exclusive or gives the same result in any order: 5 and 3 make 6 either way round. The
        // hash is 0 if no entity counts.
        if (!IsIgnoredByStateHash(*entity))
            hash ^= entity->StateHash();
    }
    return hash;
}

std::string LevelEnvironment::StateDescription() const {
    // Sorts a copy, so the text has a fixed order while _entities keeps its own.
    Entities sorted = _entities;
    std::sort(sorted.begin(), sorted.end(),
              [](const LevelEntity* a, const LevelEntity* b) { return PrecedesByCoordinate(*a, *b); });

    std::string description;
    for (const LevelEntity* entity : sorted) {
        if (!IsIgnoredByStateHash(*entity))
            description += entity->StateDescription();
    }
    return description;
}

} // namespace warren
