#pragma once

#include "core/Coordinate.h"

#include <cstdint>
#include <vector>

namespace warren {

class LevelEntity;

// Hash of everything that determines how an entity will behave. Unlike the state hash of a replay, it includes hidden
// counters. It ignores shots and the time until the next shot, because a turret never rests. It also ignores collected
// gold, because gold changes nothing else.
uint64_t EntityState(const LevelEntity& entity);

// How many ticks each fuse, flame or ice on the entity has lasted. EntityState() leaves these countdowns out.
std::vector<int> Countdowns(const LevelEntity& entity);

// Hash of a moving entity. Only its cell and its direction count.
uint64_t StateOnTheWay(const LevelEntity& entity, Coordinate cell, Vector2 way);

bool IsGold(const LevelEntity& entity);

uint64_t Mix(uint64_t value);

} // namespace warren
