#include "simulation/entities/Cues.h"

#include "simulation/LevelEnvironment.h"

namespace warren::Cues {

void Tell(Cue::Kind kind, const LevelEntity& entity, std::string_view name) {
    Tell(kind, entity, name, entity.WorldCenter());
}

void Tell(Cue::Kind kind, const LevelEntity& entity, std::string_view name, Vector2 position) {
    if (entity.environment && !name.empty())
        entity.environment->RaiseCue({kind, &entity, name, position});
}

void ThrowParticles(const LevelEntity& entity, std::string_view name, Direction direction) {
    if (entity.environment && !name.empty())
        entity.environment->RaiseCue({.kind = Cue::Kind::Particles,
                                      .entity = &entity,
                                      .name = name,
                                      .position = entity.WorldCenter(),
                                      .direction = direction});
}

void ShowMessage(const LevelEntity& entity, std::string_view term, ElementalType element) {
    if (entity.environment && !term.empty())
        entity.environment->RaiseCue({Cue::Kind::Message, &entity, term, entity.WorldCenter(), element});
}

void ShowMessage(const LevelEntity& entity, std::string_view term, float seconds) {
    if (entity.environment)
        entity.environment->RaiseCue(
            {Cue::Kind::Message, &entity, term, entity.WorldCenter(), ElementalType::None, seconds});
}

void ShowMessage(const LevelEntity& entity, std::string_view message, Cue::MessageKind kind) {
    if (entity.environment && !message.empty())
        entity.environment->RaiseCue({.kind = Cue::Kind::Message,
                                      .entity = &entity,
                                      .name = message,
                                      .position = entity.WorldCenter(),
                                      .messageKind = kind});
}

} // namespace warren::Cues
