#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Opens for the local player, who spends a key on it.
class LockComponent : public EntityComponent {
public:
    std::string key; // the name of the item
    std::string unlockSound;
    std::string lockedSound;

    static const Record<LockComponent>& Settings();

    void OnCreate() override;

private:
    void AttemptUnlock(LevelEntity& other);
    void PlayNoKeyAnimation() const;
};

} // namespace warren
