#pragma once

namespace warren {

class LevelDefinition;

// Removes the tile joints that were stored for programs that draw the level without computing them. They follow from
// the tiles. If they stayed in a level that is edited or hashed, every save would look like an edit.
void ForgetSavedLook(LevelDefinition& definition);

} // namespace warren
