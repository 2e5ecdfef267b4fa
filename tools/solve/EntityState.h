#pragma once

#include "core/Coordinate.h"

#include <cstdint>
#include <vector>

namespace warren {

class LevelEntity;

// Two entities of one level with the same state go on in the same way. More is in it than in the state hash of a
// replay: what counts down unseen too. But shots don't count, nor when the next one comes: a turret never rests, and
// what stands in its line is all that matters. Nor does gold, which changes nothing for whoever has it.
uint64_t EntityState(const LevelEntity& entity);

// Ticks that count on in it until something happens by itself: of fuses, flames, ice. They aren't in its state.
std::vector<int> Countdowns(const LevelEntity& entity);

// Of one that moves across a cell.
uint64_t StateOnTheWay(const LevelEntity& entity, Coordinate cell, Vector2 way);

bool IsGold(const LevelEntity& entity);

uint64_t Mix(uint64_t value);

} // namespace warren
