/*
 * Puts entities back into an edited level without replaying their one-time cues, and advances
 * animations, where each step ends by forgetting the sounds it has played.
 */
#include "simulation/LevelEnvironment.h"

#include <algorithm>

namespace warren {

void LevelEnvironment::RestoreLevelEntities(std::vector<TileObjectPtr> tileObjects) {
    _isRestoring = true;
    AddLevelEntities(std::move(tileObjects));
    _isRestoring = false;
}

// Nothing else is in the ticks.
void LevelEnvironment::UpdateAnimations() {
    for (UpdateRow& row : _rows)
        Advance(row, 2, false);
    _soundsOfStep.clear();
}

void LevelEnvironment::RaiseCue(const Cue& cue) {
    // Looping sounds pass even during a restore, because they last as long as their cause.
    const bool isEvent = cue.kind != Cue::Kind::LoopingSound && cue.kind != Cue::Kind::EndOfLoopingSound;
    if (_isRestoring && isEvent)
        return;
    if (isEdited && cue.kind == Cue::Kind::Sound) {
        if (std::ranges::find(_soundsOfStep, cue.name) != _soundsOfStep.end())
            return;
        _soundsOfStep.emplace_back(cue.name);
    }
    onCue.Raise(cue);
}

} // namespace warren
