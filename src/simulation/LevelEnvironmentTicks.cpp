/*
 * Runs the ticks of a level on rows of components, each kept in an UpdateRow. SyncedUpdate
 * advances the rows in their fixed order, then the systems, and finally removes entities. A
 * component that wants no more updates leaves its row on the way, and the remaining counts are
 * logged if logging is on. BeginRound must number the entities before it sorts the rows and cells.
 * StateHash and StateDescription read the entities but change nothing in the lists used by the
 * ticks.
 */
#include "core/Logger.h"
#include "core/TypeName.h"
#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/TickCosts.h"
#include "simulation/TickLog.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <iterator>

namespace warren {

void LevelEnvironment::BeginRound() {
    for (const auto& system : _systems)
        system->ResetSystem();

    std::sort(_entities.begin(), _entities.end(),
              [](const LevelEntity* a, const LevelEntity* b) { return PrecedesByCoordinate(*a, *b); });
    // Gives each entity its place in the sorted list; the sort of the cells below compares these
    // numbers.
    for (size_t i = 0; i < _entities.size(); ++i)
        _entities[i]->order = static_cast<uint32_t>(i);
    for (UpdateRow& row : _rows)
        row.Sort();
    for (auto& [cell, entities] : _entitiesByStartCoordinate) {
        std::sort(entities.begin(), entities.end(),
                  [](const LevelEntity* a, const LevelEntity* b) { return a->order < b->order; });
    }
}

// A component that is added during an update gets its first update in the same tick if its row is still to come,
// otherwise in the next tick.
void LevelEnvironment::SyncedUpdate(int timeScaledTicks, bool isPreSpawn) {
    if (tickCosts)
        tickCosts->BeginTick();
    bool hasAnyLeft = false;
    for (size_t row = 0; row < _rows.size(); ++row) {
        // The operator |= evaluates its right side even if hasAnyLeft is already true. A
        // short-circuiting || with Advance on the right would leave out the rows after the first
        // one that lost a component.
        hasAnyLeft |= Advance(_rows[row], timeScaledTicks, isPreSpawn);
        if (tickCosts)
            tickCosts->Take(SyncedUpdateComponentOrder::NameOf(row));
    }
    // Logs at most once per tick, however many components have left.
    if (hasAnyLeft)
        LogSyncedUpdateComponentCounts();
    for (const auto& system : _systems) {
        if (!system->skipUpdates)
            system->SyncedUpdate();
        if (tickCosts)
            tickCosts->Take(TypeName(*system));
    }
    // Waits until the rows and systems are done, because they may still use the entities during
    // the tick.
    RemoveEntitiesAfterTick();
    if (tickCosts)
        tickCosts->EndTick();
}

// Updates one class of components. Returns whether any component has stopped its updates for this round.
bool LevelEnvironment::Advance(UpdateRow& row, int timeScaledTicks, bool isPreSpawn) {
    bool hasAnyLeft = false;
    // Sleeping is allowed only outside the pre-spawn, in which components that aren't
    // IPreSpawnSyncedUpdatable are passed over without an update.
    row.Advance(letsComponentsSleep && !isPreSpawn, [&](EntityComponent& component, ISyncedUpdatable& updatable) {
        // Leaves only the lambda, so the row goes on with its next component.
        if (updatable.skipUpdates || !component.IsActiveAndEnabled())
            return;
        if (isPreSpawn && !ComponentCast<IPreSpawnSyncedUpdatable>(component))
            return;
        if (updatable.ShouldStopUpdates()) {
            // Removes from the row that is being advanced, so UpdateRow has to allow this during
            // Advance. It bypasses RemoveSyncedUpdatableComponent and its log entry; SyncedUpdate
            // logs the counts of all rows instead.
            row.Remove(component);
            // Tells SyncedUpdate that the counts have changed.
            hasAnyLeft = true;
        } else if (!updatable.skipUpdates) {
            updatable.SyncedUpdate(gameplayTick, timeScaledTicks);
        }
    });
    return hasAnyLeft;
}

void LevelEnvironment::AddSyncedUpdatableComponent(EntityComponent& component) {
    if (const auto row = SyncedUpdateComponentOrder::RowOf(component.TypeIndex())) {
        _rows[*row].Add(component, component.entity->GetSpecialType() == SpecialType::Rabbit);
        // Comes after Add, because LogIfAsked reads the row's count at the time of the call.
        LogIfAsked(component, *row, "Added, total: ");
    } else {
        LogError(*this, "No place in the order of updates for a component of " + component.entity->entityName);
    }
}

// A type without a row is passed over silently, since AddSyncedUpdatableComponent has already
// refused it with an error.
void LevelEnvironment::RemoveSyncedUpdatableComponent(EntityComponent& component) {
    if (const auto row = SyncedUpdateComponentOrder::RowOf(component.TypeIndex())) {
        _rows[*row].Remove(component);
        LogIfAsked(component, *row, "Removed, remaining: ");
    }
}

bool LevelEnvironment::IsSyncedUpdatableComponentTracked(EntityComponent& component) const {
    // Asks the component itself, so no row is searched. The component must be an ISyncedUpdatable,
    // because the result of the cast is used unchecked.
    return ComponentCast<ISyncedUpdatable>(component)->IsInTicks();
}

// Lists the components row by row, in the order of updates of the rows. The list is a new one, so
// the caller may add or remove components while going through it.
std::vector<EntityComponent*> LevelEnvironment::GetSyncedUpdateComponents() const {
    std::vector<EntityComponent*> components;
    for (const UpdateRow& row : _rows)
        std::ranges::copy(row.Components(), std::back_inserter(components));
    return components;
}

// Empty for a type that has no row.
std::vector<EntityComponent*> LevelEnvironment::GetSyncedUpdateComponents(ComponentTypeIndex type) const {
    const auto row = SyncedUpdateComponentOrder::RowOf(type);
    return row ? _rows[*row].Components() : std::vector<EntityComponent*>();
}

void LevelEnvironment::LogIfAsked(const LevelEntity& entity, std::string_view event) const {
    if (logAddAndRemove)
        TickLogInfo(gameplayTick, *this, entity.entityName + " " + entity.Description() + " " + std::string(event));
}

void LevelEnvironment::LogIfAsked(const EntityComponent& component, size_t row, std::string_view event) const {
    // Stays silent until _isBuilt is set, so the components added before that don't fill the log.
    // The overload for entities has no such condition.
    if (logAddAndRemove && _isBuilt) {
        TickLogInfo(gameplayTick, *this,
                    component.entity->entityName + " " + std::string(SyncedUpdateComponentOrder::NameOf(row)) + " " +
                        std::string(event) + std::to_string(_rows[row].Counts().All()));
    }
}

void LevelEnvironment::LogSyncedUpdateComponentCounts() const {
    if (!logAddAndRemove)
        return;
    for (size_t row = 0; row < _rows.size(); ++row) {
        const UpdateRow::Count count = _rows[row].Counts();
        LogInfo(*this, std::string(SyncedUpdateComponentOrder::NameOf(row)) + " " + std::to_string(count.active) +
                           " active, " + std::to_string(count.inactive) + " inactive");
    }
}

void LevelEnvironment::SetSyncedDeltaTicks(int ticks) {
    // Taken before the change, because the event reports both the new and the old scale.
    const float oldTimeScale = TimeScale();
    _syncedDeltaTicks = ticks;
    onTimeScaleUpdated.Raise(TimeScale(), oldTimeScale);
}

void LevelEnvironment::SetPaused(bool isPaused) {
    _isPaused = isPaused;
    // A pause counts as scale 0. At a scale of 2, pausing raises the event with 0 and 2, resuming
    // with 2 and 0.
    onTimeScaleUpdated.Raise(isPaused ? 0 : TimeScale(), isPaused ? TimeScale() : 0);
}

// Ground that can't move or be destroyed never changes, so it needn't be hashed.
bool LevelEnvironment::ShouldIgnoreStateHash(const LevelEntity& entity) const {
    return GroundComponentExtensions::IsGroundObject(&entity) &&
           !DestroyComponentExtensions::IsDestroyComponentEnabled(&entity) &&
           !PositionalMovementComponentExtensions::HasPositionalMovement(&entity);
}

// Covers only entities near the focus, within a radius of 3 around its centre. Combining with
// exclusive or makes the order of the entities irrelevant.
int32_t LevelEnvironment::StateHash(const LevelEntity& focus) const {
    constexpr float Radius = 3;
    int32_t hash = 0;
    for (const LevelEntity* entity : EntitiesWithinRadius(Radius, focus.WorldCenter())) {
        if (!ShouldIgnoreStateHash(*entity))
            hash ^= entity->StateHash();
    }
    return hash;
}

std::string LevelEnvironment::StateDescription() const {
    // The copy is sorted by coordinate, so the same entities are described in the same order even
    // if _entities has changed its order since BeginRound.
    Entities sorted = _entities;
    std::sort(sorted.begin(), sorted.end(),
              [](const LevelEntity* a, const LevelEntity* b) { return PrecedesByCoordinate(*a, *b); });

    std::string description;
    for (const LevelEntity* entity : sorted) {
        if (!ShouldIgnoreStateHash(*entity))
            description += entity->StateDescription();
    }
    return description;
}

} // namespace warren
