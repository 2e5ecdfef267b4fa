#pragma once

#include "core/Direction.h"
#include "engine/Vector.h"
#include "level/TileObjectKind.h"

#include <string_view>

namespace warren {

class LevelEntity;

// Something to be seen or heard that changes nothing in the round. The simulation only tells it, through
// LevelEnvironment::onCue; whether anybody draws or plays it makes no difference.
struct Cue {
    enum class Kind { Sound, LoopingSound, EndOfLoopingSound, Particles, Decal, Message, Shake, Tileset };

    enum class MessageKind { Plain, PickUp, Count, CompleteCount };

    Kind kind;
    const LevelEntity* entity;
    std::string_view name;                       // of the sound, the particles...; only valid while the cue is told
    Vector2 position;                            // in the world
    ElementalType element = ElementalType::None; // that it is about
    float seconds = 0;                           // that a message stays; 0 for as long as others
    Direction direction = Direction::None;       // in which particles fly; None as their effect says
    MessageKind messageKind = MessageKind::Plain;
};

// Each tells one cue, at the entity's place unless it says another. Nothing for an entity that is in no level, or for
// an empty name.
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
