/*
 * Raises a cue at the centre of an entity, provided that it has an environment and a name.
 */
#include "entities/Cues.h"

#include "simulation/LevelEnvironment.h"

namespace warren::Cues {

void Tell(Cue::Kind kind, const LevelEntity& entity, std::string_view name) {
    if (entity.environment && !name.empty())
        entity.environment->onCue.Raise({kind, &entity, name, entity.WorldCenter()});
}

} // namespace warren::Cues
