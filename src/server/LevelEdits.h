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

// "Level 3" in the language of whoever asks: the first from that number on that none of the owner's levels has. Without
// an owner it is one of the game's own.
std::string NameOfNew(const Call& call, const std::string& owner, int64_t number);

// Before they are read: that takes long.
void CheckLength(const JsonText& changes);

// Takes over what an author may change. The hash stays as he sent it: his builder compares with it. Throws a refusal
// for what is no level.
void Apply(Level& level, const JsonText& changes);

// What games find in a level's content: anybody can send a hash of his own. Throws a refusal for what no game can read.
// Others go on meanwhile, so what was read before may have changed.
LevelReading Read(const Call& call, const Level& level);

// Why players can't get the level yet: nobody has beaten it as it is, or it lacks gold. In a lobby they would be
// nobody, or be trapped.
std::optional<Refusal> WhyNotReady(const Level& level);

// The same for whoever may not be trusted: his win needs its round, which is tested, and his level nothing that the
// builder doesn't give him.
std::optional<Refusal> WhyNotReady(const Level& level, const LevelReading& contents);

} // namespace warren::LevelEdits
