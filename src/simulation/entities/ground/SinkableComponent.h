#pragma once

#include "simulation/entities/EntityComponent.h"

#include <functional>
#include <string_view>

namespace warren {

// Lets an entity sink slowly. It is destroyed once it has gone under.
class SinkableComponent : public EntityComponent, public ISyncedUpdatable {
public:
    using Completion = std::function<void()>;

    bool isSinking = false;
    bool alwaysSink = false;       // if true, sinks in lava, too, where other entities burn
    bool alwaysLongWait = false;   // if false, the local player sinks in half the time
    int animationTickOverride = 0; // if above 0, the duration of the sinking in ticks

    static const Record<SinkableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.sinkableComponent, this); }
    void OnPool() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isSinking || !_onVanishComplete; }

    // Calls `onVanishComplete` once, when the entity has gone under. A second call changes nothing.
    void SinkAndVanish(Completion onVanishComplete);

private:
    int WaitInTicks(std::string_view vanishAnimation) const;

    int _ticksUntilVanishComplete = 0;
    Completion _onVanishComplete;
};

// Both functions accept null.
namespace SinkableComponentExtensions {

bool ShouldSink(const LevelEntity* entity);
bool IsSinking(const LevelEntity* entity);

} // namespace SinkableComponentExtensions

} // namespace warren
