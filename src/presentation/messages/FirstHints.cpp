#include "presentation/messages/FirstHints.h"

#include "engine/SceneObject.h"
#include "level/GameState.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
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

bool HoldsWhatHeWants(const LevelEntity& rabbit, const LevelEntity& crate) {
    return crate.containerComponent && !crate.containerComponent->SeenContents().empty() &&
           (&crate == GroundedComponentExtensions::GroundEntityToCenterTo(&rabbit, false) || Pushes(rabbit, crate));
}

bool StandsInItsWay(const LevelEntity& rabbit, const LevelEntity& skeleton) {
    return skeleton.entityName == "skeleton" && Pushes(rabbit, skeleton);
}

bool IsHisFriend(const LevelEntity& rabbit, const LevelEntity& charmed) {
    return &charmed != &rabbit && charmed.characterComponent && charmed.charmableComponent &&
           charmed.charmableComponent->isAffected && charmed.IsInEnvironment();
}

bool HasSpikes(const LevelView& level) {
    return std::ranges::any_of(
        level.Views(), [](const EntityView* view) { return view->entity->kind.IsObstacleType(ObstacleType::Spikes); });
}

constexpr std::string_view SpikesBreak = "Items/SPIKES_BREAK";

struct Hint {
    bool (*matters)(const LevelEntity& rabbit, const LevelEntity& other);
    float delay; // seconds, for what is said before
    std::string_view term;
    std::optional<Color> color;
    bool isSaidByRabbit;
};

const std::array Hints{
    Hint{HoldsWhatHeWants, 0, "Items/BREAK_OPEN", LevelMessages::Gold, true},
    Hint{StandsInItsWay, 0, "Skeleton/PUSHES", std::nullopt, false},
    Hint{IsHisFriend, 1.2f, "Effects/NUDGE_ME", LevelMessages::Charm, false},
};

} // namespace

void FirstHints::LateUpdate() {
    constexpr float Seconds = 2.5f;
    static_assert(Hints.size() == Count);
    const auto& level = *GetComponent<LevelView>();
    const LevelEntity* rabbit = level.Environment().localPlayer;
    if (!rabbit || level.Environment().gameState->roundResult.hintUsed) // he reads what his guide says
        return;
    for (size_t i = 0; i < Count; ++i) {
        if (_isGiven[i])
            continue;
        const Hint& hint = Hints[i];
        const auto other = std::ranges::find_if(
            level.Views(), [&](const EntityView* view) { return hint.matters(*rabbit, *view->entity); });
        _waited[i] = other == level.Views().end() ? 0 : _waited[i] + level.FrameSeconds();
        if (other == level.Views().end() || _waited[i] < hint.delay)
            continue;
        _isGiven[i] = true;
        const std::string_view term = hint.matters == HoldsWhatHeWants && HasSpikes(level) ? SpikesBreak : hint.term;
        GetComponent<LevelMessages>()->DisplayMessage(hint.isSaidByRabbit ? *rabbit : *(*other)->entity, term, Seconds,
                                                      hint.color);
    }
}

} // namespace warren
