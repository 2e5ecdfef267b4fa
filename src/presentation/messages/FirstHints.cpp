/*
 * Looks each frame for an entity near the rabbit that matches an entry in a table of conditions
 * and terms, and shows the first term that hasn't been told. The reading time of that message then
 * blocks further hints, so they come one after another. _told belongs to this component, while
 * isNew lets the owner rule out hints that the player knows from before.
 */
#include "presentation/messages/FirstHints.h"

#include "core/ReadingTime.h"
#include "engine/text/Terms.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

namespace warren {

namespace {

struct Hint {
    bool (*isAbout)(const LevelEntity& entity);
    std::string_view term;
};

// The order is the priority: if an entity matches several entries, the earliest untold one is
// shown, and the next has to wait until the reading time is over. The two entries for followers
// exclude each other at any moment, but one entity can cause both in turn. They rely on every
// entity with a followComponent also having a charmableComponent.
constexpr Hint Hints[] = {
    {[](const LevelEntity& entity) {
         return entity.containerComponent && !entity.containerComponent->SeenContents().empty();
     },
     "Items/BREAK_OPEN"},
    {[](const LevelEntity& entity) {
         return GroundComponentExtensions::GetGroundType(&entity) == GroundType::Breakable;
     },
     "Ground/BREAKS"},
    {[](const LevelEntity& entity) { return entity.entityName == "spiderweb"; }, "Web/HOP_AGAIN"},
    {[](const LevelEntity& entity) { return entity.kind.IsObstacleType(ObstacleType::Plate); },
     "Plate/WORKS_WHILE_PRESSED"},
    {[](const LevelEntity& entity) { return entity.entityName == "bomb"; }, "Bomb/BUMP_LIGHTS"},
    {[](const LevelEntity& entity) { return entity.followComponent && !entity.charmableComponent->isAffected; },
     "Guard/CHASES"},
    {[](const LevelEntity& entity) { return entity.followComponent && entity.charmableComponent->isAffected; },
     "Effects/NUDGE_ME"},
    {[](const LevelEntity& entity) {
         return GroundComponentExtensions::IsGround(&entity) &&
                PositionalMovementComponentExtensions::HasActivePositionalMovement(&entity);
     },
     "Ground/HOP_ON"},
};

} // namespace

void FirstHints::LateUpdate() {
    constexpr float Near = 3.2f; // in tiles
    const auto& level = *GetComponent<LevelView>();
    const LevelEntity* rabbit = level.Environment().localPlayer;
    // Counts down even while there is no rabbit, so waiting for a new one uses up the reading
    // time.
    _secondsToRead -= level.FrameSeconds();
    if (_secondsToRead > 0 || !rabbit || !level.Environment().IsSpawnComplete() ||
        DestroyComponentExtensions::IsDestroyed(rabbit))
        return;
    for (const EntityView* view : level.Views()) {
        // Takes the first match in the order of the views, not the nearest. An entity with nothing
        // new to tell doesn't end the search.
        if (rabbit->DistanceTo(*view->entity) < Near && TellAbout(*view->entity))
            return;
    }
}

// Shows the first hint about this entity that the player hasn't seen yet. Returns false if there is none.
bool FirstHints::TellAbout(const LevelEntity& entity) {
    for (const auto& [isAbout, term] : Hints) {
        // The order of these tests matters. A term enters _told only once an entity matches it,
        // and before isNew is asked, so isNew hears of each term at most once. A term it rejects
        // counts as told, and the search goes on with the next entry.
        if (!isAbout(entity) || !_told.insert(term).second || (isNew && !isNew(term)))
            continue;
        // Measures the text that the term stands for, not its key. The same time sets how long the
        // message stays and when the next hint may come.
        _secondsToRead = SecondsToRead(GetComponent<LevelView>()->GetMedia().GetTerms().Get(term));
        GetComponent<LevelMessages>()->DisplayMessage(entity, term, _secondsToRead);
        return true;
    }
    return false;
}

} // namespace warren
