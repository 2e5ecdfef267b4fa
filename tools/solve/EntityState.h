#pragma once

#include <cstdint>

namespace warren {

class LevelEntity;

// Two entities of one level with the same state go on in the same way. More is in it than in the state hash of a
// replay: what counts down unseen too.
uint64_t EntityState(const LevelEntity& entity);

uint64_t Mix(uint64_t value);

} // namespace warren
