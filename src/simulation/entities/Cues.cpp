/*
 * Turns short calls from the simulation into Cue values and passes them to the environment of the
 * entity. All functions end in Raise(), which drops cues that nobody could receive or that have no
 * name. Fields that a function doesn't set keep the defaults from Cue.
 */
#include "simulation/entities/Cues.h"

#include "simulation/LevelEnvironment.h"

namespace warren::Cues {

namespace {

void Raise(const Cue& cue) {
    // Pooled entities have no environment, so callers needn't check whether the entity is still in
    // a level.
    if (cue.entity->environment && !cue.name.empty())
        cue.entity->environment->RaiseCue(cue);
}

} // namespace

void Tell(Cue::Kind kind, const LevelEntity& entity, std::string_view name) {
    Tell(kind, entity, name, entity.WorldCenter());
}

void Tell(Cue::Kind kind, const LevelEntity& entity, std::string_view name, Vector2 position) {
    Raise({.kind = kind, .entity = &entity, .name = name, .position = position});
}

void ThrowParticles(const LevelEntity& entity, std::string_view name, Direction direction) {
    Raise({.kind = Cue::Kind::Particles,
           .entity = &entity,
           .name = name,
           .position = entity.WorldCenter(),
           .direction = direction});
}

// Only this overload has a default for its last parameter, so a call with just an entity and a
// term ends up here, with no element.
void ShowMessage(const LevelEntity& entity, std::string_view term, ElementalType element) {
    Raise({.kind = Cue::Kind::Message,
           .entity = &entity,
           .name = term,
           .position = entity.WorldCenter(),
           .element = element});
}

void ShowMessage(const LevelEntity& entity, std::string_view term, float seconds) {
    Raise({.kind = Cue::Kind::Message,
           .entity = &entity,
           .name = term,
           .position = entity.WorldCenter(),
           .seconds = seconds});
}

void ShowMessage(const LevelEntity& entity, std::string_view message, Cue::MessageKind kind) {
    Raise({.kind = Cue::Kind::Message,
           .entity = &entity,
           .name = message,
           .position = entity.WorldCenter(),
           .messageKind = kind});
}

} // namespace warren::Cues
