/*
 * Watches each frame for the local player standing on or pushing a container whose seen contents
 * aren't empty, and then shows one message above the rabbit. After that, the flag ends every later
 * call early. It needs a LevelView and a LevelMessages on the same object.
 */
#include "presentation/messages/ContentsHint.h"

#include "engine/SceneObject.h"
#include "level/GameState.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

namespace {

// Even if it doesn't give way.
bool Pushes(const LevelEntity& rabbit, const LevelEntity& crate) {
    const MoveOperation* own = MovementComponentExtensions::CurrentMoveOperation(&rabbit);
    const MoveOperation* pushed = MovementComponentExtensions::CurrentMoveOperation(&crate);
    // Either side may hold the operation: the rabbit's may name the crate as its mover, or the
    // crate's may name the rabbit. An entity without a current operation has null here.
    return (own && own->mover == &crate) || (pushed && pushed->mover == &rabbit);
}

} // namespace

void ContentsHint::LateUpdate() {
    constexpr float Seconds = 2.5f;
    const auto& level = *GetComponent<LevelView>();
    const LevelEntity* rabbit = level.Environment().localPlayer;
    const bool isLed = level.Environment().gameState->roundResult.hintUsed; // and reads what his guide says
    // Being led doesn't set _isGiven, so the hint can still appear in a later round without a
    // guide.
    if (_isGiven || !rabbit || isLed)
        return;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(rabbit, false);
    _isGiven = std::ranges::any_of(level.Views(), [&](const EntityView* view) {
        const LevelEntity& crate = *view->entity;
        // A null ground matches no crate, because the address of a crate is never null.
        return crate.containerComponent && (&crate == ground || Pushes(*rabbit, crate)) &&
               !crate.containerComponent->SeenContents().empty();
    });
    if (_isGiven)
        GetComponent<LevelMessages>()->DisplayMessage(*rabbit, "Items/BREAK_OPEN", Seconds, LevelMessages::Gold);
}

} // namespace warren
