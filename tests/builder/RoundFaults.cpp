#include "RoundFaults.h"

#include "simulation/DestroySystem.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

constexpr int TicksForGood = 400;

bool IsAtRest(const LevelEntity& entity) {
    return !entity.isMoving && !DestroyComponentExtensions::IsDestroyed(&entity) &&
           !MovementComponentExtensions::QueuedMoveOperation(&entity);
}

bool ThrowEachOtherBack(const LevelEntity& a, const LevelEntity& b) {
    return !b.holeComponent && b.collisionComponent && a.collisionComponent->IsCompatibleForRecoil(b) &&
           b.collisionComponent->IsCompatibleForRecoil(a);
}

} // namespace

RoundFaults::RoundFaults(LevelGame& game) : _game(game) {
    const LevelEnvironment& environment = game.Environment();
    _deaths = environment.destroySystem->onEntityWillDestroy.Add([this](LevelEntity* destroyer, LevelEntity& entity) {
        // What he has stepped on may break when he is dead.
        const bool wasTriggered = entity.triggerComponent && entity.triggerComponent->isTriggered;
        if (destroyer && destroyer != &entity && !wasTriggered && WasDead(*destroyer))
            Report(destroyer->entityName + " " + destroyer->Id() + " is dead and destroys " + entity.Id());
        _tickOfDeath.try_emplace({&entity, entity.life}, _game.Environment().gameplayTick);
    });
    _steps = environment.movementSystem->onMoveOperationWillStart.Add([this](LevelEntity& entity, MoveOperation&) {
        if (WasDead(entity))
            Report(entity.entityName + " " + entity.Id() + " is dead and walks");
    });
}

void RoundFaults::Look() {
    LookForSharedTiles();
    LookForPrisoners();
}

void RoundFaults::Report(const std::string& fault) {
    if (_fault.empty())
        _fault = "tick " + std::to_string(_game.Environment().gameplayTick) + ": " + fault;
}

bool RoundFaults::WasDead(const LevelEntity& entity) const {
    const auto death = _tickOfDeath.find({&entity, entity.life});
    return death != _tickOfDeath.end() && death->second < _game.Environment().gameplayTick;
}

// Two that would throw each other back, at rest on one tile.
void RoundFaults::LookForSharedTiles() {
    const int tick = _game.Environment().gameplayTick;
    std::map<Pair, int> shared;
    for (const LevelEntity* entity : _game.Environment().AllEntities()) {
        const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
        if (!ground || !entity->movementComponent || !entity->collisionComponent || !IsAtRest(*entity))
            continue;
        for (const LevelEntity* other : ground->groundComponent->GroundedEntities()) {
            if (other == entity || !IsAtRest(*other) || !ThrowEachOtherBack(*entity, *other))
                continue;
            const Pair pair = {entity->Id(), other->Id()};
            const auto since = _sharedSince.find(pair);
            shared[pair] = since == _sharedSince.end() ? tick : since->second;
            if (tick - shared[pair] == TicksForGood)
                Report(entity->entityName + " " + entity->Id() + " and " + other->entityName + " " + other->Id() +
                       " rest on one tile");
        }
    }
    _sharedSince = std::move(shared);
}

// In a hole nobody is at home.
void RoundFaults::LookForPrisoners() {
    const int tick = _game.Environment().gameplayTick;
    std::map<std::string, int> held;
    for (const LevelEntity* entity : _game.Environment().AllEntities()) {
        if (!entity->characterComponent || !IsAtRest(*entity) ||
            !GroundComponentExtensions::ContainsHole(
                GroundedComponentExtensions::GroundEntityToCenterTo(entity, false)))
            continue;
        const auto since = _heldSince.find(entity->Id());
        held[entity->Id()] = since == _heldSince.end() ? tick : since->second;
        if (tick - held[entity->Id()] == TicksForGood)
            Report(entity->entityName + " " + entity->Id() + " stays in a hole");
    }
    _heldSince = std::move(held);
}

} // namespace warren
