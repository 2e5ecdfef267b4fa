#include "shell/levels/GameplaySceneNavBarActionSet.h"

#include "core/PlayerActionExtensions.h"
#include "shell/levels/ChosenKeys.h"

namespace warren {

GameplaySceneNavBarActionSet::GameplaySceneNavBarActionSet() {
    PlayerActionExtensions::AddControllerSelectBinding(toggleInfo);
    for (PlayerAction* action : All())
        ChosenKeys::ApplyTo(*action);
}

} // namespace warren
