#pragma once

#include "presentation/decals/Decal.h"

#include <span>
#include <vector>

namespace warren {

// Stores the marks that explosions and fire leave on the ground. If there are too many, the oldest fade out.
class DecalRemover {
public:
    static constexpr float FadeSeconds = 2;

    int maxObjectsPerEntity = 3;
    int maxObjectsGlobal = 60;

    void TrackDecal(const Decal& decal);
    // Fades out all parts of the decal.
    void RemoveDecal(const Decal& decal);
    // Removes all decals on this ground, without fading them out.
    void RemoveDecalsOn(const LevelEntity& ground);
    void Clear() { _decals.clear(); }

    void Advance(float seconds);

    std::span<const Decal> Decals() const { return _decals; }

private:
    void RemoveExcessDecals();

    std::vector<Decal> _decals; // oldest first
    bool _hasNewDecals = false;
};

} // namespace warren
