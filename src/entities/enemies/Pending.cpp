/*
 * Gives the enemies' attack, follow, cost and saw components, and the attack and follow systems,
 * neutral behaviour: hooks and updates do nothing, yes-or-no questions get a no, and vectors come
 * out as zero. A few bodies still act: TakeSlots enters a component in a slot, OnUnpooled passes
 * the call on to the base, Settings hands out a record, and the cost components answer with their
 * baseCost. The functions aren't inline, so a body defined in another source file has to go from
 * here in the same change, or the linker finds it twice.
 */
#include "engine/Record.h"
#include "entities/LevelEntity.h"
#include "entities/enemies/AttackSensor.h"
#include "entities/enemies/FollowCostComponent.h"
#include "entities/enemies/FollowSensor.h"
#include "entities/enemies/GoatAttackComponent.h"
#include "entities/enemies/GoatFollowComponent.h"
#include "entities/enemies/RotatingSawComponent.h"
#include "entities/enemies/SawComponent.h"
#include "entities/enemies/SnowmanAttackComponent.h"
#include "entities/enemies/SnowmanFollowComponent.h"
#include "entities/enemies/SpikesAttackComponent.h"
#include "entities/enemies/TurretAttackComponent.h"
#include "simulation/AttackSystem.h"
#include "simulation/FollowSystem.h"

// Only so that programs link until each class has its own file.
namespace warren {

// The record is a local static: it is built on the first call, when Component::Settings() can be
// called without regard to the order in which source files initialise, and later calls return the
// same object. The macro expands to a whole function, so its uses take no semicolon.
#define SETTINGS(Class)                                                                                                \
    const Record<Class>& Class::Settings() {                                                                           \
        static const Record<Class> Fields = {Component::Settings()};                                                   \
        return Fields;                                                                                                 \
    }
// These classes add no fields of their own to the record. One that gains a field needs an entry
// after Component::Settings(), as GroundedComponent has for stuckSound; it then has to leave this
// list, since Settings() may be defined only once.
SETTINGS(AttackComponent)
SETTINGS(GoatAttackComponent)
SETTINGS(SnowmanAttackComponent)
SETTINGS(TurretAttackComponent)
SETTINGS(FollowComponent)
SETTINGS(FollowCostComponent)
SETTINGS(SawComponent)
SETTINGS(RotatingSawComponent)

void AttackComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.attackComponent, this);
}
void AttackComponent::OnCreate() {}
void AttackComponent::OnPool() {}
void AttackComponent::SyncedUpdate(int, int) {}
// The same value for whatever state the component is in, so this hash can't tell two attack
// components apart.
int32_t AttackComponent::StateHash() const {
    return 0;
}
std::string AttackComponent::StateDescription() const {
    return {};
}
bool AttackComponent::ShouldAttackEntity(const LevelEntity&) const {
    return false;
}
bool AttackComponent::ShouldActiveAttackDestroyEntity(const LevelEntity&) const {
    return false;
}
bool AttackComponent::IsQueuedToDestroyEntity(const LevelEntity&) const {
    return false;
}
// Value-initialised, which for an enum means the enumerator numbered zero, whatever its name is.
Direction AttackComponent::DirectionForAttack(const LevelEntity&) const {
    return {};
}
bool AttackComponent::CanAttack() const {
    return false;
}
void AttackComponent::AttackInDirection(Direction, LevelEntity*) {}
void AttackComponent::EndAttack() {}
bool AttackComponent::IsDestroySensorActive() const {
    return false;
}
bool AttackComponent::ShouldAttackEntityDefault(const LevelEntity&) const {
    return false;
}
// The pointer is never read, so null is fine here.
void AttackComponentExtensions::PlayAttackHitSoundIfNeeded(const LevelEntity*) {}

void AttackSensor::OnCreate() {}
void AttackSensor::OnContact(CollisionPhase, LevelEntity&) {}
// Refuses each contact whatever its phase, and OnContact would do nothing with one.
bool AttackSensor::WantsContact(CollisionPhase, ColliderComponent&) {
    return false;
}
unsigned AttackSensor::AddTargetOrInvokeAttackIfNeeded(LevelEntity&) {
    return None;
}
unsigned AttackSensor::CheckTriggers() {
    return None;
}

