#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// A rabbit. The player controls only the one in LevelEnvironment::localPlayer. If nothing in the level has moved for
// some time, a rabbit gets bored, and later falls asleep.
class RabbitComponent : public EntityComponent {
public:
    int afkSeconds = 0; // seconds without movement until the rabbit falls asleep; 0 for never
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

// False if the entity isn't a rabbit.
bool IsAsleep(const LevelEntity& entity);

// True if the entity isn't a rabbit, so that other characters can always play their idle animations.
bool IsBored(const LevelEntity& entity);

} // namespace RabbitComponentExtensions

} // namespace warren
