#pragma once

#include "core/Direction.h"
#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <functional>
#include <string>

namespace warren {

class AttackSensor;
class ColliderComponent;

// Lets an entity destroy others. An attack runs from AttackInDirection to EndAttack. While it does, the entity destroys
// what its own body touches and, within a window of ticks, what its destroy sensor touches: a collider on the child
// object named "destroySensor".
//
// On its own it is the attack of what is dangerous all the time, like a saw: give it `isAttacking` in the template.
class AttackComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    bool isAttacking = false;

    // While attacking, the body destroys too.
    bool attacksOnContact = true;

    // In gameplay ticks since the attack began. Without a duration an attack ends only when something ends it.
    int attackDurationInTicks = 0;
    int attackOnTick = 0;
    int attackOffTick = 0;

    std::string attackHitSound;

    // Either may be missing.
    AttackSensor* attackSensor = nullptr;
    ColliderComponent* destroySensor = nullptr;

    Event<> onAttackWillStart;

    // A component beside this one may spare entities from the attack. Set once, when the entity is created.
    std::function<bool(const LevelEntity&)> shouldIgnoreAttack;

    static const Record<AttackComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.attackComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isAttacking || (attackDurationInTimeScaledTicks == 0 && !destroySensor); }
    int32_t StateHash() const override;
    std::string StateDescription() const override;

    // To be destroyed by this entity. What has no hardness never is.
    bool IsTooHard(const LevelEntity& other) const;

    // Whether to start an attack against the entity.
    bool ShouldAttackEntity(const LevelEntity& other) const;
    // Whether a running attack destroys the entity once it reaches it.
    bool ShouldActiveAttackDestroyEntity(const LevelEntity& other) const;
    // Whether the running attack reaches the entity now, and destroys it.
    bool IsQueuedToDestroyEntity(const LevelEntity& other) const;

    // Whether the running attack can destroy anything now.
    bool IsDestroying() const { return (attacksOnContact && isAttacking) || IsDestroySensorActive(); }

    virtual Direction DirectionForAttack(const LevelEntity& other) const;
    virtual bool CanAttack() const;

    // The triggerer is who made this entity attack, if anybody did.
    virtual void AttackInDirection(Direction direction, LevelEntity* triggerer = nullptr);
    virtual void EndAttack();

protected:
    virtual bool ShouldAttackEntityDefault(const LevelEntity& other) const;

    // For those that need a firm stand: neither moving nor hindered in any way.
    bool IsReadyOnGround() const;
    bool IsDestroySensorActive() const;

    // Since the attack began.
    int timeScaledTicksSinceAttack = 0;

    // The three numbers of ticks above, twice.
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
