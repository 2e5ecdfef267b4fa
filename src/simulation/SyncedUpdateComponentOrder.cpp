/*
 * Holds one fixed table of component classes, in which the position of an entry is the position of
 * its class in the update order. RowOf searches the table by type and NameOf reads it by position,
 * so the two are inverse views of the same list. The table is built once, on first use, and
 * doesn't change afterwards.
 */
#include "simulation/SyncedUpdateComponentOrder.h"

#include <algorithm>
#include <array>
#include <vector>

namespace warren {

// Declarations are enough here, because the table needs only a type index for each class and not
// its definition. They have to stand directly in namespace warren: inside the nested namespace
// they would declare new, unrelated classes, and RowOf would no longer find the real ones.
class ArrowDestroyComponent;
class AttackComponent;
class BombFreezableComponent;
class BombMovementComponent;
class BombTriggerComponent;
class BreakableGroundTriggerComponent;
class BurnableComponent;
class CharacterMovementComponent;
class CharmableComponent;
class CooldownComponent;
class DestroyComponent;
class EasingComponent;
class EffectComponent;
class EndGoalTriggerComponent;
class EnemyCharmableComponent;
class EnemyFreezableComponent;
class EnemyMovementComponent;
class FreezableComponent;
class GoatAttackComponent;
class GroundBurnableComponent;
class GroundPositionalMovementComponent;
class GroundedComponent;
class LevelEntity;
class LeverSwitchComponent;
class LockTriggerComponent;
class MovementComponent;
class OneOffAnimationComponent;
class OneOffParticleComponent;
class PaddleComponent;
class PaddlePushComponent;
class PistonComponent;
class PoisonableComponent;
class PositionTracker;
class PositionalMovementComponent;
class ProjectileDestroyComponent;
class PushComponent;
class RabbitPushComponent;
class RotationalMovementComponent;
class SawComponent;
class SawDestroyComponent;
class SawRotationalMovementComponent;
class SinkableComponent;
class SkeletonAnimationComponent;
class SkeletonComponent;
class SkeletonPushComponent;
class SnowmanAttackComponent;
class SnowmanPushComponent;
class SpikesAttackComponent;
class SpriteAnimationComponent;
class SwitchComponent;
class ToggleEngineComponent;
class TurretAttackComponent;
class TurretComponent;
class TurretRotationalMovementComponent;

namespace SyncedUpdateComponentOrder {

namespace {

// One entry of the table. The name is a view of a string literal, so it stays valid for the whole
// run.
struct Row {
    ComponentTypeIndex type;
    std::string_view name;
};

// T can't be deduced from the argument, so each call names the class twice, once as a type and
// once as text. Change both together when a class is renamed.
template<class T> Row MakeRow(std::string_view name) {
    return {ComponentTypeIndexOf<T>(), name};
}

// Returns the same array on each call. The local static is initialised by the first call, so the
// table is ready even if that call comes from the initialisation of another static object.
const std::array<Row, RowCount>& Rows() {
    // The place in this list is the row number: PositionTracker is 0, SkeletonAnimationComponent
    // is 1 and LevelEntity, the last, is 53. Inserting, removing or swapping a line therefore
    // renumbers the rows behind it. A further class also needs a higher RowCount, because the
    // array doesn't compile with more entries than that. Similar names follow no common rule:
    // PushComponent comes before RabbitPushComponent, but DestroyComponent comes after
    // SawDestroyComponent.
    static const std::array<Row, RowCount> All = {{
        MakeRow<PositionTracker>("PositionTracker"),
        MakeRow<SkeletonAnimationComponent>("SkeletonAnimationComponent"),
        MakeRow<SpriteAnimationComponent>("SpriteAnimationComponent"),
        MakeRow<EffectComponent>("EffectComponent"),
        MakeRow<GroundedComponent>("GroundedComponent"),
        MakeRow<BurnableComponent>("BurnableComponent"),
        MakeRow<GroundBurnableComponent>("GroundBurnableComponent"),
        MakeRow<FreezableComponent>("FreezableComponent"),
        MakeRow<EnemyFreezableComponent>("EnemyFreezableComponent"),
        MakeRow<BombFreezableComponent>("BombFreezableComponent"),
        MakeRow<PoisonableComponent>("PoisonableComponent"),
        MakeRow<CharmableComponent>("CharmableComponent"),
        MakeRow<EnemyCharmableComponent>("EnemyCharmableComponent"),
        MakeRow<CooldownComponent>("CooldownComponent"),
        MakeRow<PushComponent>("PushComponent"),
        MakeRow<RabbitPushComponent>("RabbitPushComponent"),
        MakeRow<SnowmanPushComponent>("SnowmanPushComponent"),
        MakeRow<SkeletonPushComponent>("SkeletonPushComponent"),
        MakeRow<PaddlePushComponent>("PaddlePushComponent"),
        MakeRow<ToggleEngineComponent>("ToggleEngineComponent"),
        MakeRow<EndGoalTriggerComponent>("EndGoalTriggerComponent"),
        MakeRow<BreakableGroundTriggerComponent>("BreakableGroundTriggerComponent"),
        MakeRow<BombTriggerComponent>("BombTriggerComponent"),
        MakeRow<LockTriggerComponent>("LockTriggerComponent"),
        MakeRow<LeverSwitchComponent>("LeverSwitchComponent"),
        MakeRow<SwitchComponent>("SwitchComponent"),
        MakeRow<TurretComponent>("TurretComponent"),
        MakeRow<PistonComponent>("PistonComponent"),
        MakeRow<AttackComponent>("AttackComponent"),
        MakeRow<GoatAttackComponent>("GoatAttackComponent"),
        MakeRow<SnowmanAttackComponent>("SnowmanAttackComponent"),
        MakeRow<TurretAttackComponent>("TurretAttackComponent"),
        MakeRow<SpikesAttackComponent>("SpikesAttackComponent"),
        MakeRow<SawComponent>("SawComponent"),
        MakeRow<PaddleComponent>("PaddleComponent"),
        MakeRow<OneOffAnimationComponent>("OneOffAnimationComponent"),
        MakeRow<OneOffParticleComponent>("OneOffParticleComponent"),
        MakeRow<SinkableComponent>("SinkableComponent"),
        MakeRow<ArrowDestroyComponent>("ArrowDestroyComponent"),
        MakeRow<ProjectileDestroyComponent>("ProjectileDestroyComponent"),
        MakeRow<SawDestroyComponent>("SawDestroyComponent"),
        MakeRow<DestroyComponent>("DestroyComponent"),
        MakeRow<SkeletonComponent>("SkeletonComponent"),
        MakeRow<MovementComponent>("MovementComponent"),
        MakeRow<CharacterMovementComponent>("CharacterMovementComponent"),
        MakeRow<EnemyMovementComponent>("EnemyMovementComponent"),
        MakeRow<BombMovementComponent>("BombMovementComponent"),
        MakeRow<RotationalMovementComponent>("RotationalMovementComponent"),
        MakeRow<TurretRotationalMovementComponent>("TurretRotationalMovementComponent"),
        MakeRow<SawRotationalMovementComponent>("SawRotationalMovementComponent"),
        MakeRow<PositionalMovementComponent>("PositionalMovementComponent"),
        MakeRow<GroundPositionalMovementComponent>("GroundPositionalMovementComponent"),
        MakeRow<EasingComponent>("EasingComponent"),
        MakeRow<LevelEntity>("LevelEntity"),
    }};
    return All;
}

} // namespace

// Compares for the exact type, so a class that is missing from the table gets an empty result even
// if its base class is listed. The search is linear and looks at all 54 rows before it gives up.
std::optional<size_t> RowOf(ComponentTypeIndex type) {
    const auto& rows = Rows();
    const auto row = std::find_if(rows.begin(), rows.end(), [type](const Row& entry) { return entry.type == type; });
    if (row == rows.end())
        return {};
    // The distance from the start is the row number, for example 3 for EffectComponent. It can't
    // be negative, so the cast to an unsigned type keeps its value.
    return static_cast<size_t>(row - rows.begin());
}

// The row must be below RowCount, as each value that RowOf returns is. The index isn't checked
// here.
std::string_view NameOf(size_t row) {
    return Rows()[row].name;
}

} // namespace SyncedUpdateComponentOrder

} // namespace warren
