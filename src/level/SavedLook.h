#pragma once

namespace warren {

class LevelDefinition;

// How the picture joined its tiles when the level was saved is stored with it, for whoever draws it as it is. It
// follows from the level itself: kept in what is edited or hashed, it would make every save look like an edit.
void ForgetSavedLook(LevelDefinition& definition);

} // namespace warren