void GoatAttackComponent::OnCreate() {}
void GoatAttackComponent::OnPool() {}
// The override replaces the base's version, so the base's step runs only because it is called here
// by name. The same holds for the other OnUnpooled bodies below; keep the call when adding to
// them.
void GoatAttackComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
}
void GoatAttackComponent::OnRoundStart() {}
void GoatAttackComponent::SyncedUpdate(int, int) {}
bool GoatAttackComponent::CanAttack() const {
    return false;
}
void GoatAttackComponent::AttackInDirection(Direction, LevelEntity*) {}
void GoatAttackComponent::EndAttack() {}
bool GoatAttackComponent::ShouldAttackEntityDefault(const LevelEntity&) const {
    return false;
}

bool SnowmanAttackComponent::IsCharging() const {
    return false;
}
void SnowmanAttackComponent::OnCreate() {}
void SnowmanAttackComponent::OnPool() {}
void SnowmanAttackComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
}
void SnowmanAttackComponent::OnRoundStart() {}
void SnowmanAttackComponent::SyncedUpdate(int, int) {}
Direction SnowmanAttackComponent::DirectionForAttack(const LevelEntity&) const {
    return {};
}
bool SnowmanAttackComponent::CanAttack() const {
    return false;
}
void SnowmanAttackComponent::AttackInDirection(Direction, LevelEntity*) {}
bool SnowmanAttackComponent::ShouldAttackEntityDefault(const LevelEntity&) const {
    return false;
}
bool SnowmanAttackComponentExtensions::IsCharging(const LevelEntity*) {
    return false;
}

bool SpikesAttackComponent::IsAttackActive() const {
    return false;
}
void SpikesAttackComponent::OnCreate() {}
void SpikesAttackComponent::OnPool() {}
void SpikesAttackComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
}
void SpikesAttackComponent::SyncedUpdate(int, int) {}
void SpikesAttackComponent::AttackInDirection(Direction, LevelEntity*) {}
void SpikesAttackComponent::EndAttack() {}

void TurretAttackComponent::OnPool() {}
void TurretAttackComponent::SyncedUpdate(int, int) {}
void TurretAttackComponent::AttackInDirection(Direction, LevelEntity*) {}
void TurretAttackComponent::EndAttack() {}

// Subclasses that don't override this, such as GoatFollowComponent, land in the same slot. Code
// that holds an entity can thus reach its follower without knowing which kind it is.
void FollowComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.followComponent, this);
}
void FollowComponent::OnCreate() {}
void FollowComponent::OnPool() {}
void FollowComponent::OnEnvironmentDidAdd(LevelEnvironment&) {}
void FollowComponent::OnEnvironmentWillRemove(LevelEnvironment&) {}
bool FollowComponent::ShouldUseAI() const {
    return false;
}
bool FollowComponent::ShouldFollow(const LevelEntity&) const {
    return false;
}
void FollowComponent::StartFollowing() {}
void FollowComponent::StopFollowing() {}
void FollowComponent::ClearPath() {}
bool FollowComponent::IsPathBlocked() const {
    return false;
}
// Answers the follower's own _pathfinder, which was constructed with this object as its delegate.
// No cell is walkable, whatever CostForCoordinate says about it.
bool FollowComponent::CanWalkToCoordinate(const Pathfinder&, Coordinate) {
    return false;
}
// Zero lies below BlockedNodeCost, which is 100, so the price alone never marks a cell as blocked;
// the refusal comes from CanWalkToCoordinate.
int32_t FollowComponent::CostForCoordinate(const Pathfinder&, Coordinate) {
    return 0;
}
int32_t FollowComponent::CostForEntity(const LevelEntity&) const {
    return 0;
}

void GoatFollowComponent::ExecuteActionForPath() {}
void GoatFollowComponent::OnFollowedEntityWillMove(MoveOperation&) {}

