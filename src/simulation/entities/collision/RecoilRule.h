#pragma once

namespace warren {

class LevelEntity;

// Whether `other`, which has run into `entity`, must bounce back from it. Of two things on the move one usually gives
// way: the one that pushes doesn't, nor does the one that is nearer to where both want to go.
//
// Both sides of a meeting are asked, so both may bounce.
bool ShouldRecoil(LevelEntity& entity, LevelEntity& other);

} // namespace warren
