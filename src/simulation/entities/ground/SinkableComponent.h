#pragma once

#include "simulation/entities/EntityComponent.h"

#include <functional>
#include <string_view>

namespace warren {

// Takes its time to go under, and is destroyed at the end of it.
class SinkableComponent : public EntityComponent, public ISyncedUpdatable {
public:
    using Completion = std::function<void()>;

    bool isSinking = false;
    bool alwaysSink = false;       // in lava too
    bool alwaysLongWait = false;   // the local player waits as long as anybody else
    int animationTickOverride = 0; // above 0: the length of the wait

    static const Record<SinkableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.sinkableComponent, this); }
    void OnPool() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isSinking || !_onVanishComplete; }

    // The completion runs once, when the entity has gone under. A second call changes nothing.
    void SinkAndVanish(Completion onVanishComplete);

private:
    int WaitInTicks(std::string_view vanishAnimation) const;

    int _ticksUntilVanishComplete = 0;
    Completion _onVanishComplete;
};

// Both bear null.
namespace SinkableComponentExtensions {

bool ShouldSink(const LevelEntity* entity);
bool IsSinking(const LevelEntity* entity);

} // namespace SinkableComponentExtensions

} // namespace warren