bool SnowmanFollowComponent::IsDestroyableBlockingEntity(const LevelEntity&) const {
    return false;
}
void SnowmanFollowComponent::OnCreate() {}
void SnowmanFollowComponent::ExecuteActionForPath() {}
// Overrides the follower's price for an entity on a cell. It has to stay const with the same
// parameter, or it would no longer replace the virtual one.
int32_t SnowmanFollowComponent::CostForEntity(const LevelEntity&) const {
    return 0;
}

void FollowSensor::OnCreate() {}
void FollowSensor::OnContact(CollisionPhase, LevelEntity&) {}
bool FollowSensor::WantsContact(CollisionPhase, ColliderComponent&) {
    return false;
}
void FollowSensor::RemoveIgnoredFriendlyCollision(LevelEntity*) {}
void FollowSensor::ClearIgnoredFriendlyCollisions() {}

void FollowCostComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.followCostComponent, this);
}
// The price is the same for whichever entity asks: with a baseCost of 10, each gets 10. The
// elemental and spikes versions below ignore the entity in the same way.
int FollowCostComponent::CurrentCost(const LevelEntity&) const {
    return baseCost;
}
int ElementalCostComponent::CurrentCost(const LevelEntity&) const {
    return baseCost;
}
int SpikesCostComponent::CurrentCost(const LevelEntity&) const {
    return baseCost;
}

void SawComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.sawComponent, this);
}
void SawComponent::OnCreate() {}
void SawComponent::OnPool() {}
void SawComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
}
void SawComponent::OnEnvironmentWillRemove(LevelEnvironment&) {}
void SawComponent::SyncedUpdate(int, int) {}
// A zero vector has no direction, so a caller must not normalise it without checking its length.
Vector2 SawComponent::DirectionVector() const {
    return {};
}
bool SawComponent::ShouldIgnoreAttack(const LevelEntity&) const {
    return false;
}

void RotatingSawComponent::OnPool() {}
void RotatingSawComponent::OnUnpooled() {
    EntityComponent::OnUnpooled();
}
void RotatingSawComponent::OnEnvironmentDidAdd(LevelEnvironment&) {}
void RotatingSawComponent::OnEnvironmentSetUpComplete() {}
void RotatingSawComponent::OnEnvironmentWillRemove(LevelEnvironment&) {}
void RotatingSawComponent::UpdateSawPosition() {}
Coordinate RotatingSawComponent::SawStartCoordinate() const {
    return {};
}
// The argument is ignored, so the tip stays at the local origin for each value passed.
// DesiredSawPosition does likewise.
Vector2 RotatingSawComponent::LocalRodTipPosition(float) const {
    return {};
}
Vector2 RotatingSawComponent::DesiredSawPosition(float) const {
    return {};
}

void AttackSystem::SyncedUpdate() {}
void AttackSystem::ResetSystem() {}
bool AttackSystem::ShouldInvokeAttack(const LevelEntity&, const LevelEntity&) const {
    return false;
}
// Keeps no record of the pair, so neither RemoveTarget has anything to undo, and calling them
// without an earlier AddTarget or twice in a row makes no difference.
void AttackSystem::AddTarget(LevelEntity&, LevelEntity&) {}
void AttackSystem::RemoveTarget(const LevelEntity&, const LevelEntity&) {}
void AttackSystem::RemoveTarget(const LevelEntity&) {}

void FollowSystem::SyncedUpdate() {}
void FollowSystem::ResetSystem() {}
// The follower isn't stored, so the system holds no pointer that could outlive it, and
// UntrackFollower may come at any time.
void FollowSystem::TrackFollower(FollowComponent&) {}
void FollowSystem::UntrackFollower(FollowComponent&) {}
void FollowSystem::QueueFollowerForUpdate(LevelEntity&) {}
void FollowSystem::DequeueFollowerFromUpdate(LevelEntity&) {}
void FollowSystem::QueueChangedFollowCostCoordinate(Coordinate) {}

} // namespace warren
