#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// A lock that the local player can open by using up a key.
class LockComponent : public EntityComponent {
public:
    std::string key; // name of the item that opens the lock
    std::string unlockSound;
    std::string lockedSound;

    static const Record<LockComponent>& Settings();

    void OnCreate() override;

private:
    void AttemptUnlock(LevelEntity& other);
    void PlayNoKeyAnimation() const;
};

} // namespace warren
