#pragma once

namespace warren {

class LevelEntity;

namespace MusicNotes {

// Call this when an entity steps onto a ground. Does nothing if the ground is null or not a music tile.
void PlayNoteIfNeeded(const LevelEntity* ground);

} // namespace MusicNotes

} // namespace warren
