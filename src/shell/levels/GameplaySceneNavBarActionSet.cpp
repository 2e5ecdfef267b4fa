/*
 * Gives toggleInfo a controller binding, because its initializer lists only a keyboard key.
 */
#include "shell/levels/GameplaySceneNavBarActionSet.h"

#include "core/PlayerActionExtensions.h"

namespace warren {

GameplaySceneNavBarActionSet::GameplaySceneNavBarActionSet() {
    PlayerActionExtensions::AddControllerSelectBinding(toggleInfo);
}

} // namespace warren
