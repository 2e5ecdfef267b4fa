#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// A rabbit; which of them the player steers is LevelEnvironment::localPlayer. It gets bored, and then falls asleep,
// when nothing in the level has moved for long.
class RabbitComponent : public EntityComponent {
public:
    int afkSeconds = 0; // 0: it never sleeps
    int longIdleSeconds = 0;

    static const Record<RabbitComponent>& Settings();

    void OnCreate() override;
    void OnUnpooled() override;
    void OnPool() override;

    bool IsAsleep() const;
    bool IsBored() const;

private:
    bool HasIdledFor(int seconds) const;
    void OnPush(LevelEntity& other);

    int _lastMoveTick = 0;
    Subscription _moves;
};

namespace RabbitComponentExtensions {

// False for what is no rabbit.
bool IsAsleep(const LevelEntity& entity);

// Whoever is no rabbit needs no reason to stretch.
bool IsBored(const LevelEntity& entity);

} // namespace RabbitComponentExtensions

} // namespace warren
