#pragma once

#include "simulation/entities/LivingEntity.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

struct MoveOperation;

// Gives what the entity runs into a move of its own, instead of bouncing off it.
class PushComponent : public EntityComponent, public ISyncedUpdatable {
public:
    // By the present push, which lasts until the pusher's own move is over.
    std::vector<LivingEntity> entitiesBeingPushed;

    // Until the next tick.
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
    // Null when the other can't move.
    virtual std::shared_ptr<MoveOperation> MoveOperationForPush(LevelEntity& other) const;

    void Push(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation);
    bool IsPushing(const LevelEntity& other) const;
    void CompletePush() { entitiesBeingPushed.clear(); }

protected:
    virtual void QueuePushOperation(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation);

    // Throws the other ahead instead of walking it.
    std::shared_ptr<MoveOperation> RecoilOperationForPush(LevelEntity& other, Direction direction) const;

    // It moves towards the other, faces it, and doesn't push it yet.
    bool IsRunningInto(const LevelEntity& other) const;
};

} // namespace warren
