/*
 * Watches a running round and keeps a description of the first state or event that breaks the
 * rules of the game. Two event handlers, added by the constructor, record deaths and catch dead
 * entities that act during a tick. Look then searches the state after the tick for four other
 * kinds of fault. Three of these searches remember in maps when a suspicious state began, and
 * report it once it has lasted for a set number of ticks. They compare that duration for equality,
 * so Look has to run after each tick. All findings go through Report, which ignores everything
 * after the first.
 */
#include "RoundFaults.h"

#include "simulation/DestroySystem.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/machines/TriggerComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

namespace {

// How long two entities must share a tile before it counts as a fault. A pair first seen at tick
// 100 is reported at tick 500.
constexpr int TicksForGood = 400;

// A queued step counts as movement too, although `isMoving` is still false at that time.
bool IsAtRest(const LevelEntity& entity) {
    return !entity.isMoving && !DestroyComponentExtensions::IsDestroyed(&entity) &&
           !MovementComponentExtensions::QueuedMoveOperation(&entity);
}

// Both sides are asked, because each component decides only for its own entity. The caller must
// make sure that `a` has a collision component, while `b` is checked here.
bool ThrowEachOtherBack(const LevelEntity& a, const LevelEntity& b) {
    return !b.holeComponent && b.collisionComponent && a.collisionComponent->IsCompatibleForRecoil(b) &&
           b.collisionComponent->IsCompatibleForRecoil(a);
}

// Finds paths with the current costs of all cells, not with those that the enemy remembers.
class CurrentCosts final : public IPathfinderDelegate {
public:
    explicit CurrentCosts(FollowComponent& follower) : _follower(follower) {}

    // Which cells are open is still decided by the follower. Only the costs below differ from its
    // own search.
    bool CanWalkToCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) override {
        return _follower.CanWalkToCoordinate(pathfinder, coordinate);
    }
    int32_t CostForCoordinate(const Pathfinder&, Coordinate coordinate) override {
        return _follower.CurrentCost(coordinate);
    }

private:
    FollowComponent& _follower;
};

// The nearest entity that the enemy chases. Null if there is none.
const LevelEntity* TargetOf(const FollowComponent& follower) {
    // If two targets are equally near, the one found first stays, because only a smaller distance
    // replaces it.
    const LevelEntity* nearest = nullptr;
    for (const LevelEntity* other : follower.entity->environment->Movers()) {
        if (other != follower.entity && follower.ShouldFollow(*other) &&
            (!nearest || follower.entity->DistanceTo(*other) < follower.entity->DistanceTo(*nearest)))
            nearest = other;
    }
    return nearest;
}

// Whether the enemy could walk to its target now. False if the enemy is already next to the target.
bool CouldWalkToTarget(FollowComponent& follower) {
    const LevelEntity& entity = *follower.entity;
    const LevelEntity* target = TargetOf(follower);
    // An enemy that is stuck, cooling down or attacking has a reason to stand still, so it isn't a
    // sleeper.
    if (!target || !follower.ShouldUseAI() || entity.groundedComponent->isStuck ||
        CooldownComponentExtensions::IsCoolingDown(&entity) || entity.attackComponent->isAttacking)
        return false;
    // A way that the enemy may prefer to avoid doesn't count as free. The cost of a node is the
    // sum from the start, so one node above 50 rules out the whole path.
    constexpr float TooExpensive = 50;
    CurrentCosts costs(follower);
    std::vector<PathfinderNode> path;
    Pathfinder(costs).FindPath(*NearestCoordinate(&entity), *NearestCoordinate(target), path);
    // The path includes both ends, so two nodes mean that the target is next to the enemy. The
    // size check also rejects an empty path, which none_of alone would accept.
    return path.size() > 2 &&
           std::ranges::none_of(path, [](const PathfinderNode& node) { return node.gCost > TooExpensive; });
}

} // namespace

// Both handlers capture `this`, so the object has to stay at its address as long as the
// subscriptions exist.
RoundFaults::RoundFaults(LevelGame& game) : _game(game) {
    const LevelEnvironment& environment = game.Environment();
    _deaths = environment.destroySystem->onEntityWillDestroy.Add([this](LevelEntity* destroyer, LevelEntity& entity) {
        // Breakable ground may break after the death of the entity that stepped on it.
        const bool wasTriggered = entity.triggerComponent && entity.triggerComponent->isTriggered;
        // Entities that destroy themselves or die without a destroyer are left out. Two that
        // destroy each other in the same tick are no fault either, because WasDead only counts
        // deaths of earlier ticks.
        if (destroyer && destroyer != &entity && !wasTriggered && WasDead(*destroyer))
            Report(destroyer->entityName + " " + destroyer->Id() + " is dead and destroys " + entity.Id());
        // If the event comes again in the same life, try_emplace keeps the tick of the first
        // death.
        _tickOfDeath.try_emplace({&entity, entity.life}, _game.Environment().gameplayTick);
    });
    _steps = environment.movementSystem->onMoveOperationWillStart.Add([this](LevelEntity& entity, MoveOperation&) {
        if (WasDead(entity))
            Report(entity.entityName + " " + entity.Id() + " is dead and walks");
    });
}

// If several faults appear in the same tick, the order of these calls decides which one is kept.
void RoundFaults::Look() {
    LookForTheLeftBehind();
    LookForSharedTiles();
    LookForTheThrown();
    LookForSleepers();
}

