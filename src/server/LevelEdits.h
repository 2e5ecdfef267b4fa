#pragma once

#include "engine/Json.h"
#include "level/Level.h"
#include "level/LevelReading.h"
#include "server/Call.h"
#include "server/Refusal.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren::LevelEdits {

// Default name for a new level in the caller's language, such as "Level 3". Starts with `number`, and takes the first
// name that the owner hasn't used. `owner` is empty for levels of the kingdom.
std::string NameOfNew(const Call& call, const std::string& owner, int64_t number);

// Throws a refusal if the changes are too long. Call this before parsing them, since that takes long.
void CheckLength(const JsonText& changes);

// Applies the changes that an author may make. Keeps the hash that the client has sent, because the client compares it
// later. Throws a refusal if the level is invalid.
void Apply(Level& level, const JsonText& changes);

// Parses a level's content, to find its hash and objects without trusting the client. Throws a refusal if the content
// is invalid. Releases the database lock meanwhile, so records that the caller has read before may be out of date.
LevelReading Read(const Call& call, const Level& level);

// Why the level can't be published. Empty if it can. A level must have been won, and have the right amount of gold. A
// lobby must have a rabbit and no exit.
std::optional<Refusal> WhyNotReady(const Level& level);

// Why a player's level can't be published. Also checks that the win has a recorded round, which will be tested, and
// that the level has no objects that players can't build.
std::optional<Refusal> WhyNotReady(const Level& level, const LevelReading& contents);

} // namespace warren::LevelEdits
