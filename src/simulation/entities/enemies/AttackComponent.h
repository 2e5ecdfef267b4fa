#pragma once

#include "core/Direction.h"
#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <functional>
#include <string>

namespace warren {

class AttackSensor;
class ColliderComponent;

// Lets an entity destroy others. An attack runs from AttackInDirection() to EndAttack(). During the attack, the entity
// destroys what its body touches. For a part of that time it also destroys what its destroy sensor touches: the
// collider on the child object named "destroySensor".
//
// Set `isAttacking` in the template of entities that are always dangerous, such as saws.
class AttackComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    bool isAttacking = false;

    // Whether the entity's body destroys what it touches during an attack.
    bool attacksOnContact = true;

    // In gameplay ticks since the start of the attack. If `attackDurationInTicks` is 0, the attack lasts
    // until EndAttack() is called.
    int attackDurationInTicks = 0;
    int attackOnTick = 0;
    int attackOffTick = 0;

    std::string attackHitSound;

    // Both may be null.
    AttackSensor* attackSensor = nullptr;
    ColliderComponent* destroySensor = nullptr;

    Event<> onAttackWillStart;

    // Another component of the entity may set this, to spare certain entities. Set once, when the entity is created.
    std::function<bool(const LevelEntity&)> shouldIgnoreAttack;

    static const Record<AttackComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.attackComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isAttacking || (attackDurationInTimeScaledTicks == 0 && !destroySensor); }
    int32_t StateHash() const override;
    std::string StateDescription() const override;

    // Whether the other entity is harder than this one, and so can't be destroyed by it. False if
    // either has no hardness.
    bool IsTooHard(const LevelEntity& other) const;

    // Whether this entity should start to attack the other one.
    bool ShouldAttackEntity(const LevelEntity& other) const;
    // Whether a running attack would destroy the other entity on touching it.
    bool ShouldActiveAttackDestroyEntity(const LevelEntity& other) const;
    // Whether the running attack touches the other entity now, and will destroy it.
    bool IsQueuedToDestroyEntity(const LevelEntity& other) const;

    // Whether the running attack can destroy anything now.
    bool IsDestroying() const { return (attacksOnContact && isAttacking) || IsDestroySensorActive(); }

    virtual Direction DirectionForAttack(const LevelEntity& other) const;
    virtual bool CanAttack() const;

    // `triggerer` is the entity that made this one attack, or null.
    virtual void AttackInDirection(Direction direction, LevelEntity* triggerer = nullptr);
    virtual void EndAttack();

protected:
    virtual bool ShouldAttackEntityDefault(const LevelEntity& other) const;

    // Whether an attacker that needs firm ground can attack now: not while it is moving, spawning,
    // frozen or off the ground.
    bool IsReadyOnGround() const;
    bool IsDestroySensorActive() const;

    int timeScaledTicksSinceAttack = 0;

    // `attackDurationInTicks`, `attackOnTick` and `attackOffTick`, converted to time-scaled ticks.
    int attackDurationInTimeScaledTicks = 0;
    int attackOnTimeScaledTick = 0;
    int attackOffTimeScaledTick = 0;

private:
    void OnStuck();

    bool _isAttackingByDefault = false;
    bool _attacksOnContactByDefault = false;
    bool _isDestroySensorActiveByDefault = false;
};

namespace AttackComponentExtensions {

void PlayAttackHitSoundIfNeeded(const LevelEntity* entity);

} // namespace AttackComponentExtensions

} // namespace warren
