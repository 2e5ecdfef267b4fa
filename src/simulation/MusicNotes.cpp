/*
 * Plays the sound of a music tile at its ground entity, using the tile's note as an index into a
 * chromatic scale from C to B.
 */
#include "simulation/MusicNotes.h"

#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/GroundComponent.h"

#include <array>

namespace warren::MusicNotes {

void PlayNoteIfNeeded(const LevelEntity* ground) {
    constexpr std::array<std::string_view, 12> Sounds = {
        "note_c",       "note_c_sharp", "note_d",       "note_d_sharp", "note_e",       "note_f",
        "note_f_sharp", "note_g",       "note_g_sharp", "note_a",       "note_a_sharp", "note_b",
    };
    if (!GroundComponentExtensions::IsMusicTile(ground))
        return;
    const auto note = static_cast<size_t>(*ground->tileObject->musicNote);
    // Note 0 plays note_c and note 11 plays note_b. A value outside the scale stays silent.
    if (note < Sounds.size())
        Cues::PlaySound(*ground, Sounds[note]);
}

} // namespace warren::MusicNotes
