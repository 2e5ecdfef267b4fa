/*
 * Keeps decals in order of arrival and fades the oldest when a ground or the level has too many.
 * Tracking only sets a flag; the next Advance applies the limits, lowers the alpha of fading
 * decals and erases those that are transparent or have lost their ground.
 */
#include "presentation/decals/DecalRemover.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace warren {

void DecalRemover::TrackDecal(const Decal& decal) {
    _decals.push_back(decal);
    _hasNewDecals = true;
}

void DecalRemover::RemoveDecal(const Decal& decal) {
    const uint32_t groupId = decal.groupId;
    for (Decal& other : _decals) {
        // Compares addresses, so a decal with group 0 must be an element of _decals; a copy would
        // match nothing.
        if (&other == &decal || (groupId != 0 && other.groupId == groupId))
            other.isFading = true;
    }
}

void DecalRemover::RemoveDecalsOn(const LevelEntity& ground) {
    std::erase_if(_decals, [&ground](const Decal& decal) { return decal.ground.Get() == &ground; });
}

// Counts from the newest to the oldest, so that the oldest are removed.
void DecalRemover::RemoveExcessDecals() {
    std::unordered_map<const LevelEntity*, int> countByGround;
    int count = 0;
    for (auto decal = _decals.rbegin(); decal != _decals.rend(); ++decal) {
        if (decal->isFading)
            continue;
        // With a limit of 3, five decals on one ground leave the newest three, and the other two
        // fade. RemoveDecal only sets flags, so the iterators stay valid.
        if (countByGround[decal->ground.Get()] == maxObjectsPerEntity || count == maxObjectsGlobal) {
            RemoveDecal(*decal);
            continue;
        }
        ++countByGround[decal->ground.Get()];
        ++count;
    }
}

void DecalRemover::Advance(float seconds) {
    if (std::exchange(_hasNewDecals, false))
        RemoveExcessDecals();
    for (Decal& decal : _decals) {
        if (decal.isFading)
            decal.alpha -= seconds / FadeSeconds;
    }
    std::erase_if(_decals, [](const Decal& decal) { return decal.alpha <= 0 || !decal.ground; });
}

} // namespace warren
