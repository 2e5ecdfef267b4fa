#pragma once

namespace warren {

class LevelDefinition;

// Removes the stored look of the level: how its tiles join their neighbours, and the sand around the ground. Both
// follow from the tiles, and are stored only for programs that can't compute them. If they stayed in a level that is
// edited or hashed, every save would look like an edit.
void ForgetSavedLook(LevelDefinition& definition);

} // namespace warren
