#pragma once

#include "core/Direction.h"
#include "engine/Vector.h"
#include "level/TileObjectKind.h"

#include <string_view>

namespace warren {

class LevelEntity;

// A sound or a visual effect that doesn't influence the round. The simulation reports it through
// LevelEnvironment::onCue, whether or not it is played or drawn.
struct Cue {
    enum class Kind { Sound, LoopingSound, EndOfLoopingSound, Particles, Decal, Message, Shake, Tileset };

    enum class MessageKind { Plain, PickUp, Count, CompleteCount };

    Kind kind;
    const LevelEntity* entity;
    std::string_view name;                       // name of the sound or effect; only valid while listeners run
    Vector2 position;                            // in world units
    ElementalType element = ElementalType::None; // the element that a message is about
    float seconds = 0;                           // how long a message is shown; 0 for the default time
    Direction direction = Direction::None;       // direction in which particles fly; None for the default
    MessageKind messageKind = MessageKind::Plain;
};

// Each function reports one cue, at the entity's position unless another is given. They do nothing if the entity
// is in no level or the name is empty.
namespace Cues {

void Tell(Cue::Kind kind, const LevelEntity& entity, std::string_view name);
void Tell(Cue::Kind kind, const LevelEntity& entity, std::string_view name, Vector2 position);

inline void PlaySound(const LevelEntity& entity, std::string_view name) {
    Tell(Cue::Kind::Sound, entity, name);
}
inline void SpawnParticles(const LevelEntity& entity, std::string_view name) {
    Tell(Cue::Kind::Particles, entity, name);
}
void ThrowParticles(const LevelEntity& entity, std::string_view name, Direction direction);
void ShowMessage(const LevelEntity& entity, std::string_view term, ElementalType element = ElementalType::None);
void ShowMessage(const LevelEntity& entity, std::string_view term, float seconds);
void ShowMessage(const LevelEntity& entity, std::string_view message, Cue::MessageKind kind);

} // namespace Cues

} // namespace warren
