#pragma once

namespace warren {

class LevelEntity;

namespace MusicNotes {

// When something steps onto a ground that is a music tile. Nothing for any other ground, or none.
void PlayNoteIfNeeded(const LevelEntity* ground);

} // namespace MusicNotes

} // namespace warren
