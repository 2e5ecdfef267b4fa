#pragma once

namespace warren {

class LevelEntity;

// Whether `other`, which has run into `entity`, must bounce back. If both are moving, usually only one of them does:
// not the one that pushes, nor the one that is nearer to their common destination.
//
// Called for both sides of a collision, so both may bounce back.
bool ShouldRecoil(LevelEntity& entity, LevelEntity& other);

} // namespace warren
