#include "presentation/messages/FirstHints.h"

#include "engine/SceneObject.h"
#include "level/GameState.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/messages/LevelMessages.h"
#include "presentation/signs/GuardReach.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/BurnableComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>

namespace warren {

namespace {

// Even if it doesn't give way.
bool Pushes(const LevelEntity& rabbit, const LevelEntity& other) {
    const MoveOperation* own = MovementComponentExtensions::CurrentMoveOperation(&rabbit);
    const MoveOperation* pushed = MovementComponentExtensions::CurrentMoveOperation(&other);
    return (own && own->mover == &other) || (pushed && pushed->mover == &rabbit);
}

bool IsFrozenOrDying(const LevelEntity& other) {
    return FreezableComponentExtensions::IsAnimationFrozen(&other) || BurnableComponentExtensions::IsBurning(&other) ||
           DestroyComponentExtensions::IsDestroyed(&other);
}

bool OpensByTouch(const LevelEntity& rabbit, const LevelEntity& crate) {
    return ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Bomb) ||
           (crate.burnableComponent && crate.burnableComponent->ShouldAffectByEntity(rabbit));
}

bool IsPushedOffLand(const LevelEntity& crate) {
    const MoveOperation* pushed = MovementComponentExtensions::CurrentMoveOperation(&crate);
    return pushed && pushed->IsProjectedOffLand();
}

bool HoldsWhatHeWants(const LevelEntity& rabbit, const LevelEntity& crate) {
    return crate.containerComponent && !crate.containerComponent->SeenContents().empty() && !IsFrozenOrDying(crate) &&
           !OpensByTouch(rabbit, crate) && !IsPushedOffLand(crate) &&
           (&crate == GroundedComponentExtensions::GroundEntityToCenterTo(&rabbit, false) || Pushes(rabbit, crate));
}

bool StandsInItsWay(const LevelEntity& rabbit, const LevelEntity& skeleton) {
    return skeleton.entityName == "skeleton" && !IsFrozenOrDying(skeleton) && Pushes(rabbit, skeleton);
}

bool CanBeSentOff(const LevelEntity&, const LevelEntity& charmed) {
    return charmed.kind.materialType == MaterialType::Enemy && charmed.charmableComponent &&
           charmed.charmableComponent->isAffected && charmed.IsInEnvironment() && !IsFrozenOrDying(charmed) &&
           !charmed.isMoving && !charmed.groundedComponent->isStuck;
}

// Once it floats, they can't reach it any more.
bool IsBrokenBySpikes(const LevelView& level, const LevelEntity& crate) {
    return !GroundComponentExtensions::IsGround(&crate) &&
           std::ranges::any_of(level.Views(), [&](const EntityView* view) {
               return view->entity->kind.IsObstacleType(ObstacleType::Spikes) &&
                      crate.destroyComponent->ShouldDestroyByEntity(*view->entity);
           });
}

struct Hint {
    bool (*matters)(const LevelEntity& rabbit, const LevelEntity& other);
    float delay; // seconds, for what is said before
    std::string_view term;
    std::string_view termBySpikes; // where they break the other; empty for the same
    std::optional<Color> color;
};

const std::array Hints{
    Hint{HoldsWhatHeWants, 0, "Items/BREAK_OPEN", "Items/SPIKES_BREAK", LevelMessages::Gold},
    Hint{StandsInItsWay, 0, "Skeleton/PUSHES", "", std::nullopt},
    Hint{GuardReach::IsShownTo, 1.2f, "Guard/CHASES", "", std::nullopt},
    Hint{CanBeSentOff, 1.2f, "Effects/NUDGE_ME", "", LevelMessages::Charm},
};

} // namespace

void FirstHints::LateUpdate() {
    static_assert(Hints.size() == Count);
    const auto& level = *GetComponent<LevelView>();
    const LevelEntity* rabbit = level.Environment().localPlayer;
    if (!rabbit || level.Environment().gameState->roundResult.hintUsed) // he reads what his guide says
        return;
    std::array<const LevelEntity*, Count> others{};
    for (const EntityView* view : level.Views()) {
        for (size_t i = 0; i < Count; ++i) {
            if (!_isGiven[i] && !others[i] && Hints[i].matters(*rabbit, *view->entity))
                others[i] = view->entity;
        }
    }
    for (size_t i = 0; i < Count; ++i) {
        _waited[i] = others[i] ? _waited[i] + level.FrameSeconds() : 0;
        if (others[i] && _waited[i] >= Hints[i].delay)
            Give(i, *others[i]);
    }
}

void FirstHints::Give(size_t index, const LevelEntity& other) {
    const Hint& hint = Hints[index];
    const bool isBySpikes = !hint.termBySpikes.empty() && IsBrokenBySpikes(*GetComponent<LevelView>(), other);
    GetComponent<LevelMessages>()->Explain(other, isBySpikes ? hint.termBySpikes : hint.term, hint.color);
    _isGiven[index] = true;
}

} // namespace warren
