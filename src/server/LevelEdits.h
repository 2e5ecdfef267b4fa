#pragma once

#include "engine/Json.h"
#include "level/Level.h"
#include "server/Refusal.h"

#include <optional>

namespace warren::LevelEdits {

// Takes over what an author may change, and counts anew what is in the level. The hash stays as he sent it: his builder
// compares with it. Throws a refusal for what is no level.
void Apply(Level& level, const JsonText& changes);

// Why players can't get the level yet: nobody has beaten it as it is, or it lacks gold.
std::optional<Refusal> WhyNotReady(const Level& level);

} // namespace warren::LevelEdits
