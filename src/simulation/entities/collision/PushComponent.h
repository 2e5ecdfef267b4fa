#pragma once

#include "simulation/entities/LivingEntity.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

struct MoveOperation;

// Makes an entity push others that it runs into, instead of bouncing off them.
class PushComponent : public EntityComponent, public ISyncedUpdatable {
public:
    // The entities that are being pushed now. Cleared when the pusher's own step has ended.
    std::vector<LivingEntity> entitiesBeingPushed;

    // Whether the entity can't push others until the next tick.
    bool preventPushUntilNextFrame = false;

    std::string pushSound;
    LevelEntityEvent onPush;

    static const Record<PushComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.pushComponent, this); }
    void OnPool() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !preventPushUntilNextFrame; }

    void PreventPushUntilNextFrame();
    virtual bool ShouldPushEntity(const LevelEntity& other) const;
    // Null if the other entity can't move.
    virtual std::shared_ptr<MoveOperation> MoveOperationForPush(LevelEntity& other) const;

    void Push(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation);
    bool IsPushing(const LevelEntity& other) const;
    void CompletePush() { entitiesBeingPushed.clear(); }

protected:
    virtual void QueuePushOperation(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation);

    // The step for a push that throws the other entity ahead, instead of letting it walk.
    std::shared_ptr<MoveOperation> RecoilOperationForPush(LevelEntity& other, Direction direction) const;

    // Whether this entity moves towards the other one, faces it, and isn't pushing it yet.
    bool IsRunningInto(const LevelEntity& other) const;
};

} // namespace warren