// An empty `_fault` means that nothing was found yet. Later faults are dropped, since they are
// often just consequences of the first.
void RoundFaults::Report(const std::string& fault) {
    if (_fault.empty())
        _fault = "tick " + std::to_string(_game.Environment().gameplayTick) + ": " + fault;
}

// An entity that dies in tick 50 counts as dead from tick 51 on, so it may still finish what it
// does in tick 50. A reused entity has another `life` and isn't found here.
bool RoundFaults::WasDead(const LevelEntity& entity) const {
    const auto death = _tickOfDeath.find({&entity, entity.life});
    return death != _tickOfDeath.end() && death->second < _game.Environment().gameplayTick;
}

// Finds entities that still belong to a ground on which they no longer stand. Ground must take along what stands on it,
// and lose what leaves it.
void RoundFaults::LookForTheLeftBehind() {
    // An entity 0.4 tiles away from the centre of its ground still belongs there, one 0.6 tiles
    // away doesn't.
    constexpr float HalfATile = 0.5f;
    for (const LevelEntity* entity : _game.Environment().AllEntities()) {
        const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
        if (ground && entity->DistanceTo(*ground) > HalfATile)
            Report(entity->entityName + " " + entity->Id() + " still belongs to " + ground->entityName + " " +
                   ground->Id() + ", which is elsewhere");
    }
}

// Finds two entities at rest on one tile that should throw each other back.
void RoundFaults::LookForSharedTiles() {
    const int tick = _game.Environment().gameplayTick;
    std::map<Pair, int> shared;
    for (const LevelEntity* entity : _game.Environment().AllEntities()) {
        const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
        // The collision component is needed by ThrowEachOtherBack, which uses that of its first
        // argument without a check.
        if (!ground || !entity->movementComponent || !entity->collisionComponent || !IsAtRest(*entity))
            continue;
        for (const LevelEntity* other : ground->groundComponent->GroundedEntities()) {
            if (other == entity || !IsAtRest(*other) || !ThrowEachOtherBack(*entity, *other))
                continue;
            const Pair pair = {entity->Id(), other->Id()};
            const auto since = _sharedSince.find(pair);
            // Carries over the tick at which the pair was first seen, or starts with the current
            // one.
            shared[pair] = since == _sharedSince.end() ? tick : since->second;
            if (tick - shared[pair] == TicksForGood)
                Report(entity->entityName + " " + entity->Id() + " and " + other->entityName + " " + other->Id() +
                       " rest on one tile");
        }
    }
    // Pairs that weren't at rest together in this tick are missing from the new map, so their time
    // starts from zero when they meet again.
    _sharedSince = std::move(shared);
}

// Finds entities that are thrown back again and again, without taking a step of their own in between.
void RoundFaults::LookForTheThrown() {
    constexpr int TicksOfRest = 12;
    constexpr int AFewSeconds = 100;
    const int tick = _game.Environment().gameplayTick;
    for (const LevelEntity* entity : _game.Environment().Movers()) {
        const MoveOperation* step = MovementComponentExtensions::CurrentMoveOperation(entity);
        // Standing still for a moment doesn't end a series of throws. Only a step of another type
        // or a long enough pause does.
        if (!step)
            continue;
        const auto thrown = _throws.find(entity->Id());
        if (step->type != MoveOperation::Type::Recoil) {
            // A step of its own shows that the entity got away, so the series is forgotten.
            if (thrown != _throws.end())
                _throws.erase(thrown);
        } else if (thrown == _throws.end() || tick - thrown->second.lastTick > TicksOfRest) {
            // Starts a new series. If the last throw was seen at tick 15, one at tick 20 still
            // belongs to it, as the gap of 5 is within 12. One at tick 30 has a gap of 15 and
            // starts over.
            _throws[entity->Id()] = {tick, tick};
        } else {
            thrown->second.lastTick = tick;
            if (tick - thrown->second.firstTick == AFewSeconds)
                Report(entity->entityName + " " + entity->Id() + " is thrown to and fro");
        }
    }
}

// Finds enemies that stand still although the path to their target is free.
void RoundFaults::LookForSleepers() {
    constexpr int TicksBetweenLooks = 20;
    constexpr int AMoment = 80;
    const int tick = _game.Environment().gameplayTick;
    // Limits the costly path searches to every 20th tick. AMoment must stay a multiple of this
    // interval, or the comparison below could never be equal: an enemy asleep since tick 40 is
    // checked at 60, 80, 100 and 120, and reported at 120.
    if (tick % TicksBetweenLooks != 0 || !_game.Manager().IsRoundActive())
        return;
    std::map<std::string, int> sleeping;
    for (LevelEntity* entity : _game.Environment().Movers()) {
        if (!entity->followComponent || !IsAtRest(*entity) || !CouldWalkToTarget(*entity->followComponent))
            continue;
        const auto since = _sleepingSince.find(entity->Id());
        sleeping[entity->Id()] = since == _sleepingSince.end() ? tick : since->second;
        if (tick - sleeping[entity->Id()] == AMoment)
            Report(entity->entityName + " " + entity->Id() + " doesn't see that his way is free");
    }
    // Enemies that moved or had no free path at this look drop out, and their time starts anew.
    _sleepingSince = std::move(sleeping);
}

} // namespace warren
